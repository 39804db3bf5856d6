#include "game/progress/DailyRatingBehaviour.h"

#include <algorithm>

#include "engine/draw/Renderer.h"
#include "engine/ui/Label.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Vibration.h"
#include "game/core/events/AppEvents.h"
#include "game/core/events/ProgressEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/map/Act.h"
#include "game/map/BuildingView.h"
#include "game/map/ViewAddons.h"
#include "game/map/Windows.h"
#include "game/production/SlotUtils.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/requests/Progress.h"
#include "rules/Contest.h"

class BillboardView final : public ViewAddon {
 public:
    void BillboardSetHeader(std::string_view text) { Show(_header, text); }
    void BillboardSetTop(std::string_view top1, std::string_view top2, std::string_view top3) {
        Show(_top1, top1);
        Show(_top2, top2);
        Show(_top3, top3);
    }
    void Read(const AddonParts& parts) override {
        _header = parts.Text("header");
        _top1 = parts.Text("top1");
        _top2 = parts.Text("top2");
        _top3 = parts.Text("top3");
    }

 private:
    static void Show(const Ref<WorldText>& label, std::string_view text) {
        if (label) label->SetText(text);
    }
    Ref<WorldText> _header, _top1, _top2, _top3;
};

template Component& AddNamed<BillboardView>(Object&);

namespace {

std::int64_t OwnPlace() {
    const auto& player = MyFarm().player;
    const auto& places = player.DailyRating->Places;
    const auto own = std::ranges::find(places, player.Uid, &Net::AuthResponse::DailyRatingData::Uid);
    return own == places.end() ? 0 : own->Place;
}

}  // namespace

Net::AuthResponse::Timer DailyRatingBehaviour::RefreshTimer() const {
    return {.StartTime = _refreshed, .Duration = ProjectUtils::GetConstLong("dailyRatingRefreshTimer")};
}

void DailyRatingBehaviour::Start() {
    _sign.emplace(Building, "icons/ruby", Alive(this, [this] { Activate(); }));
    if (auto* board = View().Get<BillboardView>()) board->BillboardSetTop("-----", "-----", "-----");
    Texts::Changed.Listen(*this, [this] { Redraw(); });
    EventManager::AddListener<&DailyRatingBehaviour::OnChangeLevel>(this);
    EventManager::AddListener<E_NameChange, &DailyRatingBehaviour::OnNameChange>(this);
    Redraw();
    Refresh();
}

// At this level the player joins the contest. What they do counts only once they have a place, which this request gives them.
void DailyRatingBehaviour::OnChangeLevel(const E_ChangeLevel& event) {
    if (event.value == ContestUtils::MinLevel(MyFarm())) Refresh();
}

void DailyRatingBehaviour::Refresh(Callback<> done) {
    if (Session::NeedsReset()) return;
    _refreshed = GameClock::Now();
    // The billboard may belong to a friend's farm and be gone when the answer comes.
    const Callback<> shown = Alive(this, [this, done] { Redraw(), done(); });
    SendOperation(Requests::RatingGetPlaces{MyFarm().player.Uid}, [shown](Net::AuthResponse::DailyRating& rating) {
        const std::int64_t before = MyFarm().player.DailyRating->RewardTimer;  // 0: none was loaded before
        const bool finished = before > 0 && rating.RewardTimer != before;
        MyFarm().player.DailyRating = std::move(rating);
        shown();
        if (finished) EventManager::TriggerEvent(E_DailyRatingFinished{});
    });
}

void DailyRatingBehaviour::OneSecondUpdate() {
    // In seconds; kWatched is the last place for which the ranking is kept up to date.
    constexpr std::int64_t kAfterTheEnd = 2, kAtLeast = 120, kWatched = 5;
    const std::int64_t now = GameClock::Now(), end = MyFarm().player.DailyRating->RewardTimer, place = OwnPlace();
    const bool ended = end > 0 && now >= end + kAfterTheEnd, watched = place >= 1 && place <= kWatched;
    const std::int64_t pause = ended ? kAfterTheEnd : std::max(kAtLeast, RefreshTimer().Duration);
    if ((ended || watched) && now >= _refreshed + pause) Refresh();
    const Farm farm = MyFarm();
    const bool concerns = !Session::OnFriendFarm() && farm.player.Level >= ContestUtils::MinLevel(farm);
    if (_sign) _sign->Show(concerns && ContestUtils::IsRewardAvailable(farm));
}

void DailyRatingBehaviour::Redraw() {
    auto* board = View().Get<BillboardView>();
    if (!board) return;
    board->BillboardSetHeader(LocalizeManager::Get("rating.board"));
    const auto& places = MyFarm().player.DailyRating->Places;
    const auto name = [&](std::int64_t place) {
        const auto found = std::ranges::find(places, place, &Net::AuthResponse::DailyRatingData::Place);
        if (found == places.end()) return std::string();
        const bool nameless = found->Name.empty() && found->Uid == MyFarm().player.Uid;
        return nameless ? LocalizeManager::Get("greenhouse.rating.you") : EscapeTags(found->Name);
    };
    if (!places.empty()) board->BillboardSetTop(name(1), name(2), name(3));
}

void DailyRatingBehaviour::Activate() {
    Deselect();
    const Farm farm = MyFarm();
    const std::int64_t level = ContestUtils::MinLevel(farm);
    if (farm.player.Level < level)
        return ShowText(LocalizeManager::Get(
            "build.needLevel", {{"build", LocalizeManager::Get("builds.billboard")}, {"level", std::to_string(level)}}));
    if (ContestUtils::IsRewardAvailable(farm))
        GetReward();
    else
        DialogSystem::Open("DialogDailyRating");
}

void DailyRatingBehaviour::GetReward() {
    Vibration::VibrateShort();
    Act(Requests::RatingGetReward{}, {.From = SlotUtils::GetCenter(Building)}, Alive(this, [this](const Outcome* outcome) {
            if (!outcome) return;
            constexpr std::string_view kNews = "DialogDailyRatingReward";
            Windows::MayOpenLate() ? DialogSystem::Open(kNews) : DialogSystem::ToQueue(kNews);
            OneSecondUpdate();
        }));
}
