#include <cmath>

#include "base/Dice.h"
#include "base/EnumerableEx.h"
#include "base/Format.h"
#include "base/Json.h"
#include "base/MathUtils.h"
#include "base/StringUtils.h"
#include "engine/App.h"
#include "engine/Input.h"
#include "engine/Time.h"
#include "engine/ui/Templates.h"
#include "game/adverts/AdvertisingManager.h"
#include "game/adverts/InterstitialsManager.h"
#include "game/core/DeveloperOverlays.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/core/SupportManager.h"
#include "game/core/Vibration.h"
#include "game/core/events/GreenhouseEvents.h"
#include "game/core/events/ProgressEvents.h"
#include "game/core/events/SocialEvents.h"
#include "game/map/Act.h"
#include "game/ui/CommonDialogs.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"
#include "platform/ConsentService.h"
#include "records/Player.h"
#include "records/Social.h"
#include "records/requests/Sea.h"
#include "records/static/Farm.h"
#include "records/static/Greenhouse.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Days.h"
#include "rules/Greenhouse.h"
#include "rules/PlayerIds.h"
#include "rules/Seasons.h"

// The developers' window in a running game. Nobody else can open it, and it changes the farm on the server only by requests
// that the server allows developers.

namespace {

DataStoreManager& Store() { return DataStoreManager::Instance(); }

void Sure(const char* question, std::function<void()> yes) {
    if (auto* dialog = DialogSystem::Get<DialogConfirm>())
        dialog->Activate(question, "conf.yes", "conf.no", [yes = std::move(yes)](bool sure) {
            if (sure) yes();
        });
}

// Adds a letter to the game's record only; the server doesn't know it.
void AddMail(const char* id, const char* type, const char* message, std::vector<Net::AuthResponse::GiftMailReward> gifts) {
    auto mail = std::make_shared<Net::AuthResponse::GiftMail>();
    mail->Id = id, mail->Type = type, mail->MessageKey = message, mail->Time = GameClock::Now();
    mail->GiftMailRewards = std::move(gifts);
    Session::Mine()->GiftMails.push_back(mail);
    EventManager::TriggerEvent(E_FriendsGetGiftMails{});
}

// Adds an entry of each kind to the log of each greenhouse.
void WriteGreenhouseLogs() {
    namespace Log = GreenhouseUtils::VegetableLogType;
    const OwnFarm farm = MyFarm();
    const std::string event = EnumerableEx::PickRandom(farm.config.EventDatas).Id;
    for (const auto& greenhouse : farm.player.Vegetables->Greenhouses)
        for (const std::string_view type :
             {Log::kPlayerEvent, Log::kWorkerEvent, Log::kFriendHelp, Log::kBooster, Log::kOfflineGrow})
            greenhouse->Logs.push_back({.Type = std::string(type),
                                        .Time = farm.now,
                                        .EventId = event,
                                        .BoosterType = "weight_booster",
                                        .WeightDelta = 1234,
                                        .FriendName = "Gifter"});
    EventManager::TriggerEvent(E_VegetablesGreenhouseUpdate{});
}

// Starts an event in each greenhouse, each time the next one in the table. The server has another event there, so it refuses
// the answer.
void AskInGreenhouses() {
    const OwnFarm farm = MyFarm();
    const auto& events = farm.config.EventDatas;
    if (events.empty()) return;
    for (const auto& greenhouse : farm.player.Vegetables->Greenhouses) {
        const auto now = std::ranges::find(events, greenhouse->NextEventType, &Net::Static::VegetableEventData::Id);
        greenhouse->NextEventType = now == events.end() || now + 1 == events.end() ? events.front().Id : (now + 1)->Id;
        greenhouse->NextEventTime = farm.now;
    }
    EventManager::TriggerEvent(E_VegetablesGreenhouseUpdate{});
}

// Gives the current season the next look. The table has a row for each range of levels, so rows that follow each other may have
// the same look.
void ChangeSeasonsLook() {
    const auto& seasons = MyFarm().config.SeasonDatas;
    const auto* now = SeasonUtils::GetActiveSeasonData(MyFarm());
    const std::string before = now ? now->DesignId : "";
    for (std::size_t turn = 0; turn < seasons.size() && now && now->DesignId == before; ++turn)
        for (std::size_t i = 1; i < seasons.size(); ++i) std::swap(seasons[i - 1].DesignId, seasons[i].DesignId);
    EventManager::TriggerEvent(E_SeasonUpdate{});
}

void LogShown(const char* advert, bool shown) {
    DebugX::Log(std::string(advert) + (shown ? " AD Show callback OK!" : " AD Show callback error..."));
}

// One button for each row. Add those of new features here.
struct Command {
    const char* Name;
    void (*Run)();
};
constexpr Command kCommands[] = {
    {"Chain of tasks",
     [] {
         DialogSystem::Close("StatManager");  // it would cover the list
         DialogSystem::Open("DialogChainTasks");
     }},
    {"Clear all local data",
     [] {
         Sure("Are you sure you want to clean up\nall the local data!?", [] {
             Store().ClearData();
             Store().ClearOptions();
             Store().DataCleared = true;
             App::Quit();
         });
     }},
    {"Clear data", [] { Sure("Are you sure you want to clean up\nthe local 'Data'!?", [] { Store().ClearData(); }); }},
    {"Clear options", [] { Sure("Are you sure you want to clean up\nthe local 'Options'!?", [] { Store().ClearOptions(); }); }},
    {"Export the log",
     [] {
         SupportManager::Instance()->GZipLogs();
         DebugX::Log("Export log file: " + SupportManager::Instance()->GetLogsPath());
     }},
    {"Greenhouse event", AskInGreenhouses},
    {"Greenhouse season",
     [] {
         constexpr std::string_view kSeasons[] = {"Spring", "Summer", "Autumn", "Winter"};
         std::string& season = MyFarm().player.Vegetables->Weather.Current.SeasonType;
         season = kSeasons[std::size_t(std::ranges::find(kSeasons, season) - kSeasons + 1) % std::size(kSeasons)];
     }},
    {"Greenhouse log", WriteGreenhouseLogs},
    {"Interstitial advert",
     [] {
         auto& adverts = *AdvertisingManager::Instance();
         if (!adverts.ShowInterstitialIfReady([](bool shown) { LogShown("Interstitial", shown); }))
             LogShown("Interstitial", false);
     }},
    {"Letter: decoration",
     [] {
         AddMail("werwerqwer", "decorGift", "giftMail.messages.gotDecor",
                 {{.ShortUid = 1000, .Gift = Net::AuthResponse::Consum{"stone_wall", 1}, .Name = "Gifter Decor"}});
     }},
    {"Letter: presents",
     [] {
         std::vector<Net::AuthResponse::GiftMailReward> gifts;
         Dice& dice = EnumerableEx::SharedDice();
         for (int i = 0; i < 3; ++i)
             gifts.push_back(
                 {.ShortUid = 1000 + 1000 * i,
                  .Gift = Net::AuthResponse::Consum{dice.Below(0, 2) ? "ruby" : "coins", dice.Between(1, 9) * (i + 1)},
                  .Name = "Gifter " + std::to_string(i)});
         AddMail("fdghfghdfgh", "", "", std::move(gifts));
     }},
    {"Letter: season",
     [] {
         AddMail("sdfgsfgdfg", "seasonGift", "giftMail.messages.gotSeason",
                 {{.ShortUid = 1000, .Gift = Net::AuthResponse::Consum{"stone_wall", 1}, .Name = "Gifter Season"}});
     }},
    {"Log data", [] { DebugX::Log("<b>Local Data Object</b>: " + (Store().Data() ? ToJson(*Store().Data()) : "none")); }},
    {"Log options",
     [] {
         auto options = Store().Options();
         options.GuestID = DebugX::Masked(options.GuestID);
         options.GuestIDBeforeSignIn = DebugX::Masked(options.GuestIDBeforeSignIn);
         options.DeviceGuestID = DebugX::Masked(options.DeviceGuestID);
         options.OtherServers.clear();
         DebugX::Log("<b>Local Options Object</b>: " + ToJson(options));
     }},
    {"Next season's look", ChangeSeasonsLook},
    {"Reset consent", ConsentService::Reset},
    {"Rewarded advert",
     [] { AdvertisingManager::Instance()->TryShowRewardedIfReady({}, [](bool shown) { LogShown("Rewarded", shown); }); }},
    {"Skip the day's offer",
     [] {
         auto* data = Store().Data();
         if (!data) return;
         const std::int64_t before = std::exchange(data->SaleShowDayBegin, GameClock::Today() - kDay);
         DebugX::Log(Format("Skip Day for ShowSaleOnStart: {0} -> {1}", before, data->SaleShowDayBegin));
         Store().DataSave();
     }},
    {"Submarine arrives", [] { Act(Requests::ExpeditionAdmin{}); }},
    {"Vibrate", Vibration::VibrateShort},
};

std::string Value(std::string_view text) { return "<color=#1f5c86>" + std::string(text) + "</color>"; }

std::string Statistics() {
    Global& global = *Global::Instance();
    const double width = App::Width(), height = App::Height(), dpi = App::Dpi();
    std::string text = Format("Screen: {0}  Dpi: {1}  Aspect: {2}", Value(Format("{0}x{1}", width, height)),
                              Value(Format("{0}", dpi)), Value(Format("{0}", MathUtils::TrueMathRound(width / height, 3))));
    if (dpi > 0) text += "  Physical: " + Value(Format("{0} in", MathUtils::TrueMathRound(std::hypot(width, height) / dpi, 1)));
    const auto& player = MyFarm().player;
    text += "\nId: " + Value(DebugX::Masked(global.UserID()));
    text += "\nShort id: " + Value(Format("{0} ({1})", player.ShortUid, ProjectUtils::GetShortStringID(player.ShortUid)));
    text += "\nGroup: " + Value(player.Group) + "  Paying: " + Value(player.Paying ? "True" : "False");
    text += "\nTime: " + Value(std::to_string(global.Time()));
    const auto* adverts = AdvertisingManager::Instance();
    text += "\nInterstitial: " + Value(!adverts || !adverts->IsInited() ? "not inited"
                                       : adverts->IsInterstitialReady() ? "ready"
                                                                        : "not ready");
    if (const auto* breaks = InterstitialsManager::Instance()) text += "  " + breaks->Describe();
    return text;
}

}  // namespace

