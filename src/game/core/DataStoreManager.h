#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/Vector.h"
#include "game/core/Language.h"
#include "game/core/Singleton.h"

// The data that only this device stores: a document for each farm that is played here, and the device's options. Change a
// document with Remember, or in place followed by DataSave: it is written five seconds after the last change. OptionsSave writes
// the options at once.
class DataStoreManager final : public SingletonNET<DataStoreManager> {
 public:
    using Numbers = std::map<std::int64_t, std::int64_t>;
    using Amounts = std::map<std::string, std::int64_t, std::less<>>;

    struct SaveData {
        std::string Farm;                        // the farm that this document belongs to; empty before the first login
        std::vector<std::string> NewItemViewed;  // shop items already seen
        ELanguage Language = ELanguage::RU;
        Numbers PierOrdersBinding, SubmarinePierOrdersBinding;

        std::vector<std::int32_t> EndedTutorialSteps;
        std::int32_t sugarcaneReceived = 0, sugarcaneHarvested = 0, sugarcaneSeeded = 0, sugarcaneSpent = 0;
        std::int32_t eggProduce = 0, wheatSeeded = 0;
        bool completeFirstLucasOrder = false;

        std::int64_t LevelUpTime = -1;
        double LevelUpIngameTime = 0;  // seconds played since the last level-up
        std::int64_t LastRun = -1;
        Amounts SessionGetConsums, SessionSpentConsums;
        bool Payable = false;
        std::int64_t SessionNumber = 1, SessionCloseTime = -1;
        // Stored, but nothing in the game counts them. If an offer has an entry in RegularNumbers, analytics report it.
        std::int64_t RegularNumber = 0;
        Amounts RegularNumbers;

        std::optional<Vec2> GiftCell;  // where the player's own gift box stands
        bool SubmarinDriftingEventSend = false;
        std::int32_t SubmarineBoxCount = -1;
        Numbers MineOpenCellTime;
        std::int64_t CaveCoinsRewardDay = 0, CaveValuteRewardDay = 0;
        std::vector<std::string> WatchedSales;
        std::vector<std::string> LatePayments;                    // tokens of payments whose delay the player has been told of
        std::map<std::int64_t, std::string> BuildingLastProduct;  // what was sown last, by field
        bool ApplicationRating = false;                           // the player has rated the game and isn't asked again
        float CameraDefaultSize = 0;
        std::vector<std::int64_t> BuildsiteNoBaloons;
        bool IsFirstLighthouseOrderShow = false;
        std::int64_t LastFriendRequestExpireValue = 0, LastChatMessageIdValue = 0;
        std::string LastSeasonId, ActiveSeasonId;
        std::int64_t SaleShowDayBegin = 0;  // the last day on which a sale was offered at the start
        bool CanSendEventLighthouseCompletedArrived = false;
        std::int64_t LastTestXPEventLevel = 0, BotStoreLastVisitTime = 0;
        bool IsBotStoreVisit = false;
        std::int64_t BoatRentalShowFreeTryLastPlayerLevel = 0, LastVisitDay = 0;
        std::vector<std::string> WatchedNPCDialogs, WaitingNPCDialogs;
        std::int64_t LastNPCDialog = 0;  // when the last one began
        std::string Avatar = "default";  // the sticker that is the player's portrait

        friend void Describe(auto& f, SaveData& r) {
            f("NewItemViewed", r.NewItemViewed)("Language", r.Language)("PierOrdersBinding", r.PierOrdersBinding);
            f("SubmarinePierOrdersBinding", r.SubmarinePierOrdersBinding)("EndedTutorialSteps", r.EndedTutorialSteps);
            f("sugarcaneReceived", r.sugarcaneReceived)("sugarcaneHarvested", r.sugarcaneHarvested);
            f("sugarcaneSeeded", r.sugarcaneSeeded)("sugarcaneSpent", r.sugarcaneSpent)("eggProduce", r.eggProduce);
            f("wheatSeeded", r.wheatSeeded)("completeFirstLucasOrder", r.completeFirstLucasOrder);
            f("LevelUpTime", r.LevelUpTime)("LevelUpIngameTime", r.LevelUpIngameTime)("LastRun", r.LastRun);
            f("SessionGetConsums", r.SessionGetConsums)("SessionSpentConsums", r.SessionSpentConsums);
            f("Payable", r.Payable)("SessionNumber", r.SessionNumber)("SessionCloseTime", r.SessionCloseTime);
            f("RegularNumber", r.RegularNumber)("RegularNumbers", r.RegularNumbers)("GiftCell", r.GiftCell);
            f("SubmarinDriftingEventSend", r.SubmarinDriftingEventSend)("SubmarineBoxCount", r.SubmarineBoxCount);
            f("MineOpenCellTime", r.MineOpenCellTime)("CaveCoinsRewardDay", r.CaveCoinsRewardDay);
            f("CaveValuteRewardDay", r.CaveValuteRewardDay)("WatchedSales", r.WatchedSales)("LatePayments", r.LatePayments);
            f("BuildingLastProduct", r.BuildingLastProduct)("ApplicationRating", r.ApplicationRating);
            f("CameraDefaultSize", r.CameraDefaultSize)("BuildsiteNoBaloons", r.BuildsiteNoBaloons);
            f("IsFirstLighthouseOrderShow", r.IsFirstLighthouseOrderShow);
            f("LastFriendRequestExpireValue", r.LastFriendRequestExpireValue);
            f("LastChatMessageIdValue", r.LastChatMessageIdValue)("LastSeasonId", r.LastSeasonId);
            f("ActiveSeasonId", r.ActiveSeasonId)("SaleShowDayBegin", r.SaleShowDayBegin);
            f("CanSendEventLighthouseCompletedArrived", r.CanSendEventLighthouseCompletedArrived);
            f("LastTestXPEventLevel", r.LastTestXPEventLevel)("BotStoreLastVisitTime", r.BotStoreLastVisitTime);
            f("IsBotStoreVisit", r.IsBotStoreVisit);
            f("BoatRentalShowFreeTryLastPlayerLevel", r.BoatRentalShowFreeTryLastPlayerLevel);
            f("LastVisitDay", r.LastVisitDay)("WatchedNPCDialogs", r.WatchedNPCDialogs);
            f("WaitingNPCDialogs", r.WaitingNPCDialogs)("LastNPCDialog", r.LastNPCDialog)("Avatar", r.Avatar);
            f("Farm", r.Farm);
        }
    };

