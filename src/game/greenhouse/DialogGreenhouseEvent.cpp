#include <algorithm>

#include "engine/Tween.h"
#include "engine/ui/Figure.h"
#include "engine/ui/Templates.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/greenhouse/GreenhouseTexts.h"
#include "game/greenhouse/GreenhouseWindow.h"
#include "game/ui/PanelProductDescription.h"
#include "game/ui/ProductCells.h"
#include "game/ui/UITooltip.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/requests/Greenhouse.h"
#include "records/static/Static.h"

using GreenhouseUtils::Answer;

namespace {

// Where the picture of a result comes from: the first row counts whose `parameter` is a prefix of the result's parameter.
enum class Picture { Parameter, Context, ContextGoods, Attention };
struct PictureOf {
    std::string_view parameter;
    Picture picture;
};
constexpr PictureOf kPictures[] = {
    {"event.specificProb", Picture::Attention}, {"event.setNext", Picture::Attention},
    {"event.groupProb", Picture::Context},      {"event.typeProb", Picture::Context},
    {"event.specific", Picture::ContextGoods},  {"booster.", Picture::ContextGoods},
    {"consumable.", Picture::ContextGoods},     {"", Picture::Parameter},
};

Sprite PictureFor(const Net::Static::VegetableEventAnswerResult& result) {
    const auto& factory = Objects::Factory::Instance();
    const auto row = std::find_if(std::begin(kPictures), std::end(kPictures),
                                  [&](const PictureOf& one) { return result.Parameter.starts_with(one.parameter); });
    switch (row->picture) {
        case Picture::Attention: return factory.GetIcon("attent");
        case Picture::Context: return factory.GetVegetableIcon(result.Context);
        case Picture::ContextGoods: return factory.GetIcon(result.Context);
        case Picture::Parameter: break;
    }
    return factory.GetVegetableIcon(result.Parameter);
}

bool IsAnswerSent() { return IsAsked(Requests::GreenhouseResolveEvent::kMethod.Alone); }

}  // namespace

// What an answer changes. The tooltip explains it in words.
class GreenhouseEventAnswerResultElement final : public BaseElement {
 public:
    void Init(const Net::Static::VegetableEventAnswerResult& result) {
        _result = &result;
        Icon->SetSprite(PictureFor(result));
        const bool lock = result.Parameter == "booster.lock", unlock = result.Parameter == "booster.unlock";
        Host().Need("Special").SetActive(lock || unlock);
        if (lock || unlock)
            Host().Need<Image>("Special").SetSprite(Objects::Factory::Instance().GetVegetableIcon(lock ? "lock" : "unlock"));
        TextCount->SetText(GreenhouseUtils::GetSigns(result));
        TextCount->SetColors(GreenhouseUtils::LookHere(GreenhouseUtils::IsGood(result) ? "GreenMat" : "RedMat"));
    }
    void OnShortTap() override {
        if (auto* panel = PanelSystem::Get<PanelProductDescription>())
            panel->OpenWithDescription(*Host().Rect, LocalizeManager::Get("greenhouse." + _result->Parameter + ".name"),
                                       GreenhouseUtils::GetTooltipEvent(*_result));
    }

 private:
    const Net::Static::VegetableEventAnswerResult* _result = nullptr;
};

// An event in the greenhouse: insects to chase away, or a question with several answers.
class DialogGreenhouseEvent final : public GreenhouseWindow {
 public:
    void Awake() override {
        _closeness = 0.7f;
        constexpr std::pair<const char*, const char*> kFigures[] = {{"Corruption", "corruption"},
                                                                    {"Weight", "weight"},
                                                                    {"Online", "growPercentOnline"},
                                                                    {"Offline", "growPercentOffline"}};
        for (const auto& [widget, what] : kFigures) {
            const std::string key = "greenhouse.vegetable." + std::string(what);
            Need<UITooltipFull>(widget).Init(key + ".name", key + ".hint");
        }
    }
    void OnEnable() override {
        GreenhouseWindow::OnEnable();
        EventManager::AddListener<E_VegetablesGreenhouseRefillEnergy, &DialogGreenhouseEvent::Redraw>(this, WhileShown);
    }

