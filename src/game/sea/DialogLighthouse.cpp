#include <algorithm>
#include <utility>

#include "engine/Routine.h"
#include "engine/Tween.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Templates.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/GoTo.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/TimeTexts.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/sea/BoxCell.h"
#include "game/sea/LighthouseBehaviour.h"
#include "game/ui/CommonDialogs.h"
#include "game/ui/DefaultElement.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelProductDescription.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "rules/Tickets.h"
#include "rules/Timers.h"

using namespace LighthouseUtils;

// The small picture of one of the order's trailers. A short tap shows its number.
class LighthouseTruckElement final : public BaseElement {
 public:
    std::int64_t Number = 0;

    void OnShortTap() override {
        if (auto* panel = PanelSystem::Get<PanelProductDescription>())
            panel->OpenWithDescription(*Host().Rect, Caption(Number), "");
    }

    static std::string Caption(std::int64_t number) {
        return LocalizeManager::Get("lighthouse.truck.num", {{"num", std::to_string(number)}});
    }
};

// Stands for what else a full trailer may bring. A short tap says that it is a secret.
class LighthouseUnknownElement final : public BaseElement {
 public:
    void OnShortTap() override {
        if (auto* panel = PanelSystem::Get<PanelProductDescription>())
            panel->OpenWithDescription(*Host().Rect, LocalizeManager::Get("lighthouse.item.unknown"), "");
    }
};

// The lighthouse's window. The truck's trailers are loaded here one after the other, and what it has brought back is taken
// here.
class DialogLighthouse final : public Dialog {
 public:
    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

 private:
    static const Lighthouse& Order() { return *MyFarm().player.Lighthouse; }

    void ShowOrder();
    void ShowRewards();
    void ShowCarriage();
    void ShowPay(std::string_view row, const Pay& pay);
    void ShowTrailers();
    void ShowBoxes();
    void Redraw() { _dirty = true; }  // Update redraws only once per frame, as many goods may change at once

    const LighthouseBox* Selected() const;
    void Choose(std::int64_t order);
    void OnButtonFill_Click();
    void Filled();
    void OnButtonStart_Click();
    void OnButtonGetReward_Click();
    void OrderEnded();

    void Drive(float from, float to, float seconds, Ease ease);
    Routine ComeIn();
    Routine ChangeCarriage();

    std::int64_t _carriage = 0, _shownTime = 0;
    Phase _phase = Phase::None;           // of the order when the window was opened
    std::optional<std::int64_t> _active;  // the box that was tapped
    bool _dirty = false;
    Ref<RoutineTask> _drive;
};

namespace {
constexpr float kOutOfSight = 900;
const char* const kCells[] = {"Box1", "Box2", "Box3"};
}  // namespace

void DialogLighthouse::Awake() {
    for (const char* cell : kCells) Need(cell).Need<Button>("ButtonFill").OnClick.Listen(*this, [this] { OnButtonFill_Click(); });
    OnClick("ButtonStart", [this] { OnButtonStart_Click(); });
    OnClick("ButtonReward", [this] { OnButtonGetReward_Click(); });
    ValueTo(*this, 1, 0.45f, 1, [this](float light) { Need<CanvasGroup>("Lights").Alpha = light; })
        .SetEase(Ease::InOutSine)
        .SetLoops(-1, LoopType::Yoyo);
    TurnTo(Need("Arrow"), -180, 1).SetEase(Ease::Linear).SetLoops(-1);  // it looks the same after half a turn
}

void DialogLighthouse::OnEnable() {
    EventManager::AddListener<E_LighthouseExpire, &DialogLighthouse::OrderEnded>(this, WhileShown);
    EventManager::AddListener<E_ChangeStorageCapacity, &DialogLighthouse::Redraw>(this, WhileShown);
    ShowOrder();
}

void DialogLighthouse::ShowOrder() {
    const auto* lighthouse = LighthouseBehaviour::Here();
    const bool reward = lighthouse && lighthouse->IsReward();
    SetActive("Work", !reward);
    SetActive("Reward", reward);
    _shownTime = 0;
    _phase = PhaseOf(Order(), MyFarm().now);
    reward ? ShowRewards() : ShowCarriage();
    _drive = StartRoutine(*this, ComeIn());
}

void DialogLighthouse::OnDisable() {
    if (_drive) _drive->Stop();
}

