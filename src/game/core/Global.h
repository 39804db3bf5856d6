#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/core/CodeMeter.h"
#include "game/core/DebugX.h"
#include "game/core/LocalUser.h"
#include "game/core/ServerClock.h"
#include "game/core/Singleton.h"
#include "game/core/TickTimer.h"
#include "records/Consum.h"

enum class StorageType : int;
class Game;
class TutorialBase;
class DebugConsoleInit;
class FpsMonitorInit;
namespace Net::AuthResponse {
struct AuthResponse;
struct Player;
struct Service;
}  // namespace Net::AuthResponse
namespace Net::BaseResponse {
struct BaseServerEvent;
}
namespace Net::Static {
struct Static;
}

// What the game knows of the session: who plays, the player's record, the configuration, the server's clock.
class Global final : public Singleton<Global> {
 public:
    enum class LoginEngine { Store = 0, Facebook, GuestID };
    enum class InputPlatform { Mouse = 0, Touch, Multitouch, WebMultitouch };

    // An amount on its way to its counter.
    struct AnimatedConsum {
        float Timeout = 0;  // game time at which it counts as arrived
        Net::AuthResponse::Consum Consum;
    };
    // What a waiting operation will bring or take.
    struct ConsumPack {
        enum class ConsumPackType { Incoming = 0, Outgoing };
        ConsumPackType Type = ConsumPackType::Incoming;
        std::vector<Net::AuthResponse::Consum> Consums;
    };
    using Amounts = std::map<std::string, std::int64_t, std::less<>>;

    // ---- the records
    std::shared_ptr<Net::AuthResponse::AuthResponse> FullData;  // Player is the one whose farm is on the screen
    std::shared_ptr<const Net::Static::Static> Static;
    std::shared_ptr<Net::AuthResponse::Player> MyProfile;  // always the own
    std::shared_ptr<Net::AuthResponse::Player> FriendProfile;
    std::int64_t MyProfileTime = 0;

    // ---- who plays
    LocalUser localUser;
    LoginEngine EnterEngine = LoginEngine::Store;
    bool IsLoggedIn = false;        // an identity is chosen
    bool IsAuth = false;            // the login reply is in force
    bool IsFriendFarm = false;      // the farm on the screen is a friend's
    bool IsGoToFriendFarm = false;  // a visit is under way
    bool IsNeedReset = false;       // the game must restart; nothing is asked of the server until it does
    bool IsLoadingFinish = false;   // the farm is loaded and waits behind the story
    bool IsStoryFinish = false;
    bool IsEnteredNow = false;
    bool GPAuthConfirm = false;
    const std::string& UserID() const { return localUser.id; }
    const std::string& UserName() const { return localUser.username; }

    // ---- amounts (Inventory.h changes them)
    Amounts Total_Consums;     // owned and still flying
    Amounts Animated_Consums;  // flying only
    std::vector<std::shared_ptr<AnimatedConsum>> AnimatedConsumTimeouts;
    Amounts Waitable_IncomingConsums, Waitable_OutgoingConsums;
    std::vector<std::shared_ptr<ConsumPack>> WaitableConsumPacks;
    std::map<std::string, std::int32_t, std::less<>> Waitable_Buildings;
    void UpdateTotalConsums();                      // all anew
    void UpdateTotalConsum(std::string_view type);  // of one type, after a change of its amounts
    // Units in the barn or the silo, with what flies and what waiting requests will bring.
    std::int64_t StorageFill(StorageType storage) const { return _storageFill[int(storage)]; }

    // ---- the scene
    Ref<::Game> Game;
    Ref<TutorialBase> Tutorial;  // there while the farm is
    Ref<DebugConsoleInit> DebugConsole;
    Ref<FpsMonitorInit> FpsMonitor;
    InputPlatform InpPlatform = InputPlatform::Mouse;
    std::vector<std::string> NonProducedProducts;  // that no building of the player makes
    bool BoatRentalBeginDialogIsShown = false;
    float FriendsListOffsetX = 0;
    bool FriendsListIsOpen = false, FriendsTabIsOpen = true;
    bool Mute = false;
    bool GameActive = true;  // while not, pings are rare and nothing grows by itself