    // Leaving without an answer returns to the window of the greenhouse; Close() closes that one, too.
    void Leave() override { Dialog::Close(); }
    void Close() override {
        if (auto* house = DialogSystem::IsOpen("DialogGreenhouse") ? DialogSystem::Get("DialogGreenhouse") : nullptr)
            house->SilentHide();
        Dialog::Close();
    }

    void Activate(GreenhouseBehaviour& greenhouse) {
        _greenhouseBehaviour = greenhouse;
        if (!Redraw()) return;
        RedrawOneSecond();
        Open();
    }

 protected:
    void RedrawOneSecond() override {
        const auto* vegetable = _greenhouseBehaviour ? _greenhouseBehaviour->Vegetable() : nullptr;
        if (!vegetable) return;
        ShowEnergy(_greenhouseBehaviour->Greenhouse()->Energy);
        SetActive("Corruption", vegetable->IsCorruptionEnabled);
        ShowCorruption(*vegetable);
        SetText("GrowOnline", GreenhouseUtils::GetGrowOnline(*vegetable));
        SetText("GrowOffline", GreenhouseUtils::GetGrowOffline(*vegetable));
        SetText("SelfWeight", GreenhouseUtils::ParseWeight(vegetable->Weight));
        ColorEnergyPrices();
    }

 private:
    const GreenhouseUtils::Event* Event() const {
        return _greenhouseBehaviour ? MyFarm().config.FindEvent(_greenhouseBehaviour->Greenhouse()->NextEventType) : nullptr;
    }

    // Returns false if there is nothing to show.
    bool Redraw() {
        const auto* event = Event();
        if (!event || !_greenhouseBehaviour->Vegetable()) return false;
        const bool insects = event->Type == GreenhouseUtils::kInteractive;
        if (insects ? _greenhouseBehaviour->InsectSlots.empty() : event->Answers.empty()) return false;
        SetKey("Title", "greenhouse.event." + event->Id);
        SetKey("Description", "greenhouse.eventText." + event->Id);
        for (const char* part : {"Answers", "Online", "Offline"}) SetActive(part, !insects);
        SetActive("Insects", insects);
        insects ? RedrawInsects() : RedrawAnswers(*event);
        return true;
    }

    // ---- insects

    void RedrawInsects() {
        ForgetVegetable();
        ShowVegetable(*_greenhouseBehaviour);
        for (const Ref<Object>& insect : _insects)
            if (insect) insect->Destroy();
        _insects.clear();
        auto& vegetable = Need<Figure>("Vegetable");
        for (const auto& [slot, kind] : _greenhouseBehaviour->InsectSlots) {
            Object* insect = Templates::Make("GreenhouseInsectSlotElement", &vegetable.Host());
            insect->Name = "Insect" + slot;
            insect->Need<Image>("Icon").SetSprite(Objects::Factory::Instance().GetVegetableIcon(kind));
            ScaleTo(insect->Need("Icon"), 1, 0.5f).From({0.3f, 0.3f});
            insect->Get<Button>()->OnClick.Listen(*this, [this, slot, insect = Ref(*insect)] { ChaseAway(slot, insect); });
            vegetable.Attach(*insect, slot);
            _insects.push_back(insect);
        }
    }

    // The insect falls off and disappears.
    void ChaseAway(const std::string& slot, const Ref<Object>& insect) {
        if (!insect || !_greenhouseBehaviour) return;
        insect->Get<Button>()->Interactable = false;
        UIUtils::PlayOneShot("touch");
        constexpr float kSeconds = 0.5f, kFall = 30;
        Object& picture = insect->Need("Icon");
        TurnTo(picture, -45, kSeconds);
        const auto fall = [&picture](float left) {
            picture.Get<Image>()->SetAlpha(left);
            picture.Rect->SetAnchoredPosition({0, kFall * (left - 1)});
        };
        ValueTo(picture, 1, 0, kSeconds, fall).SetEase(Ease::InQuad).OnComplete([this, slot, insect] {
            if (insect) insect->Destroy();
            _greenhouseBehaviour->InsectRemove(slot);
            if (_greenhouseBehaviour->InsectSlots.empty()) Dialog::Close();
        });
    }

