#include "game/guide/NPCManager.h"

#include <algorithm>
#include <charconv>

#include "base/EnumerableEx.h"
#include "base/Lookup.h"
#include "engine/Input.h"
#include "engine/Time.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Stage.h"
#include "game/core/TutorialBase.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/MineEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/guide/DialogNPC.h"
#include "game/map/BuildingUtils.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "records/Player.h"
#include "records/Sea.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "records/static/Texts.h"
#include "rules/Days.h"
#include "rules/Orders.h"

namespace {

constexpr float kPatience = 1;                      // seconds for which the farm must be quiet before a conversation opens
constexpr std::int64_t kBetweenEveryday = 15 * 60;  // seconds after any conversation in which none about an everyday event begins

constexpr char kLighthouse[] = "CompleteOrderLighthouse", kPier[] = "CompleteOrderPier", kSubmarine[] = "CompleteOrderSubmarine",
               kTunnel[] = "CompleteOrderTunnelRoad", kBoat[] = "CompleteOrderBoat", kLand[] = "NewTerritoryBought",
               kMorning[] = "FirstSessionOfTheDay";

std::string_view Word(const Dictionary<std::string>& words, std::string_view key) {
    const auto found = words.find(key);
    return found == words.end() ? std::string_view() : std::string_view(found->second);
}
std::optional<std::int64_t> Number(std::string_view text) {
    std::int64_t number = 0;
    const auto read = std::from_chars(text.data(), text.data() + text.size(), number);
    return !text.empty() && read.ec == std::errc() && read.ptr == text.data() + text.size() ? std::optional(number)
                                                                                            : std::nullopt;
}

DataStoreManager::SaveData& Seen() { return *DataStoreManager::Instance().Data(); }
const std::vector<Net::Static::DialogData>& Talks() { return Session::Config()->DialogDatas; }

// These events don't happen again, so their conversations are stored on the device until the player has seen them, also across
// visits to friends and restarts. All others are forgotten when the player leaves the farm: their events happen again.
bool ComesOnce(const Net::Static::DialogData& talk) {
    constexpr std::string_view kOnce[] = {"LevelUp", "BuildingRepaired", "BuildingBuilt", "BridgeBuilt"};
    return Contains(kOnce, Word(talk.DialogTrigger, "event"));
}

}  // namespace

// When a conversation about an event may begin: once no window has been open for `after` seconds. If `lasts` is set, the event
// is an everyday one: its conversation is dropped after that many seconds, if there was another one recently, or if the player
// is busy. All others wait until the player has seen them.
struct NPCManager::Occasion {
    std::string_view event;
    float after, lasts = 0;
    bool IsEveryday() const { return lasts > 0; }
};
constexpr NPCManager::Occasion NPCManager::kOccasions[] = {
    {kPier, 2, 12},
    {kBoat, 2, 12},
    {kMorning, 4},  // the player looks at the farm first
    {"", 3},        // all other events
};

void NPCManager::Start() {
    if (Session::NeedsReset() || Session::OnFriendFarm() || !DataStoreManager::Instance().Data() ||
        !ProjectUtils::GetConstBool("npcdialogsEnable"))
        return;
    EventManager::AddListener<&NPCManager::OnLevel>(this);
    EventManager::AddListener<&NPCManager::OnBuilding>(this);
    EventManager::AddListener<&NPCManager::OnConsum>(this);
    EventManager::AddListener<E_LighthouseStart, &NPCManager::OnLighthouse>(this);
    EventManager::AddListener<E_CompletePierOrder, &NPCManager::OnPierOrder>(this);
    EventManager::AddListener<E_SubmarinePierStart, &NPCManager::On<kSubmarine>>(this);
    EventManager::AddListener<E_TunnelRoadOrderComplete, &NPCManager::On<kTunnel>>(this);
    EventManager::AddListener<&NPCManager::OnVisitorsOrder>(this);
    EventManager::AddListener<E_RegionBuy, &NPCManager::On<kLand>>(this);
    for (const Conversation& talk : Talks())
        if (Contains(Seen().WaitingNPCDialogs, talk.DialogId) && MayOpen(talk)) Play(talk);
    FirstSessionOfTheDay();
}

