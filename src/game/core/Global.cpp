#include "game/core/Global.h"

#include <algorithm>

#include "base/Dice.h"
#include "base/Format.h"
#include "base/Lookup.h"
#include "engine/App.h"
#include "engine/Input.h"
#include "engine/Options.h"
#include "engine/Tween.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalServer.h"
#include "game/core/TimeTexts.h"
#include "game/core/events/AppEvents.h"
#include "game/data/DataStoreManager.h"
#include "game/data/ProjectData.h"
#include "game/net/RequestManager.h"
#include "records/Player.h"
#include "records/requests/Request.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Inventory.h"
#include "rules/Seasons.h"

const std::vector<std::string> Global::AllUpcomingBuildIDs{"main_house", "main_house_repair"};

Global::Global() : CodeMeter(_logger) {}
Global::~Global() = default;

// ---- life

void Global::AwakeSingleton() {
    _pingTimer.Add<&Global::Ping>(this);
    _serverEventTimer.Add<&Global::PumpServerEvents>(this);
    _oneSecondTimer.Add<&Global::CheckStartDayBegin>(this);
}

void Global::Init() {
    ProjectData::Instance().Init();
    EventManager::Instance()->Init();
    InpPlatform = Input::HasTouch() ? InputPlatform::Multitouch : InputPlatform::Mouse;
    if (_initialize)
        ReInit();
    else
        FirstInit();
}

void Global::FirstInit() {
    if (!LocalServer::Starting) DebugX::Log("Connect URI: " + ServerAPIURL());
    App::Quitting.Listen(*this, [this] { OnQuit(); });
    App::Focused.Listen(*this, [](bool focused) {
        if (focused) EventManager::TriggerEvent(E_ApplicationOnFocus{});
    });
    App::Paused.Listen(*this, [this](bool paused) {
        if (!paused && IsLoggedIn && IsAuth) EventManager::TriggerEvent(E_ApplicationOnFocus{});
    });
    App::SetFrameRate(50);
    Host().Name = "Global";
    _initialize = true;
}

void Global::ReInit() {
    // What the last session still had to say leaves under its own id.
    if (auto* requests = RequestManager::Existing()) requests->SendPack();
    ClearSession();
    IsNeedReset = IsFriendFarm = false;
    MyProfile = FriendProfile = nullptr;
    Tweens::KillAll();
    EventManager::RemoveAll();
    Total_Consums.clear();
    Animated_Consums.clear();
    AnimatedConsumTimeouts.clear();
    Waitable_Buildings.clear();
    std::fill(std::begin(_storageFill), std::end(_storageFill), 0);
    _startDayBeginOnline = 0;
    _newDayAsked = false;
    DataStoreManager::Instance().DataCleared = false;
}

void Global::LogInpPlatform() const {
    constexpr const char* kNames[] = {"Mouse", "Touch", "Multitouch", "WebMultitouch"};
    DebugX::Log(Format("<b><color=green>Input method</color>: {0}</b>", kNames[int(InpPlatform)]));
}

// ---- the server's clocks

namespace {
std::int64_t Told(const ServerClock::Reading& reading, const char* name) {
    if (reading.gap >= 30)
        DebugX::LogWarning(Format("<b>{0} delayed warning! Inactive interval is {1} (Now time: {2})</b>", name,
                                  ProjectUtils::ParseTimeGoodV2(reading.gap * 1000), reading.now));
    return reading.now;
}
}  // namespace

std::int64_t Global::Time() {
    const std::int64_t now = Told(_time.Read(), "Time");
    if (FullData) FullData->Time = now;
    return now;
}

std::int64_t Global::MyTime() { return MyProfileTime = Told(_myTime.Read(), "MyTime"); }

void Global::SetupMyTime(std::int64_t nowServerTime) {
    _myTime.Set(nowServerTime);
    _time.Follow(_myTime);
}

void Global::SetupUpdateTime(std::int64_t nowServerTime, bool forFriendFarm) {
    if (forFriendFarm)
        _time.Set(nowServerTime);
    else
        _time.Follow(_myTime);
}

std::string Global::LogTime() const {
    return Format("_startServerTime: <color=green>{0}</color>  _startTime: <color=green>{1}</color>", _time.StartServerTime(),
                  _time.StartTime());
}

// ---- the server's address

namespace {
// "https://host:port" without its beginning, which goes to `scheme`.
std::string AskedServer(std::string& scheme) {
    std::string address = Options::Current().Server;
    scheme = "http";
    if (const auto end = address.find("://"); end != address.npos) {
        scheme = address.substr(0, end);
        address.erase(0, end + 3);
    }
    while (!address.empty() && address.back() == '/') address.pop_back();
    return address;
}
}  // namespace