class StatManager final : public Dialog {
 public:
    void Awake() override {
        for (const Command& command : kCommands) {
            Object* button = Templates::Make("CommandButton", &Need("Commands"));
            button->Name = command.Name;
            SetText(command.Name, command.Name);
            OnClick(command.Name, [run = command.Run] { run(); });
        }
        Need<Tabs>("Tabs").Pages = {Need("PageStatistics"), Need("PageGoods"), Need("PageTests")};
        Need<Tabs>("Tabs").Select(0);
        const auto follows = [this](const char* name, bool DataStoreManager::SaveOptions::* option, Ref<Object> overlay) {
            Need<Toggle>(name).OnValueChanged.Listen(*this, [option, overlay](bool on) {
                Store().Options().*option = on;
                Store().OptionsSave();
                if (overlay) overlay->SetActive(on);
            });
        };
        const Global& global = *Global::Instance();
        if (global.DebugConsole)
            follows("Console", &DataStoreManager::SaveOptions::ShowDebugConsole, global.DebugConsole->Host());
        if (global.FpsMonitor) follows("Frames", &DataStoreManager::SaveOptions::ShowFpsMonitor, global.FpsMonitor->Host());
        _timer.Add<&StatManager::Refresh>(this);
        _timer.Start();
    }

    void Show(Callback<> shown) override {
        const Global& global = *Global::Instance();
        if (global.DebugConsole) Need<Toggle>("Console").SetOn(global.DebugConsole->Host().ActiveSelf(), false);
        if (global.FpsMonitor) Need<Toggle>("Frames").SetOn(global.FpsMonitor->Host().ActiveSelf(), false);
        if (Need("Goods").Need("Content").Children().empty()) ListGoods();
        Refresh();
        Dialog::Show(std::move(shown));
    }
    void Update() override { _timer.Tick(); }

