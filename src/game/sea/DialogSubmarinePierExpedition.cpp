#include <algorithm>
#include <utility>

#include "base/StringUtils.h"
#include "engine/Routine.h"
#include "engine/ui/Figure.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollRect.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Templates.h"
#include "game/adverts/AdvertisingManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/TimeTexts.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/sea/SubmarinePierBehaviour.h"
#include "game/services/AnalyticsManager.h"
#include "game/ui/DefaultElement.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/UIUtils.h"
#include "game/ui/Widgets.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/requests/Sea.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/AdvertLimits.h"
#include "rules/Timers.h"

using ExpeditionUtils::Note, ExpeditionUtils::Phase;

// The window of a running voyage: the submarine under water, its finds so far, and its log.
class DialogSubmarinePierExpedition final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonComeback", [this] { ButtonComeback_Click(); });
        OnClick("ButtonAxelerate", [this] { ButtonAxelerate_Click(); });
        OnClick("ButtonAxelerateConfirm", [this] { ButtonAxelerate_Click(); });
        OnClick("ButtonAds", [this] { ButtonAds_Click(); });
    }
    void OnEnable() override {
        EventManager::AddListener<E_ExpeditionChangeState, &DialogSubmarinePierExpedition::ChangeState>(this, WhileShown);
        EventManager::AddListener<E_NotesUpdate, &DialogSubmarinePierExpedition::Refresh>(this, WhileShown);
        EventManager::AddListener<E_ChangeMainConsum, &DialogSubmarinePierExpedition::RefreshButtons>(this, WhileShown);
        _confirmed = false;
        _told = _found = -1;
        _phase = Phase::None;
        ChangeState();
        Refresh();
    }
    void OnDisable() override {
        if (!_hurry) return;  // _waitResult stays until the server has answered
        _hurry->Stop();
        EndHurry();
    }
    void Update() override {
        const std::int64_t now = GameClock::Now();
        if (std::exchange(_shownTime, now) != now) Refresh();
    }

 private:
    static const ExpeditionUtils::Expedition& Expedition() { return *MyFarm().player.Expedition; }
    static Phase CurrentPhase() { return ExpeditionUtils::PhaseOf(Expedition(), GameClock::Now()); }
    static bool CanShowAdv() { return AdvertisingManager::CanShowAdv() && !AdvertLimits::MayWatch(MyFarm(), Advert::Submarine); }

    void ChangeState();
    void SetSpeed(float speed);
    void Refresh();
    void RefreshTimeline();
    void RefreshButtons();
    void RefreshRewards(const std::vector<const Note*>& notes);
    void RefreshEvents(const std::vector<const Note*>& notes);

    void ButtonComeback_Click();
    void ButtonAxelerate_Click();
    void ButtonAds_Click();
    void Hurry(bool adv);
    Routine Hurrying();
    void EndHurry();

    Phase _phase = Phase::None;
    std::int64_t _shownTime = 0;
    std::ptrdiff_t _told = -1, _found = -1;  // the number of notes and of finds that are shown
    bool _confirmed = false;                 // the button has been tapped once; the next tap pays
    bool _waitResult = false;                // the submarine is being sped up; no second time meanwhile
    Ref<RoutineTask> _hurry;
};

void DialogSubmarinePierExpedition::ChangeState() {
    const auto show = [this](const char* submarine, bool sails) {
        Need<Figure>("Submarine").Play(submarine);
        Need<Figure>("Fish").Play(sails ? "pass" : "drift");
        SetActive("Reefs", sails);
    };
    if (std::exchange(_phase, CurrentPhase()) == CurrentPhase()) return;
    switch (_phase) {
        case Phase::InSearching: return show("diving", true);
        case Phase::InWaiting: return show("stand", false);
        case Phase::InComeback: return show("divingBack", true);
        case Phase::None: return;
        default: Close();
    }
}

void DialogSubmarinePierExpedition::SetSpeed(float speed) {
    for (const char* figure : {"Submarine", "Fish", "Reefs"}) Need<Figure>(figure).Speed = speed;
}

void DialogSubmarinePierExpedition::Refresh() {
    const auto notes = ExpeditionUtils::NotesSoFar(Expedition(), GameClock::Now());
    RefreshTimeline();
    RefreshButtons();
    if (std::exchange(_told, std::ssize(notes)) == std::ssize(notes)) return;
    RefreshRewards(notes);
    RefreshEvents(notes);
}

void DialogSubmarinePierExpedition::RefreshTimeline() {
    const auto& timer = Expedition().Timer;
    const Phase phase = CurrentPhase();
    if (!timer || phase == Phase::InHome) return;  // while the window closes
    const std::int64_t now = GameClock::Now();
    Need<Slider>("Voyage").SetValue(phase == Phase::InWaiting ? 1 : ProjectUtils::Progress(*timer, now));
    if (phase == Phase::InWaiting) return SetKey("Voyage", "exped.drift");
    SetKey("Voyage", phase == Phase::InComeback ? "exped.returning" : "exped.progress",
           {{"time", ProjectUtils::ParseTimeGood(ProjectUtils::Remaining(*timer, now), true)}});
}

