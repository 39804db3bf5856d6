#include "base/EnumName.h"
#include "engine/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Templates.h"
#include "game/ui/Interface.h"
#include "game/ui/WindowClass.h"

namespace {

// The windows that belong to no feature, with sample texts.
struct Sample {
    const char *window, *text, *yes = "", *no = "";
};
constexpr Sample kWindows[] = {
    {"DialogConfirm", "Enough for today?", "Yes", "No"},
    {"DialogInfo", "Your gift is on its way.", "Good"},
    {"DialogError", "Somebody else was faster."},
    {"DialogAlfredError", "Forgive me, something has slipped out of my hands. Let us start the day anew. [0]",
     "Carry on, Alfred"},
    {"DialogNetworkError", "The connection is lost. It comes back by itself."},
    {"DialogServerMessage", ""},
    {"DialogNeedUpdate", ""},
    {"DialogAuthorize", ""},
    {"DialogInstallGP", ""},
    {"DialogFbLogin", ""},
};

Object& MakeSample(const Sample& sample, Object& parent) {
    Object& window = *Templates::Make(sample.window, &parent);
    auto say = [&window](const char* widget, const char* text) {
        if (*text) window.Need(widget).GetInChildren<Label>()->SetText(text);
    };
    say("Text", sample.text);
    say(*sample.no ? "ButtonYes" : "ButtonOk", sample.yes);
    say("ButtonNo", sample.no);
    for (const char* icon : {"AdsIcon", "Icon"})  // hidden: they are for adverts and for one error only
        if (Object* found = window.Find(icon)) found->SetActive(false);
    return window;
}

}  // namespace

// Fills the lists of the scene "Widgets".
class WidgetsScreen final : public Component {
 public:
    void Start() override {
        Host().Need("ButtonGrey").GetOrAdd<UIEffect>().Factor = 1;
        Host().Need<Toggle>("Switch").SetOn(true);
        Host().Need<Dropdown>("Languages").SetOptions({"English", "Русский", "Français", "日本語", "Deutsch", "Español"});
        Slider& slider = Host().Need<Slider>("Slider");
        Slider& progress = Host().Need<Slider>("Progress");
        slider.OnValueChanged.Listen(*this, [&progress](float value) {
            progress.SetValue(value);
            progress.Host().Need<Label>("Text").SetText(std::to_string(int(value * 100 + 0.5f)) + "%");
        });
        slider.SetValue(0.65f);
        for (const char* good : {"wheat", "corn", "carrot", "egg", "milk", "apple", "bread", "cheese", "honey"}) {
            Object* cell = Templates::Make("ProductCell", &Host().Need("Goods").Need("Content"));
            cell->Name = good;
            cell->Need<Image>("Icon").SetSprite("icons/" + std::string(good));
            cell->Need<Label>("Count").SetText(std::int64_t(3 + cell->SiblingIndex() * 7));
        }
        for (int i = 1; i <= 12; ++i) {
            Object* line = Templates::Make("DropdownRow", &Host().Need("Lines").Need("Content"));
            line->GetInChildren<Label>()->SetText("Line " + std::to_string(i) + " of a list that scrolls up and down");
        }
        for (const char* set :
             {"whiteDefault", "WhiteBlue", "priceOk", "priceBad", "buffActive", "catalyst", "infoRed", "raitingYou", "cream"}) {
            Label& label = RectTransform::Make(set, &Host().Need("Colors")).Host().Add<Label>();
            TextStyle style;
            style.Size = 26;
            label.SetStyle(style);
            label.SetColors(set);
            label.SetText(set);
        }
        for (const Sample& sample : kWindows) {
            Object& miniature = *Templates::Make("Miniature", &Host().Need("Miniatures"));
            miniature.Name = sample.window;
            MakeSample(sample, miniature.Need("Place")).Need("Bg").SetActive(false);
            miniature.Get<Button>()->OnClick.Listen(*this, [this, &sample] {
                Object& window = MakeSample(sample, Host());
                window.Need("Bg").Add<Button>();  // closes windows without another button
                for (Button* button : window.AllInChildren<Button>())
                    button->OnClick.Listen(*button, [&window] { window.Destroy(); });
            });
        }
        for (int i = 0; i < kEaseCount; ++i) {
            Object* ease = Templates::Make("EaseCell", &Host().Need("Eases"));
            ease->Name = EnumName(Ease(i));
            ease->Need<Label>("Text").SetText(ease->Name);
            Object& ball = ease->Need("Ball");
            ValueTo(*this, 0, 1, 1.5f,
                    [ball = Ref(ball)](float share) {
                        if (ball) ball->Rect->SetAnchors({share, 0.5f}, {share, 0.5f});
                    })
                .SetEase(Ease(i))
                .SetLoops(-1, LoopType::Yoyo);
        }
    }
};

void BuildWidgetsScene() { Templates::Make("Widgets", &Canvas::Make("Widgets").Host()); }

template Component& AddNamed<WidgetsScreen>(Object&);