// ---- what happened -------------------------------------------------------------------------------------------------

void NPCManager::OnLevel(const E_ChangeLevel& event) { Trigger("LevelUp", std::to_string(event.value)); }

void NPCManager::OnBuilding(const E_BuildingRepair& event) {
    if (!event.NewBuilding || !event.NewBuilding->StaticData) return;
    const Net::Static::BuildData& kind = *event.NewBuilding->StaticData;
    Trigger("BuildingRepaired", kind.Id);
    if (BuildingUtils::GetBuildingCountOnMap(kind.Id) == 1) Trigger("BuildingBuilt", kind.Id);
    if (kind.Group == "bridge") Trigger("BridgeBuilt");
}

void NPCManager::OnConsum(const E_ChangeTotalConsum& event) { Trigger("GetItem", event.Consum.Type); }

// The truck also leaves when nothing has been loaded. No conversation is about that.
void NPCManager::OnLighthouse() {
    if (MyFarm().player.Lighthouse->Filled > 0) Trigger(kLighthouse);
}

// The event's value is the customer: a conversation in which the customer speaks is only for orders of that customer.
void NPCManager::OnPierOrder() {
    const auto order = OrderUtils::OnBoat(MyFarm().player);
    Trigger(kPier, order ? order->Customer : "");
}
void NPCManager::OnVisitorsOrder(const E_CompleteOrder& event) { Trigger(kBoat, event.Order ? event.Order->Customer : ""); }

// Plays the first conversation that fits. If the event has a value, the row's value must equal it. Rows about orders may also
// have none, and then fit every customer.
void NPCManager::Trigger(std::string_view event, std::string_view value) {
    for (const Conversation& talk : Talks()) {
        const std::string_view asked = Word(talk.DialogTrigger, "value");
        if (Word(talk.DialogTrigger, "event") != event) continue;
        const bool fits = value.empty() || asked == value || (event == "LevelUp" && Number(asked) == Number(value));
        if (!fits && (!asked.empty() || (event != kPier && event != kBoat))) continue;
        if (MayOpen(talk)) return Play(talk);
    }
}

void NPCManager::FirstSessionOfTheDay() {
    const Net::AuthResponse::Service& visits = MyFarm().player.Service;
    if (visits.VisitDay <= Seen().LastVisitDay) return;
    Seen().LastVisitDay = visits.VisitDay;
    DataStoreManager::Instance().DataSave();
    const bool isNew = visits.LastVisit <= visits.InstallTime;
    // Today's first session was on another device.
    if (!isNew && visits.LastVisit >= ProjectUtils::GetDayBegin(GameClock::Now())) return;
    std::vector<const Conversation*> talks;
    std::vector<std::int64_t> weights;
    std::int64_t sum = 0;
    for (const Conversation& talk : Talks()) {
        if (Word(talk.DialogTrigger, "event") != kMorning || !MayOpen(talk)) continue;
        talks.push_back(&talk);
        weights.push_back(Number(Word(talk.DialogTrigger, "weight")).value_or(1));
        sum += weights.back();
    }
    if (talks.empty()) return;
    std::int64_t drawn = EnumerableEx::SharedDice().Between(0, std::max<std::int64_t>(sum, 1) - 1);
    for (std::size_t i = 0; i < talks.size(); ++i)
        if ((drawn -= weights[i]) < 0) return Play(*talks[i]);
    Play(*talks.front());
}