    // ---- answers

    void RedrawAnswers(const GreenhouseUtils::Event& event) {
        Object& row = Need("Answers");
        row.DestroyChildren();
        _energyPrices.clear();
        const auto& greenhouse = *_greenhouseBehaviour->Greenhouse();
        for (std::size_t i = 0; i < event.Answers.size(); ++i) {
            const Answer& answer = event.Answers[i];
            Object& card = *Templates::Make("GreenhouseEventAnswerElement", &row);
            card.Name = "Answer" + std::to_string(i + 1);
            card.Need<Label>("Caption").SetKey(answer.Name);
            card.Need<Label>("Text").SetKey(answer.Text);
            card.Need<Label>("EnergyNeeded").SetText(answer.EnergyPrice);
            _energyPrices.emplace_back(card.Need<Label>("EnergyNeeded"), answer.EnergyPrice);
            const auto price = GreenhouseUtils::CalculateEventAnswerPrice(MyFarm(), greenhouse, answer);
            card.Need("Need").SetActive(!price.empty());
            if (!price.empty()) card.Need<NeedElement>("Need").Init(price.front());
            // An answer that locks a booster draws attention to its price, even if it costs no energy.
            const auto locks = [](const auto& result) { return result.Parameter == "booster.lock"; };
            const bool warns = std::ranges::any_of(answer.Results, locks);
            card.Need("EnergyPrice").SetActive(answer.EnergyPrice > 0 || warns);
            card.Need("EnergyShine").SetActive(warns);
            if (warns) card.Need("EnergyPrice").SetScale(1.2f);
            for (const auto& result : answer.Results) {
                Object* cell = Templates::Make("GreenhouseEventAnswerResultElement", &card.Need("Results"));
                cell->Get<GreenhouseEventAnswerResultElement>()->Init(result);
            }
            card.Need<Button>("ButtonChoose").OnClick.Listen(*this, [this, i, &card] { Buy(std::int64_t(i), card); });
        }
        ColorEnergyPrices();
    }

    // The energy comes back while the window is open.
    void ColorEnergyPrices() {
        const float energy = _greenhouseBehaviour->Greenhouse()->Energy.Current;
        for (const auto& [label, price] : _energyPrices)
            if (label) label->SetColors(GreenhouseUtils::LookHere(energy < float(price) ? "RedMat" : "EnergyMat"));
    }

    void Buy(std::int64_t option, Object& card) {
        if (IsAnswerSent()) return;
        const auto* event = Event();
        const Answer* answer = event ? GreenhouseUtils::AnswerOf(*event, option) : nullptr;
        if (!answer) return;
        const auto& greenhouse = *_greenhouseBehaviour->Greenhouse();
        if (greenhouse.Energy.Current < float(answer->EnergyPrice)) return OpenEnergy(*_greenhouseBehaviour);
        const Vec3 from = card.Need("Results").WorldPosition();
        Tend(Requests::GreenhouseResolveEvent{Bid(), option}, {.From = from, .IsUI = true},
             StillOpen(this, [this](const Outcome* outcome) { outcome ? Dialog::Close() : void(Redraw()); }));
        if (!IsAnswerSent()) return;
        // Until the server has answered.
        for (const char* sign : {"Frame", "Glow", "WaitResponse"}) card.Need(sign).SetActive(true);
        card.Need<UIEffect>("ButtonChoose").Factor = 1;
    }

    std::vector<Ref<Object>> _insects;
    std::vector<std::pair<Ref<Label>, std::int64_t>> _energyPrices;
};

void OpenEvent(GreenhouseBehaviour& greenhouse) {
    auto* dialog = greenhouse.IsEventDue() && !IsAnswerSent() ? DialogSystem::Get<DialogGreenhouseEvent>() : nullptr;
    if (dialog && dialog->IsClose()) dialog->Activate(greenhouse);
}

template Component& AddNamed<DialogGreenhouseEvent>(Object&);
template Component& AddNamed<GreenhouseEventAnswerResultElement>(Object&);