 private:
    // Money first, then all others by name.
    void ListGoods() {
        std::vector<std::string> ids;
        for (const auto& product : MyFarm().config.ProductDatas) ids.push_back(product.Id);
        const auto rank = [](const std::string& id) { return id == "ruby" ? 0 : id == "coins" ? 1 : id == "xp" ? 2 : 3; };
        std::sort(ids.begin(), ids.end(),
                  [&](const auto& a, const auto& b) { return std::pair(rank(a), a) < std::pair(rank(b), b); });
        for (const std::string& id : ids) {
            Object* row = Templates::Make("GoodButton", &Need("Goods").Need("Content"));
            row->Name = id;
            row->Need<Image>("Icon").SetSprite(ProjectUtils::GetProductIconById(id));
            row->Get<Button>()->OnClick.Listen(*this, [this, id] {
                _inspected = id;
                Refresh();
            });
        }
    }
    void Refresh() {
        SetText("Statistics", Statistics());
        const Global& global = *Global::Instance();
        const auto tell = [this](const char* label, const auto& amounts) {
            const auto found = amounts.find(_inspected);
            SetText(label, found == amounts.end() ? "---" : StringUtils::PrettyBigNumber(found->second));
        };
        SetText("Inspected", _inspected.empty() ? "---" : _inspected);
        tell("Total", global.Total_Consums);
        tell("Owned", MyFarm().player.Consums);
        tell("Flying", global.Animated_Consums);
        tell("Waiting", global.Waitable_IncomingConsums);
    }

    std::string _inspected;
    TickTimer _timer{1000};
};

// The way to the developers' window: a button in the side menu, or six fingers on the screen within half a second after one.
class AdminButton final : public Component {
 public:
    void Start() override {
        GetInChildren<Button>()->OnClick.Listen(*this, [] { DialogSystem::Open("StatManager"); });
        Host().SetActive(MyFarm().player.IsDeveloper);
    }
    void Update() override {
        const std::size_t fingers = Input::Touches().size();
        if (fingers == 1) _firstTouchTime = Time::UnscaledNow();
        if (fingers >= 6 && Time::UnscaledNow() - _firstTouchTime <= 0.5) DialogSystem::Open("StatManager");
    }

 private:
    double _firstTouchTime = -1;
};

template Component& AddNamed<StatManager>(Object&);
template Component& AddNamed<AdminButton>(Object&);