void DialogLighthouse::Update() {
    if (std::exchange(_dirty, false)) ShowBoxes();
    const Farm farm = MyFarm();
    if (std::exchange(_shownTime, farm.now) == farm.now) return;
    // The player has sent the truck off or unloaded it, and opened the window again before the server's answer.
    if (const Phase phase = PhaseOf(Order(), farm.now); !_drive && phase != _phase && !IsCloseProcessing())
        return phase == Phase::Filling ? ShowOrder() : OrderEnded();
    const auto& expire = Order().Expire;
    SetActive("TimerPanel", ProjectUtils::IsStarted(expire));
    SetText("Time", ProjectUtils::ParseTimeGood(ProjectUtils::GetTimeLeft(expire, farm.now), true));
}

// ---- contents ----------------------------------------------------------------------------------------------

void DialogLighthouse::ShowRewards() {
    SetActive("Trailers", false);
    SetSprite("Trailer", "lighthouse/trailer_3");
    std::int64_t coins = 0, xp = 0;
    Object& row = Need("Rewards");
    row.DestroyChildren();
    for (const auto& reward : Order().Rewards)
        if (reward.Type == "coins")
            coins = reward.Amount;
        else if (reward.Type == "xp")
            xp = reward.Amount;
        else
            Templates::Make("RewardCell", &row)->Get<DefaultElement>()->Init(reward);
    ShowPay("Brought", {coins, xp});
}

void DialogLighthouse::ShowPay(std::string_view row, const Pay& pay) {
    Need(row).Need("Coins").Need<Label>("Count").SetText(pay.Coins);
    Need(row).Need("Xp").Need<Label>("Count").SetText(pay.Xp);
}

void DialogLighthouse::ShowCarriage() {
    const Farm farm = MyFarm();
    _carriage = std::min(CarriageFilledCount(Order()), std::max<std::int64_t>(0, CarriageCount(Order()) - 1));
    _active.reset();
    ShowTrailers();
    SetText("CarriageNum", [number = _carriage + 1] { return LighthouseTruckElement::Caption(number); });
    ShowPay("PayForCarriage", PayForCarriage(farm, _carriage));
    ShowPay("PayForGoods", PayForGoods(farm, BoxesOf(Order(), _carriage)));
    ShowBoxes();
}

// Shows all trailers of the order in small: which are full, and which one is being loaded.
void DialogLighthouse::ShowTrailers() {
    const std::int64_t count = CarriageCount(Order());
    Object& trailers = Need("Trailers");
    trailers.SetActive(count > 0);
    while (std::ssize(trailers.Children()) < count) Templates::Make("LighthouseTrailer", &trailers);
    for (std::int64_t i = 0; i < std::ssize(trailers.Children()); ++i) {
        Object& trailer = *trailers.Children()[std::size_t(i)];
        trailer.SetActive(i < count);
        trailer.Get<LighthouseTruckElement>()->Number = i + 1;
        trailer.Need<Image>("Icon").SetSprite(i < CarriageFilledCount(Order()) ? "icons/trailer_full" : "icons/trailer");
        trailer.Need("Now").SetActive(i == _carriage);
    }
}

void DialogLighthouse::ShowBoxes() {
    const auto boxes = BoxesOf(Order(), _carriage);
    const LighthouseBox* selected = Selected();
    for (std::size_t i = 0; i < boxes.size(); ++i) {
        const LighthouseBox& box = boxes[i];
        Object& place = Need(kCells[i]);
        auto* cell = place.Need("Cell").Get<BoxCell>();
        cell->Show({box.Type, box.Amount}, box.Filled);
        cell->Select(&box == selected);
        cell->Click = [this, order = box.Order] { Choose(order); };
        place.Need("ButtonFill").SetActive(&box == selected);
        if (&box == selected) ShowFilling(place.Need("ButtonFill"), {box.Type, box.Amount}, TicketUtils::TicketLighthouse);
    }
    SetSprite("Trailer", "lighthouse/trailer_" + std::to_string(std::ranges::count_if(boxes, &LighthouseBox::Filled)));
    Need<UIEffect>("ButtonStart").Factor = PhaseOf(Order(), MyFarm().now) == Phase::Filling ? 0 : 1;
}

// ---- the boxes ---------------------------------------------------------------------------------------------

// The tapped box if it is open, otherwise the first open one.
const LighthouseBox* DialogLighthouse::Selected() const {
    const LighthouseBox* first = nullptr;
    for (const LighthouseBox& box : BoxesOf(Order(), _carriage)) {
        if (box.Filled) continue;
        if (box.Order == _active) return &box;
        if (!first) first = &box;
    }
    return first;
}