// True if the player hasn't seen the conversation and its condition is met. Rows with an unknown condition never open.
bool NPCManager::MayOpen(const Conversation& talk) const {
    if (talk.DialogPhrases.empty() || Contains(_coming, &talk) || Contains(Seen().WatchedNPCDialogs, talk.DialogId)) return false;
    const std::string_view event = Word(talk.OppendByEvent, "event"), value = Word(talk.OppendByEvent, "value");
    const std::int64_t level = MyFarm().player.Level;
    if (event == "PlayerLevel") return Number(value) && level >= *Number(value);
    if (event == "BuildingBuilt") return BuildingUtils::GetBuildingCountOnMap(value) > 0;
    if (event == "DialogPlayed") return Contains(Seen().WatchedNPCDialogs, value);
    if (event != "ActivityOpened") return false;
    for (const auto& kind : Session::Config()->BuildDatas)
        if (kind.RemoveReplacer == value) return !kind.Prices.empty() && level >= kind.Prices.front().Level;
    return false;
}

// ---- waiting for a quiet moment --------------------------------------------------------------------------------------

void NPCManager::Play(const Conversation& talk) {
    if (ComesOnce(talk) && !Contains(Seen().WaitingNPCDialogs, talk.DialogId)) {
        Seen().WaitingNPCDialogs.push_back(talk.DialogId);
        DataStoreManager::Instance().DataSave();
    }
    const int most = std::max(1, ProjectUtils::GetConstInt("npcdialogsSimultaneousDialogsCount"));
    if (int(_coming.size()) >= most) return;
    _coming.push_back(&talk);
    StartRoutine(*this, OpenAtItsMoment(talk, OccasionOf(talk)));
}

const NPCManager::Occasion& NPCManager::OccasionOf(const Conversation& talk) {
    return *std::ranges::find_if(kOccasions, [event = Word(talk.DialogTrigger, "event")](const Occasion& occasion) {
        return occasion.event.empty() || occasion.event == event;
    });
}

bool NPCManager::IsAboutToTalk() const {
    return std::ranges::any_of(_coming, [](const Conversation* talk) { return !OccasionOf(*talk).IsEveryday(); });
}

Routine NPCManager::OpenAtItsMoment(const Conversation& talk, const Occasion& occasion) {
    constexpr float kStep = 0.1f, kLastTap = 0.5f;
    double since = Time::UnscaledNow();  // since when no window has been open
    const auto isOver = [&](float past) {
        const bool works = Input::IdleSeconds() < Time::UnscaledNow() - since - kLastTap;
        const Ref<TutorialBase> guide = Global::Instance()->Tutorial;
        return past > occasion.lasts || works || (guide && guide->IsLeading()) ||
               // The stored time may lie in the future, if the clock was wrong.
               std::abs(GameClock::Now() - Seen().LastNPCDialog) < kBetweenEveryday;
    };
    const auto isQuiet = [&] {
        return Time::UnscaledNow() - since >= occasion.after && _coming.front() == &talk && DialogSystem::OpenedCount() == 0 &&
               (DialogSystem::Here()->Queued() == 0 || !occasion.IsEveryday()) && PanelSystem::OpenedCount() == 0 &&
               DialogSystem::IsFarmAtRest() && Stage::IsQuiet();
    };
    const Callback<> ended = Alive(this, [this, &talk] { std::erase(_coming, &talk); });
    for (float quiet = 0, past = 0; quiet < kPatience; quiet = isQuiet() ? quiet + kStep : 0) {
        co_await Seconds(kStep);
        if (DialogSystem::OpenedCount() > 0)
            since = Time::UnscaledNow();
        else
            past += kStep;
        if (occasion.IsEveryday() && isOver(past)) {
            ended();
            co_return;
        }
    }
    DialogSystem::ToQueue<DialogNPC>([&talk, &occasion, ended, now = Time::UnscaledNow()](DialogNPC& window) {
        constexpr double kSoon = 1;
        if (occasion.IsEveryday() && Time::UnscaledNow() - now > kSoon) return ended();  // another window has opened first
        std::erase(Seen().WaitingNPCDialogs, talk.DialogId);
        Seen().WatchedNPCDialogs.push_back(talk.DialogId);
        Seen().LastNPCDialog = GameClock::Now();
        DataStoreManager::Instance().DataSave();
        window.Activate(talk, ended);
    });
}