    // The accounts that this device uses on one server.
    struct Identity {
        std::string GuestID;
        std::string GuestIDBeforeSignIn;  // becomes the GuestID again when the player signs out of the store
        std::string LastStoreID, LastStoreUsername;

        friend void Describe(auto& f, Identity& r) {
            f("GuestID", r.GuestID)("LeftGuestID", r.GuestIDBeforeSignIn)("LastStoreID", r.LastStoreID);
            f("LastStoreUsername", r.LastStoreUsername);
        }
    };

    struct SaveOptions : Identity {
        bool SoundFX = true, Music = true, Vibration = true;
        bool ShowDebugConsole = false, ShowFpsMonitor = false;
        bool LanguageInitialized = false;
        ELanguage Language = ELanguage::EN;
        std::string Server;  // the server that the inherited Identity belongs to
        // The identities on other servers, by address. A server without an entry gets that of "", which is from earlier versions:
        // they had one identity for all servers.
        std::map<std::string, Identity> OtherServers;
        std::string DeviceGuestID;  // the guest id for all servers on which the player has no other
        static constexpr std::int32_t kAskedToSignIn = 9;
        // Not a counter: kAskedToSignIn when the player has asked to sign in to the store, which the next start does; else 0.
        std::int32_t EnterCounter = 0;
        bool IsStoryShowed = false;
        std::int32_t SelectedNameType = 0;
        // From earlier versions, which kept one portrait for all players of a device. The next login moves it to SaveData.
        std::string Avatar = "default";
        bool ConsentFlowShowed = false;

        friend void Describe(auto& f, SaveOptions& r) {
            f("SoundFX", r.SoundFX)("Music", r.Music)("Vibration", r.Vibration);
            f("ShowDebugConsole", r.ShowDebugConsole)("ShowFpsMonitor", r.ShowFpsMonitor);
            f("LanguageInitialized", r.LanguageInitialized)("Language", r.Language);
            Describe(f, static_cast<Identity&>(r));
            f("EnterCounter", r.EnterCounter)("IsStoryShowed", r.IsStoryShowed)("SelectedNameType", r.SelectedNameType);
            f("ConsentFlowShowed", r.ConsentFlowShowed)("Avatar", r.Avatar);
            f("AwayGuestID", r.DeviceGuestID)("Server", r.Server)("Elsewhere", r.OtherServers);
        }
    };

    void Init() {}
    SaveData* Data();  // null until the game knows who plays
    SaveOptions& Options();
    bool IsNewOptions();  // true during the first start on this device

    void DataSave(bool saveNow = false);
    // Changes the player's document and saves it. Does nothing until the game knows who plays.
    template <class Change>
    static void Remember(Change change, bool saveNow = false) {
        SaveData* data = Instance().Data();
        if (!data) return;
        change(*data);
        Instance().DataSave(saveNow);
    }
    void OptionsSave();
    void Tick();  // call every frame: writes the document when it is due

    void ClearData();
    void ClearOptions();  // also forgets who played on this server, but not the identities on other servers
    // Call when the game uses this server: switches to the identity that the player has there.
    void SwitchToServer(const std::string& address);
    // The path of the file with this device's first guest id. A second game that starts at the same moment reads it, and so
    // does a game that has lost its options.
    static std::string GuestFile();
    void ClearOnInit();  // when the server asks for it; keeps all identities
    // Call when the player comes to a farm: switches to its document. On each server the player has another farm.
    void SwitchToFarm(const std::string& farm);
    // Call when a guest has become an account of the store: moves the document to the account.
    void MoveDocument(const std::string& fromUser, const std::string& toUser);

    bool DataCleared = false;  // a developer cleared the documents: nothing is written until the game restarts

 private:
    friend class SingletonNET<DataStoreManager>;
    DataStoreManager() = default;
    void DataLoad(const std::string& user);
    void OptionsLoad();
    SaveOptions NewOptions();  // default options, but with the player's identities
    void Write();

    std::optional<SaveData> _data;
    std::string _owner;  // the player whose document _data is
    std::optional<SaveOptions> _options;
    bool _optionsExisted = false;
    double _dataChanged = 0;  // real time of the last deferred change
    bool _needSaveData = false;
};
