#include <algorithm>

#include "base/Format.h"
#include "base/Lookup.h"
#include "base/StringUtils.h"
#include "engine/Routine.h"
#include "engine/Tween.h"
#include "game/core/FlyingGoods.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TickTimer.h"
#include "game/map/Act.h"
#include "game/ui/DefaultElement.h"
#include "game/ui/Dialog.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/requests/Progress.h"
#include "rules/Daily.h"
#include "rules/Days.h"

using DailyBonusUtils::Reward;

namespace {

const Net::AuthResponse::DailyBonus& Calendar() { return *MyFarm().player.DailyBonus; }

}  // namespace

// A day of the calendar with its gift.
class DailyBonusElement final : public DefaultElement {
 public:
    void Show(const Reward& reward, std::function<void()> take) {
        _take = std::move(take);
        const std::int32_t today = Calendar().ActiveDay;
        const bool taken = reward.Day < today || reward.Rewarded, comes = reward.Day > today, special = reward.Day % 7 == 0;
        _waits = !taken && !comes;
        Host().Need<Image>("Face").SetSprite(taken     ? "ui/cell_green"
                                             : _waits  ? "ui/cell_gold"
                                             : special ? "ui/cell_blue"
                                                       : "ui/cell");
        Host().Need<Label>("Day").SetKey("dailyBonus.day", {{"day", std::to_string(reward.Day)}});
        Host().Need("Check").SetActive(taken);
        Host().Need("Lock").SetActive(comes);
        Host().Need("Shine").SetActive(_waits);
        Host().Need("Icon").SetActive(!taken);
        Host().Need("Count").SetActive(!taken);
        const auto& gift = FirstOf(reward.List);
        if (taken)
            Clear();
        else
            Init(gift, gift.Amount > 1 ? "x" + StringUtils::PrettyBigNumber(gift.Amount) : " ");
        Tweens::Kill(Host());
        Host().SetScale(1);
        if (_waits) ScaleTo(Host(), 1.07f, 0.6f).SetEase(Ease::InOutSine).SetLoops(-1, LoopType::Yoyo);
    }
    void OnClick() override {
        if (_waits && _take) _take();
    }

 private:
    std::function<void()> _take;
    bool _waits = false;
};

// The progress bar from one milestone of the calendar to the next. The gift of the first one stands at its beginning.
class DailyExtraBonusElement final : public Component {
 public:
    void Init(const Reward* before, const Reward* next) {
        _from = before ? before->Day : 0;
        _length = next ? next->Day - _from : 0;
        const std::int32_t today = Calendar().ActiveDay;
        const bool taken = before && (before->Rewarded || before->Day < today);
        Host().Need("Gift").SetActive(before);
        Host().Need("Way").SetActive(next);
        Host().Need("Check").SetActive(taken);
        Host().Need("Shine").SetActive(before && !taken && before->Day == today);
        Host().Need("What").SetActive(before && !taken);
        Host().Need("HowMuch").SetActive(before && !taken);
        if (before) {
            Host().Need<Image>("What").SetSprite(ProjectUtils::GetProductIconById(FirstOf(before->List).Type));
            Host().Need<Label>("HowMuch").SetText("x" + StringUtils::PrettyBigNumber(FirstOf(before->List).Amount));
        }
        Host().Need<Label>("Day").SetKey("dailyBonus.day", {{"day", std::to_string(_from)}});
        Host().Need<Image>("Fill").Fill.amount = ShareOf(today);
    }
    Object& Gift() const { return Host().Need("Gift"); }
    // Counts the day whose gift was just collected.
    void AnimateProgressBar() {
        Image& fill = Host().Need<Image>("Fill");
        ValueTo(*this, fill.Fill.amount, ShareOf(Calendar().ActiveDay + 1), 2, [&fill](float share) {
            fill.Fill.amount = share;
        }).SetEase(Ease::Linear);
    }
    void OnDisable() override { Tweens::Kill(*this); }

 private:
    float ShareOf(std::int32_t day) const { return _length <= 0 ? 1 : std::clamp(float(day - _from) / float(_length), 0.f, 1.f); }
    std::int32_t _from = 0, _length = 0;
};

