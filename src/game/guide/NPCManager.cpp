#include "game/guide/NPCManager.h"

#include <algorithm>
#include <charconv>
#include <deque>

#include "base/EnumerableEx.h"
#include "base/Lookup.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/MineEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/guide/DialogNPC.h"
#include "game/map/BuildingUtils.h"
#include "game/ui/DialogSystem.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "records/static/Texts.h"

namespace {

constexpr float kDelay = 2, kPatience = 1;  // seconds: after the event, and of a free screen

constexpr char kLighthouse[] = "CompleteOrderLighthouse", kPier[] = "CompleteOrderPier", kSubmarine[] = "CompleteOrderSubmarine",
               kTunnel[] = "CompleteOrderTunnelRoad", kBoat[] = "CompleteOrderBoat", kLand[] = "NewTerritoryBought";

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

// The ids of the conversations to come, of one session; the first is on its way to the screen.
struct {
    std::string session;
    std::deque<std::string> talks;
} waiting;

DataStoreManager::SaveData& Seen() { return *DataStoreManager::Instance().Data(); }
const std::vector<Net::Static::DialogData>& Talks() { return Session::Config()->DialogDatas; }

}  // namespace

void NPCManager::Start() {
    if (Session::NeedsReset() || Session::OnFriendFarm() || !DataStoreManager::Instance().Data() ||
        !ProjectUtils::GetConstBool("npcdialogsEnable"))
        return;
    EventManager::AddListener<&NPCManager::OnLevel>(this);
    EventManager::AddListener<&NPCManager::OnBuilding>(this);
    EventManager::AddListener<&NPCManager::OnConsum>(this);
    EventManager::AddListener<E_LighthouseStart, &NPCManager::On<kLighthouse>>(this);
    EventManager::AddListener<E_CompletePierOrder, &NPCManager::On<kPier>>(this);
    EventManager::AddListener<E_SubmarinePierStart, &NPCManager::On<kSubmarine>>(this);
    EventManager::AddListener<E_TunnelRoadOrderComplete, &NPCManager::On<kTunnel>>(this);
    EventManager::AddListener<E_CompleteOrder, &NPCManager::On<kBoat>>(this);
    EventManager::AddListener<E_RegionBuy, &NPCManager::On<kLand>>(this);
    if (waiting.session != Global::Instance()->SessionID()) waiting = {Global::Instance()->SessionID(), {}};
    if (!waiting.talks.empty()) StartRoutine(*this, OpenWhenFree(kPatience));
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

// The first conversation that fits. Where the event has a value, the row's must equal it.
void NPCManager::Trigger(std::string_view event, std::string_view value) {
    for (const Conversation& talk : Talks()) {
        const std::string_view asked = Word(talk.DialogTrigger, "value");
        if (Word(talk.DialogTrigger, "event") != event) continue;
        if (!value.empty() && asked != value && (event != "LevelUp" || Number(asked) != Number(value))) continue;
        if (MayOpen(talk)) return Play(talk);
    }
}

void NPCManager::FirstSessionOfTheDay() {
    const std::int64_t day = MyFarm().player.Service.VisitDay;
    if (day <= Seen().LastVisitDay) return;
    Seen().LastVisitDay = day;
    DataStoreManager::Instance().DataSave();
    std::vector<const Conversation*> talks;
    std::vector<std::int64_t> weights;
    std::int64_t sum = 0;
    for (const Conversation& talk : Talks()) {
        if (Word(talk.DialogTrigger, "event") != "FirstSessionOfTheDay" || !MayOpen(talk)) continue;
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

// Not heard yet, and its time has come. Rows that can't be understood never open.
bool NPCManager::MayOpen(const Conversation& talk) const {
    if (talk.DialogPhrases.empty() || Contains(Seen().WatchedNPCDialogs, talk.DialogId)) return false;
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

// ---- one after the other ---------------------------------------------------------------------------------------------

void NPCManager::Play(const Conversation& talk) {
    Seen().WatchedNPCDialogs.push_back(talk.DialogId);
    DataStoreManager::Instance().DataSave();
    const int most = std::max(1, ProjectUtils::GetConstInt("npcdialogsSimultaneousDialogsCount"));
    if (int(waiting.talks.size()) + _isShown >= most) return;
    waiting.talks.push_back(talk.DialogId);
    if (waiting.talks.size() == 1 && !_isShown) StartRoutine(*this, OpenWhenFree(kPatience));
}

Routine NPCManager::OpenWhenFree(float patience) {
    co_await Seconds(kDelay);
    constexpr float kStep = 0.1f;
    for (float free = 0; free < patience; free += kStep) {
        co_await Seconds(kStep);
        if (DialogSystem::OpenedCount() > 0) free = 0;
    }
    DialogSystem::ToQueue<DialogNPC>(Alive(this, [this](DialogNPC& window) {
        const auto talk = std::ranges::find(Talks(), waiting.talks.front(), &Conversation::DialogId);
        waiting.talks.pop_front();
        _isShown = true;
        talk == Talks().end() ? Ended() : window.Activate(*talk, Alive(this, [this] { Ended(); }));
    }));
}

void NPCManager::Ended() {
    _isShown = false;
    if (!waiting.talks.empty()) StartRoutine(*this, OpenWhenFree(kDelay));
}