std::string Global::ServerProtocol() const {
    std::string scheme;
    if (!AskedServer(scheme).empty()) return scheme;
    return Options::Current().Local || LocalServer::IsOpen ? "http" : Protocol;
}

std::string Global::AddressWithPort() const {
    std::string scheme;
    if (const std::string asked = AskedServer(scheme); !asked.empty()) return asked;
    const auto& project = ProjectData::Instance();
    if (Options::Current().Local)
        return "127.0.0.1:" + (Options::Current().Port.empty() ? project.ServerPort() : Options::Current().Port);
    if (LocalServer::IsOpen) return LocalServer::kAddress;
    if (!project.UseSubDomain()) return project.ServerAddress() + ":" + project.ServerPort();
    std::string host = project.SubDomain();
    for (char& letter : host) letter = char(std::tolower(static_cast<unsigned char>(letter)));
    return host + "." + project.ServerAddress();
}

std::string Global::ServerAPIURL() const { return ServerProtocol() + "://" + AddressWithPort() + "/api"; }
std::string Global::StaticDataURL() const {
    return ServerProtocol() + "://" + AddressWithPort() + (ProjectData::Instance().UseSubDomain() ? "/static" : "/static.json");
}

const std::string& Global::SessionID() {
    if (_sessionId.empty()) {
        _sessionId = SecureDigits(10);
        _sessionSecret = SecureLetters(22);
    }
    return _sessionId;
}

// ---- amounts

std::int64_t Global::Stored(std::string_view type) const {
    return std::max<std::int64_t>(0, ValueOf(Total_Consums, type) + ValueOf(_countedIncoming, type));
}

void Global::UpdateTotalConsum(std::string_view type) {
    const auto storage = Static ? ProjectUtils::StorageOf(*Static, type) : std::nullopt;
    if (storage) _storageFill[int(*storage)] -= Stored(type);
    const std::int64_t total = (MyProfile ? ValueOf(MyProfile->Consums, type) : 0) + ValueOf(Animated_Consums, type);
    if (const auto found = Total_Consums.find(type); found != Total_Consums.end())
        found->second = total;
    else
        Total_Consums.emplace(type, total);
    if (!storage) return;
    if (const std::int64_t incoming = ValueOf(Waitable_IncomingConsums, type))
        _countedIncoming.insert_or_assign(std::string(type), incoming);
    else if (const auto found = _countedIncoming.find(type); found != _countedIncoming.end())
        _countedIncoming.erase(found);
    _storageFill[int(*storage)] += Stored(type);
}

void Global::UpdateTotalConsums() {
    Total_Consums.clear();
    _countedIncoming.clear();
    std::fill(std::begin(_storageFill), std::end(_storageFill), 0);
    if (MyProfile)
        for (const auto& [type, amount] : MyProfile->Consums) UpdateTotalConsum(type);
    for (const Amounts* more : {&Animated_Consums, &Waitable_IncomingConsums})
        for (const auto& [type, amount] : *more) UpdateTotalConsum(type);
}

// ---- kinds of buildings

const Global::BuildIDLists& Global::BuildIDs() {
    if (_buildIDsOf == Static) return _buildIDs;
    _buildIDs = {};
    _buildIDsOf = Static;
    if (!Static) return _buildIDs;
    auto add = [&](std::vector<std::string>& list, std::initializer_list<std::string_view> groups, int season = 0) {
        for (std::string_view group : groups)
            for (const auto& kind : Static->BuildDatas)
                if (kind.Group == group && (season == 0 || (season > 0) == !kind.SeasonId.empty())) list.push_back(kind.Id);
    };
    add(_buildIDs.Flags, {"flag"});
    add(_buildIDs.Decor, {"decor", "fence", "vegetable"}, -1);
    add(_buildIDs.SeasonDecor, {"decor", "fence"}, 1);
    add(_buildIDs.Vegetables, {"vegetable"});
    add(_buildIDs.Buildings, {"yard", "hive", "produce", "market", "catalyst", "sprinkle", "greenhouse"});
    add(_buildIDs.Plants, {"flower", "fruit_tree"});
    for (auto* list : {&_buildIDs.Flags, &_buildIDs.Decor, &_buildIDs.SeasonDecor, &_buildIDs.Vegetables})
        _buildIDs.Storable.insert(_buildIDs.Storable.end(), list->begin(), list->end());
    return _buildIDs;
}

std::vector<std::string> Global::CurrentDecorBuildIDs() {
    std::vector<std::string> ids;
    const Farm farm = MyFarm();
    if (!SeasonUtils::IsPlayerSeasonActive(farm)) return ids;
    const auto* season = SeasonUtils::GetActiveSeasonData(farm);
    for (const auto& kind : farm.config.BuildDatas)
        if (kind.SeasonId == season->Id) ids.push_back(kind.Id);
    return ids;
}