void DialogSubmarinePierExpedition::RefreshButtons() {
    const Phase phase = CurrentPhase();
    const bool hurries = phase == Phase::InComeback && !_waitResult;
    SetActive("Buttons", phase != Phase::InSearching);
    SetActive("ButtonComeback", phase == Phase::InWaiting);
    SetActive("ButtonAxelerate", hurries && !_confirmed);
    SetActive("ButtonAxelerateConfirm", hurries && _confirmed);
    SetActive("ButtonAds", hurries && CanShowAdv());
    const auto price = Requests::ExpeditionAxelerate{}.Price(MyFarm());
    for (const char* button : {"ButtonAxelerate", "ButtonAxelerateConfirm"}) {
        SetText(button, StringUtils::PrettyBigNumber(price[0].Amount));
        TextOf(button).SetColors(ProjectUtils::CheckIsCanBuy(price) ? "WhiteBlue" : "priceBad");
    }
}

void DialogSubmarinePierExpedition::RefreshRewards(const std::vector<const Note*>& notes) {
    std::int64_t coins = 0, xp = 0;
    std::vector<const Note*> finds;
    for (const Note* note : notes) {
        const auto& [type, amount] = note->Reward;
        if (type == "coins")
            coins += amount;
        else if (type == "xp")
            xp += amount;
        else if (!type.empty())
            finds.push_back(note);
    }
    SetText("Coins", StringUtils::PrettyBigNumber(coins));
    SetText("Experience", StringUtils::PrettyBigNumber(xp));
    SetActive("RewardEmptyText", finds.empty());
    if (std::exchange(_found, std::ssize(finds)) == std::ssize(finds)) return;
    Object& content = Need("Finds").Need("Content");
    content.DestroyChildren();
    constexpr float kRoom = 384, kSmallest = 54;  // widths: of the place for all finds, and the least for one
    for (const Note* find : finds) {
        auto* cell = Templates::Make("ExpeditionRewardElement", &content)->Get<DefaultElement>();
        const Vec2 size = cell->Host().Rect->Size();
        const float scale = std::clamp(kRoom / float(finds.size()) / (size.x + 6), kSmallest / size.x, 1.f);
        cell->Host().Rect->SetSize(size * scale);
        if (auto* element = cell->Host().Get<LayoutElement>()) element->Min = element->Preferred = size * scale;
        cell->SetGoToProduceProduct(false);
        cell->DefaultElement::Init(find->Reward);
    }
}

void DialogSubmarinePierExpedition::RefreshEvents(const std::vector<const Note*>& notes) {
    constexpr std::size_t kLines = 30;
    Object& content = Need("Log").Need("Content");
    content.DestroyChildren();
    for (std::size_t i = notes.size() - std::min(notes.size(), kLines); i < notes.size(); ++i) {
        const Note& note = *notes[i];
        const auto& [type, amount] = note.Reward;
        Object& line = *Templates::Make("ExpeditionEventElement", &content);
        Label& time = line.Need<Label>("Time");
        time.SetText(ProjectUtils::ParseTimeGood(note.Time, true));
        Label& text = line.Need<Label>("Text");
        text.SetKey(note.Message,
                    {{"coins", StringUtils::PrettyBigNumber(amount)}, {"xp", StringUtils::PrettyBigNumber(amount)}});
        for (Label* label : {&time, &text})
            label->SetColors(!note.IsDrop ? "submarineDefault" : type.empty() ? "submarineFalse" : "submarineTrue");
        Image& icon = line.Need<Image>("Icon");
        icon.Host().SetActive(!type.empty());
        const auto* chest = MyFarm().config.FindBuild(type);
        if (!type.empty()) icon.SetSprite(chest ? ProjectUtils::GetIcon(*chest) : ProjectUtils::GetProductIconById(type));
    }
    Invoke("bottom", 0.2f, [this] { Need<ScrollRect>("Log").SetShare({0, 0}); });
}

// ---- buttons -----------------------------------------------------------------------------------------------

void DialogSubmarinePierExpedition::ButtonComeback_Click() {
    if (auto* pier = SubmarinePierBehaviour::Here()) pier->ComebackExpedition();
}

void DialogSubmarinePierExpedition::ButtonAxelerate_Click() {
    if (_waitResult) return;
    if (UIUtils::IsMeant(_confirmed)) {
        _confirmed = false;
        Hurry(false);
    }
    RefreshButtons();
}

void DialogSubmarinePierExpedition::ButtonAds_Click() {
    auto* pier = SubmarinePierBehaviour::Here();
    if (_waitResult || !pier || !CanShowAdv()) return;
    AdvertisingManager::Instance()->TryShowRewardedIfReady(
        [kind = pier->StaticData()] { AnalyticsManager::Advertising(ActionGroup::submarine, ActionName::speed_up, kind); },
        Alive(this, [this](bool watched) {
            if (watched) Hurry(true);
        }));
}

void DialogSubmarinePierExpedition::Hurry(bool adv) {
    auto* pier = SubmarinePierBehaviour::Here();
    _waitResult = pier && pier->Axelerate(adv, Alive(this, [this](bool done) {
                                              if (done && Host().Active())
                                                  _hurry = StartRoutine(*this, Hurrying());
                                              else
                                                  _waitResult = false;
                                          }));
    RefreshButtons();
}

// Shows for some seconds that the submarine is faster now.
Routine DialogSubmarinePierExpedition::Hurrying() {
    constexpr float kSeconds = 4;
    SetSpeed(3);
    Need<ShowHideBlinkElement>("BlinkAxelerateIcon").Init(kSeconds);
    co_await Seconds(kSeconds);
    EndHurry();
    RefreshButtons();
}

void DialogSubmarinePierExpedition::EndHurry() {
    SetSpeed(1);
    Need<ShowHideBlinkElement>("BlinkAxelerateIcon").Close();
    _confirmed = _waitResult = false;
}

template Component& AddNamed<DialogSubmarinePierExpedition>(Object&);
