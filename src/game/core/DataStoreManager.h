#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/Vector.h"
#include "game/core/Language.h"
#include "game/core/Singleton.h"

// What only this device knows: a document for each farm of a player, and the options of the device. Change one by Remember,
// or in place and call DataSave (written five seconds after the last change), the other by OptionsSave (at once).
class DataStoreManager final : public SingletonNET<DataStoreManager> {
 public:
    using Numbers = std::map<std::int64_t, std::int64_t>;
    using Amounts = std::map<std::string, std::int64_t, std::less<>>;

    struct SaveData {
        std::string Farm;                        // that it tells of; empty before the first login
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
        std::int64_t SessionNumber = 1, SessionCloseTime = -1, RegularNumber = 0;
        Amounts RegularNumbers;

        std::optional<Vec2> GiftCell;  // of the own gift box
        bool SubmarinDriftingEventSend = false;
        std::int32_t SubmarineBoxCount = -1;
        Numbers MineOpenCellTime;
        std::int64_t CaveCoinsRewardDay = 0, CaveValuteRewardDay = 0;
        std::vector<std::string> WatchedSales;
        std::map<std::int64_t, std::string> BuildingLastProduct;  // what was sown last, by field
        bool ApplicationRating = false;                           // rated; not asked again
        float CameraDefaultSize = 0;
        std::vector<std::int64_t> BuildsiteNoBaloons;
        bool IsFirstLighthouseOrderShow = false;
        std::int64_t LastFriendRequestExpireValue = 0, LastChatMessageIdValue = 0;
        std::string LastSeasonId, ActiveSeasonId;
        std::int64_t SaleShowDayBegin = 0;  // of the last day that has had its offer
        bool CanSendEventLighthouseCompletedArrived = false;
        std::int64_t LastTestXPEventLevel = 0, BotStoreLastVisitTime = 0;
        bool IsBotStoreVisit = false;
        std::int64_t BoatRentalShowFreeTryLastPlayerLevel = 0, LastVisitDay = 0;
        std::vector<std::string> WatchedNPCDialogs, WaitingNPCDialogs;
        std::int64_t LastNPCDialog = 0;  // when it began
        std::string Avatar = "default";  // the sticker that is his portrait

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
            f("CaveValuteRewardDay", r.CaveValuteRewardDay)("WatchedSales", r.WatchedSales);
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

    // As whom this device plays on a server.
    struct Identity {
        std::string GuestID, LeftGuestID;  // the second one's farm waits until the store's account has signed out
        std::string LastStoreID, LastStoreUsername;

        friend void Describe(auto& f, Identity& r) {
            f("GuestID", r.GuestID)("LeftGuestID", r.LeftGuestID)("LastStoreID", r.LastStoreID);
            f("LastStoreUsername", r.LastStoreUsername);
        }
    };

    struct SaveOptions : Identity {
        bool SoundFX = true, Music = true, Vibration = true;
        bool ShowDebugConsole = false, ShowFpsMonitor = false;
        bool LanguageInitialized = false;
        ELanguage Language = ELanguage::EN;
        std::string Server;                         // where he is as told above
        std::map<std::string, Identity> Elsewhere;  // by server; "" is any other: games once knew only one identity
        std::string AwayGuestID;                    // of this device's guest, wherever he has no other
        static constexpr std::int32_t kAskedToSignIn = 9;
        std::int32_t EnterCounter = 0;  // that, from the player's wish until the start-up has signed him in
        bool IsStoryShowed = false;
        std::int32_t SelectedNameType = 0;
        std::string Avatar = "default";  // chosen when all players of a device had the same; the next one takes it along
        bool ConsentFlowShowed = false;

        friend void Describe(auto& f, SaveOptions& r) {
            f("SoundFX", r.SoundFX)("Music", r.Music)("Vibration", r.Vibration);
            f("ShowDebugConsole", r.ShowDebugConsole)("ShowFpsMonitor", r.ShowFpsMonitor);
            f("LanguageInitialized", r.LanguageInitialized)("Language", r.Language);
            Describe(f, static_cast<Identity&>(r));
            f("EnterCounter", r.EnterCounter)("IsStoryShowed", r.IsStoryShowed)("SelectedNameType", r.SelectedNameType);
            f("ConsentFlowShowed", r.ConsentFlowShowed)("Avatar", r.Avatar);
            f("AwayGuestID", r.AwayGuestID)("Server", r.Server)("Elsewhere", r.Elsewhere);
        }
    };

    void Init() {}
    SaveData* Data();  // null before somebody is logged in
    SaveOptions& Options();
    bool IsNewOptions();  // the first start on this device

    void DataSave(bool saveNow = false);
    // Changes the player's document and saves it; does nothing before somebody is logged in.
    template <class Change>
    static void Remember(Change change, bool saveNow = false) {
        SaveData* data = Instance().Data();
        if (!data) return;
        change(*data);
        Instance().DataSave(saveNow);
    }
    void OptionsSave();
    void Tick();  // every frame: the deferred save

    void ClearData();
    void ClearOptions();  // and who has played on this server; what leads to farms on others stays
    // The player has come to this server, where he may be another than on the last.
    void TurnToServer(const std::string& address);
    // Holds the id of the guest who was first here, for a game that starts at the same moment or has lost its options.
    static std::string GuestFile();
    void ClearOnInit();  // the server asked for it; who plays here is not forgotten
    // The player has come to this farm. On each server he has another one, and what he did there has not happened here.
    void TurnTo(const std::string& farm);
    // The guest has become this account of the store: the document goes with the player.
    void CarryOver(const std::string& fromUser, const std::string& toUser);

    bool DataCleared = false;  // a developer cleared the documents: nothing is written until the game restarts

 private:
    friend class SingletonNET<DataStoreManager>;
    DataStoreManager() = default;
    void DataLoad(const std::string& user);
    void OptionsLoad();
    SaveOptions NewOptions();  // that still lead to the player's farms
    void Write();

    std::optional<SaveData> _data;
    std::string _owner;  // whose document _data is
    std::optional<SaveOptions> _options;
    bool _optionsExisted = false;
    double _dataChanged = 0;  // real time of the last deferred change
    bool _needSaveData = false;
};
