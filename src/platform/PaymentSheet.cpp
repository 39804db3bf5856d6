#include "platform/PaymentSheet.h"

#include <algorithm>
#include <optional>

#include "base/Json.h"
#include "engine/Ease.h"
#include "engine/Files.h"
#include "engine/Input.h"
#include "engine/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Templates.h"

namespace {

constexpr int kAboveAll = 2100;  // order of the canvas

struct Plan {
    std::optional<bool> Pays;

    friend void Describe(auto& f, Plan& r) { f("pays", r.Pays); }
};

class Sheet final : public Component {
 public:
    static inline Ref<Sheet> Shown;

    explicit Sheet(std::function<void(bool)> answer) : _answer(std::move(answer)) {}

    void Awake() override {
        Shown = this;
        Host().Need<Button>("ButtonPay").OnClick.Listen(*this, [this] { Answer(true); });
        Host().Need<Button>("ButtonCancel").OnClick.Listen(*this, [this] { Answer(false); });
        _card = &Host().Need("Card");
        _place = _card->Position().xy();
        Rise();
    }
    void Update() override {
        if (_risen < 1) Rise();
        if (Input::KeyDown(Key::Escape)) Answer(false);
    }

 private:
    void Answer(bool pays) {
        if (!_answer) return;
        const auto answer = std::exchange(_answer, nullptr);
        Host().Parent()->Destroy();
        answer(pays);
    }
    // Moves the card into view. Without a tween, because a visit to a friend's farm ends all tweens.
    void Rise() {
        _risen = std::min(_risen + Time::UnscaledDelta() / 0.3f, 1.f);
        _card->SetPosition({_place.x, _place.y - 400 * (1 - Eased(Ease::OutCubic, _risen)), 0});
    }

    std::function<void(bool)> _answer;
    Object* _card = nullptr;
    Vec2 _place;
    float _risen = 0;
};

}  // namespace

void AskToPay(const AppStore::Article& article, std::function<void(bool)> answer) {
    Plan plan;
    if (const auto text = Files::Read(Files::Data("store.json")); text && FromJson(*text, plan) && plan.Pays)
        return answer(*plan.Pays);
    Object* sheet = Templates::Make("PaymentSheet", &Canvas::Make("Store", kAboveAll).Host());
    if (!sheet) return answer(false);
    sheet->Parent()->KeepAcrossScenes();  // the scene may be changing already, for example to a friend's farm
    sheet->Need<Label>("Article").SetKey(article.Title);
    sheet->Need<Label>("Price").SetText(article.PriceText);
    sheet->Add<Sheet>(std::move(answer));
}

bool IsAskedToPay() { return bool(Sheet::Shown); }