// Selects a box. A second tap leads to where its goods are made, or to the shop.
void DialogLighthouse::Choose(std::int64_t order) {
    if (std::exchange(_active, order) != order) return ShowBoxes();
    const LighthouseBox* box = Selected();
    if (const auto* product = box ? ProjectUtils::GetProductDataById(box->Type) : nullptr) GoTo::ProduceProduct(*product);
}

void DialogLighthouse::OnButtonFill_Click() {
    auto* lighthouse = LighthouseBehaviour::Here();
    if (const LighthouseBox* box = Selected(); lighthouse && box)
        lighthouse->FillBox(box->Order, Alive(this, [this] {
                                if (Host().Active()) Filled();
                            }));
}

void DialogLighthouse::Filled() {
    ShowBoxes();
    if (CarriageFilledCount(Order()) <= _carriage) return;
    if (_drive) _drive->Stop();  // the trailer was filled while it was still driving up
    _drive = StartRoutine(*this, ChangeCarriage());
}

// ---- the drive ---------------------------------------------------------------------------------------------

void DialogLighthouse::Drive(float from, float to, float seconds, Ease ease) {
    Tweens::Kill(Need("Train"));
    ValueTo(Need("Train"), from, to, seconds, [this](float x) { Need("Train").Rect->SetAnchoredPosition({x, 0}); }).SetEase(ease);
}

// If a truck has driven up since the window was last open, shows that now.
Routine DialogLighthouse::ComeIn() {
    auto* lighthouse = LighthouseBehaviour::Here();
    if (lighthouse && lighthouse->TakeNextTruck()) {
        constexpr float kSeconds = 1.4f;
        Drive(-kOutOfSight, 0, kSeconds, Ease::OutCubic);
        co_await Seconds(kSeconds);
    } else {
        Drive(0, 0, 0, Ease::Linear);
    }
}

// The full trailer drives away, and the next one comes.
Routine DialogLighthouse::ChangeCarriage() {
    constexpr float kLook = 0.6f, kSeconds = 1.3f;
    ShowTrailers();
    Object& full = *Need("Trailers").Children()[std::size_t(_carriage)];
    ValueTo(full, 1.5f, 1, kLook, [&full](float scale) { full.SetScale(scale); }).SetEase(Ease::OutBack);
    co_await Seconds(kLook);
    UIUtils::PlayOneShot("car");
    Drive(0, kOutOfSight, kSeconds, Ease::InQuad);
    co_await Seconds(kSeconds);
    if (CarriageFilledCount(Order()) >= CarriageCount(Order())) {
        Close();
        co_return;
    }
    ShowCarriage();
    co_await ComeIn();
}

// ---- buttons -----------------------------------------------------------------------------------------------

void DialogLighthouse::OnButtonStart_Click() {
    const Lighthouse& order = Order();
    auto* question = DialogSystem::Get<DialogConfirm>();
    if (!question || _drive || PhaseOf(order, MyFarm().now) != Phase::Filling || IsTimeUp(order, MyFarm().now)) return;
    constexpr std::int64_t kHour = 3600;
    const std::int64_t seconds = std::max<std::int64_t>(0, order.SkipTime);
    const bool hours = seconds >= kHour;
    const LocalizeManager::Values values{
        {"completed", std::to_string(CarriageFilledCount(order))},
        {"count", std::to_string(CarriageCount(order))},
        {"time", hours ? std::to_string((seconds + kHour - 1) / kHour) : ProjectUtils::ParseTimeGood(seconds, true)}};
    const auto answered = [this](bool yes) {
        if (!yes) return;
        if (auto* lighthouse = LighthouseBehaviour::Here(); lighthouse && lighthouse->LighthouseStart()) Close();
    };
    question->Activate(LocalizeManager::Get(hours ? "lighthouse.start.confirm" : "lighthouse.start.confirm.fullTime", values),
                       "conf.yes", "conf.no", Alive(this, answered), false, false, DialogConfirm::DialogConfirmType::Lighthouse);
}

void DialogLighthouse::OnButtonGetReward_Click() {
    if (auto* lighthouse = LighthouseBehaviour::Here()) lighthouse->Complete(Need("Rewards").Rect->OnScreen().Center());
    Close();
}

// The order can't be changed any more. Also closes the question whether the truck should leave.
void DialogLighthouse::OrderEnded() {
    auto* question = DialogSystem::Get<DialogConfirm>();
    if (question && question->Host().Active() && question->ConfirmType() == DialogConfirm::DialogConfirmType::Lighthouse)
        question->Close();
    Close();
}

template Component& AddNamed<DialogLighthouse>(Object&);
template Component& AddNamed<LighthouseTruckElement>(Object&);
template Component& AddNamed<LighthouseUnknownElement>(Object&);