// The calendar's window. Its button and the back key both take the day's gift. At midnight the window closes, and opens again
// for the next day.
class DialogDailyBonus final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonGetReward", [this] { GetReward(); });
        _timer.Add<&DialogDailyBonus::ShowTime>(this);
    }
    void OnEnable() override {
        _waits = false;
        _ends = ProjectUtils::GetDayBegin(GameClock::Now()) + kDay;
        _timer.Start();
        Redraw();
    }
    void Update() override { _timer.Tick(); }
    bool CanBackClose() override {
        GetReward();
        return false;
    }

 private:
    void Redraw();
    void ShowTime();
    void GetReward();
    Routine Collect();

    bool _waits = false;  // waits for the server, or until the goods have flown
    std::int64_t _ends = 0;
    Ref<Object> _today;
    Ref<DailyExtraBonusElement> _milestone;  // the progress bar on which the player is
    TickTimer _timer{1000};
};

void DialogDailyBonus::Redraw() {
    const auto& calendar = Calendar();
    Object& days = Need("Days");
    days.DestroyChildren();
    for (const Reward& reward : calendar.Rewards) {
        Object& card = *Templates::Make("CalendarDay", &days);
        card.Name = "Day" + std::to_string(reward.Day);
        card.Get<DailyBonusElement>()->Show(reward, [this] { GetReward(); });
        if (reward.Day == calendar.ActiveDay) _today = card;
    }

    auto milestones = calendar.ExtraRewards;
    std::ranges::sort(milestones, {}, &Reward::Day);
    SetActive("Milestones", !milestones.empty());
    SetActive("Counter", !milestones.empty());
    if (!milestones.empty())
        SetKey("Counter", "dailyBonus.day", {{"day", Format("{0}/{1}", calendar.ActiveDay, milestones.back().Day)}});
    Need("Milestones").DestroyChildren();
    for (std::size_t i = 0; i <= milestones.size() && !milestones.empty(); ++i) {
        const Reward *before = i > 0 ? &milestones[i - 1] : nullptr, *next = i < milestones.size() ? &milestones[i] : nullptr;
        auto& cell = *Templates::Make(!before ? "FirstWay"
                                      : next  ? "MilestoneWay"
                                              : "LastMilestone",
                                      &Need("Milestones"))
                          ->Get<DailyExtraBonusElement>();
        cell.Init(before, next);
        if ((!before || before->Day <= calendar.ActiveDay) && (!next || calendar.ActiveDay < next->Day)) _milestone = cell;
    }
    const Reward* today = DailyBonusUtils::GetDailyBonusReward(MyFarm());
    SetActive("ButtonGetReward", today && !today->Rewarded);
    ShowTime();
}

void DialogDailyBonus::ShowTime() {
    const std::int64_t left = _ends - GameClock::Now();
    SetText("Time", ProjectUtils::ParseTimeGood(std::max<std::int64_t>(0, left), true));
    if (left <= 0 && !_waits) Close();
}

void DialogDailyBonus::GetReward() {
    if (!std::exchange(_waits, true)) StartRoutine(*this, Collect());
}

Routine DialogDailyBonus::Collect() {
    const Reward* today = DailyBonusUtils::GetDailyBonusReward(MyFarm());
    const Vec3 card = _today ? _today->WorldPosition() : Vec3();  // read before Redraw, as the new cards have no position yet
    const How how{.From = card, .IsUI = true, .Shown = true};
    const auto answer = today ? Act(Requests::DailyBonusGetReward{today->Day}, how) : nullptr;
    co_await Answered(answer);
    if (answer && answer->Ok) {
        const auto& presents = answer->Reply;
        Redraw();
        UIUtils::PlayOneShot("reward");
        if (presents.Rewards) AnimateReward(*presents.Rewards, card, true);
        if (_milestone) _milestone->AnimateProgressBar();
        co_await Seconds(1);
        if (presents.ExtraRewards)
            AnimateReward(*presents.ExtraRewards, (_milestone ? _milestone->Gift() : Need("Milestones")).WorldPosition(), true);
        co_await Seconds(2);
    }
    Close();
}

template Component& AddNamed<DailyBonusElement>(Object&);
template Component& AddNamed<DailyExtraBonusElement>(Object&);
template Component& AddNamed<DialogDailyBonus>(Object&);
