#include "base/Fields.h"
#include "base/StringUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TickTimer.h"
#include "game/core/events/ProgressEvents.h"
#include "game/map/BuildingUtils.h"
#include "game/progress/DailyRatingBehaviour.h"
#include "game/ui/DefaultElement.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "rules/Contest.h"

// Returns the number in a contestant's uid, such as "p1100" or "neighbour1002".
static std::int64_t NumberIn(std::string_view uid) {
    return Shapes::KeyNumber(uid.substr(std::min(uid.size(), uid.find_first_of("0123456789")))).value_or(0);
}

// One place in the contest, with its player and reward.
class DailyRatingElement final : public DefaultElement {
 public:
    void Show(const Net::AuthResponse::DailyRatingData& data) {
        constexpr std::string_view kCups[] = {"icons/cup_gold", "icons/cup_silver", "icons/cup_copper"};
        const bool own = data.Uid == MyFarm().player.Uid, top = data.Place >= 1 && data.Place <= 3;
        Host().Need<Image>("Face").SetSprite(own ? "ui/cell_gold" : "ui/cell");
        Host().Need("Cup").SetActive(top);
        if (top) Host().Need<Image>("Cup").SetSprite(kCups[data.Place - 1]);
        Host().Need<Label>("Place").SetText(top ? "" : std::to_string(data.Place));
        Host().Need<Image>("Avatar").SetSprite(UIUtils::AvatarOf(NumberIn(data.Uid)));
        Host().Need<Label>("Name").SetText([own, name = EscapeTags(data.Name)] {
            if (!own) return name;
            return name.empty() ? LocalizeManager::Get("greenhouse.rating.you") : LocalizeManager::Get("rating.you") + " " + name;
        });
        Host().Need<Label>("Score").SetText(data.Score);
        Host().Need("Reward").SetActive(data.Reward.Amount > 0);
        if (data.Reward.Amount > 0)
            Init(data.Reward);
        else
            Clear();
    }
    void OnClick() override { TellAWhile(); }
};

// The window of the daily contest: its task, the ranking, and the time left.
class DialogDailyRating final : public Dialog {
 public:
    void Awake() override {
        _timer.Add<&DialogDailyRating::Tick>(this);
        EventManager::AddListener<E_DailyRatingFinished, &DialogDailyRating::End>(this);
    }
    void OnEnable() override {
        _timer.Start();
        Redraw();
        Tick();
    }
    void Update() override { _timer.Tick(); }

 private:
    static DailyRatingBehaviour* Billboard() {
        return BuildingUtils::GetBehaviourByBuildingType<DailyRatingBehaviour>("billboard");
    }
    void End() { Close(); }

    void Tick() {
        const Farm farm = MyFarm();
        if (farm.player.DailyRating->TaskId != _task) Redraw();  // the first answer has come
        DailyRatingBehaviour* billboard = Billboard();
        if (!billboard || IsCloseProcessing() || Session::NeedsReset() || Session::OnFriendFarm()) return;
        if (ContestUtils::IsRewardAvailable(farm)) {
            billboard->GetReward();
            return Close();
        }
        const auto timer = billboard->RefreshTimer();
        if (ProjectUtils::IsExpired(timer)) billboard->Refresh(Alive(this, [this] { Redraw(); }));
        Need<Image>("RefreshProgress").Fill.amount = ProjectUtils::Progress(timer);
        SetText("RefreshTimer", ProjectUtils::ParseTimeGood(ProjectUtils::GetTimeLeft(timer, farm.now)));
        const std::int64_t left = std::max<std::int64_t>(0, farm.player.DailyRating->RewardTimer - farm.now);
        SetText("EndTimer", LocalizeManager::Get("rating.timer") + ": " + ProjectUtils::ParseTimeGood(left, true));
    }

    void Redraw() {
        const auto& rating = *MyFarm().player.DailyRating;
        _task = rating.TaskId;
        SetActive("Task", !_task.empty());
        if (!_task.empty()) SetKey("Task", "achievs.competition." + _task);
        SetActive("Empty", rating.Places.empty());
        Object& content = Need("Places");
        content.DestroyChildren();
        std::int64_t last = 0;
        for (const auto& place : rating.Places) {
            if (place.Place > last + 1) Templates::Make("PlacesBetween", &content);
            Templates::Make("DailyRatingPlace", &content)->Get<DailyRatingElement>()->Show(place);
            last = place.Place;
        }
    }

    TickTimer _timer{500};
    std::string _task;
};

// The window with the player's reward from the last contest.
class DialogDailyRatingReward final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonApply", [this] {
            DialogSystem::Open("DialogDailyRating");
            Close();
        });
    }
    void OnEnable() override {
        const auto& rating = *MyFarm().player.DailyRating;
        if (!rating.Reward) return;
        Need<DefaultElement>("Reward").Init(rating.Reward->Reward);
        SetKey("Task", "achievs.competition." + rating.PrevTaskId);
        SetKey("PointsAndPlace", "rating.reward.end",
               {{"score", StringUtils::PrettyBigNumber(rating.Reward->Score)}, {"place", std::to_string(rating.Reward->Place)}});
    }
};

template Component& AddNamed<DailyRatingElement>(Object&);
template Component& AddNamed<DialogDailyRating>(Object&);
template Component& AddNamed<DialogDailyRatingReward>(Object&);