    // ---- the server's clocks, in whole seconds; 0 before the first login
    std::int64_t Time();    // of the farm on the screen
    std::int64_t MyTime();  // of the own farm
    std::int64_t TimeDayBegin() { return Time() / 86400 * 86400; }
    std::int64_t TimeNextDayBegin() { return TimeDayBegin() + 86400; }
    void SetupMyTime(std::int64_t nowServerTime);
    void SetupUpdateTime(std::int64_t nowServerTime, bool forFriendFarm);
    std::string LogTime() const;

    // ---- the server
    std::string Protocol = "https";
    std::string ServerProtocol() const;
    std::string AddressWithPort() const;
    std::string ServerAPIURL() const;
    std::string StaticDataURL() const;
    const std::string& SessionID();                                      // ten digits; made anew after ClearSession
    const std::string& SessionSecret() const { return _sessionSecret; }  // made with it: nobody could guess both
    void ClearSession() { _sessionId.clear(); }
    void RegisterServerEvent(Net::BaseResponse::BaseServerEvent event);

    // ---- kinds of buildings by group, in the configuration's order
    const std::vector<std::string>& AllFlagsBuildIDs() { return BuildIDs().Flags; }
    const std::vector<std::string>& AllDecorBuildIDs() { return BuildIDs().Decor; }
    const std::vector<std::string>& AllSeasonDecorBuildIDs() { return BuildIDs().SeasonDecor; }
    const std::vector<std::string>& AllVegetableBuildIDs() { return BuildIDs().Vegetables; }
    const std::vector<std::string>& AllBuildingBuildIDs() { return BuildIDs().Buildings; }
    const std::vector<std::string>& AllPlantsBuildIDs() { return BuildIDs().Plants; }
    const std::vector<std::string>& AllStorableBuildIDs() { return BuildIDs().Storable; }
    std::vector<std::string> CurrentDecorBuildIDs();            // of the running season
    static const std::vector<std::string> AllUpcomingBuildIDs;  // what is not in the game yet

    // ---- life
    void Init();  // at the start of every run of the start-up chain; from the second on it begins a new session
    void ReInit();
    void LogInpPlatform() const;
    void CountPlayTime();  // adds what was played since the last time to the level's time
    ::CodeMeter CodeMeter;
    double Starttimer = 0;   // real time at which the loading scene began
    double SWatchTimer = 0;  // real time at which the farm began to load

    Global();
    ~Global() override;
    void Start() override;
    void Update() override;

 private:
    struct BuildIDLists {
        std::vector<std::string> Flags, Decor, SeasonDecor, Vegetables, Buildings, Plants, Storable;
    };
    const BuildIDLists& BuildIDs();
    void AwakeSingleton() override;
    void ReleaseOnDestroy() override;
    void FirstInit();
    void Ping();
    void PumpServerEvents();
    void CheckStartDayBegin();
    void UpdateCountersAndTimers(const std::string& reply);
    void OnQuit();

    std::int64_t Stored(std::string_view type) const;

    EngineLogger _logger;
    std::int64_t _storageFill[2] = {};
    Amounts _countedIncoming;  // as they stand in the fill
    ServerClock _time, _myTime;
    std::string _sessionId, _sessionSecret;
    bool _initialize = false;
    TickTimer _pingTimer{5000}, _serverEventTimer{50}, _oneSecondTimer{1000};
    int _pingMainCounter = 0;
    std::int64_t _startDayBeginOnline = 0;                // the day that the counters belong to
    std::int64_t _startDayBeginOnlineCorrectionTime = 0;  // no question for a new day before this time
    bool _newDayAsked = false;
    double _playTimeCounted = 0;
    std::vector<Net::BaseResponse::BaseServerEvent> _serverEvents;
    BuildIDLists _buildIDs;
    std::shared_ptr<const Net::Static::Static> _buildIDsOf;  // the configuration they were read from
};
