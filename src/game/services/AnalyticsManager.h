#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Signal.h"
#include "game/core/Callback.h"
#include "game/core/Singleton.h"
#include "game/services/AnalyticsEnums.h"
#include "platform/Attribution.h"
#include "platform/EventAnalytics.h"
#include "records/Consum.h"

class Building;
struct E_Acts;
struct E_BuffActivate;
struct E_ChangeLevel;
struct ResourceDetails;
namespace Net::AuthResponse {
struct Expedition;
struct Lighthouse;
struct Order;
struct Player;
struct Season;
struct VegetablesGreenhouse;
}  // namespace Net::AuthResponse
namespace Net::Static {
struct BuildData;
struct SaleData;
}  // namespace Net::Static

// Reports to analytics services what players do. No method throws. Before a login most of them send nothing, and the static
// ones do nothing while the game quits.
class AnalyticsManager final : public Singleton<AnalyticsManager> {
 public:
    // ---- start, consent and sessions
    void Init(bool needsConsent);  // on every start, after the question for consent
    void LogVersions();
    void Forget();  // asks the services to delete the player's data, and stops reporting
    // The advertising network and campaign through which the player came. Empty until known, then perhaps "none" or "unknown".
    const std::string& AttributionNetwork() const { return _attributionNetwork; }
    const std::string& AttributionCampaign() const { return _attributionCampaign; }
    // The player's consent, from the lists that the consent service keeps.
    struct DMAResult {
        bool adPersonalization = false, adUserData = false;
        bool attributionConsent = false;  // the device may be recognised
        bool operator==(const DMAResult&) const = default;
    };
    static DMAResult GetDMAParametersFromConsent(std::string_view providers, std::string_view purposes);
    Signal<std::int64_t> OnSessionStart, OnSessionClose;

    // ---- what happened
    void Events_Loading(LoadingStage stage, double seconds);
    void Events_AssetsUpload(bool start, double seconds);
    void Events_FarmCreate();
    void Events_FarmStart();
    static void Events_Tutorial(const std::string& name, const std::string& step, bool skipped);
    void Events_LevelUp(double realDays, double inGameHours);
    static void Events_Sales(const Net::Static::SaleData* sale, AnalyticSaleStatus status);
    struct LuckyCoin {
        bool Is = false;
        std::string Value, InfoId, Duration;
    };
    void Events_Purchase(const std::string& productId, double price, double realPrice, const std::string& currency,
                         const LuckyCoin& coin);
    static void Events_Chests(ChestActionType type, ActionName name, const std::string& chest, ChestType chestType,
                              ChestSource source, bool openWithKey = false, bool skipped = false);
    static void Events_Blocks(bool barn);
    static void Events_TradeOrders(OrderStatus status, const Net::AuthResponse::Order& order, bool advert);
    static void Events_TradeOrders(OrderStatus status, const Net::AuthResponse::Expedition& voyage);
    static void Events_TradeOrders(OrderStatus status, const Net::AuthResponse::Lighthouse& truck);
    static void SubmarineDrifts(bool drifts);  // call it at any time; it reports once for each voyage, also across restarts
    static void Events_Buildings(ActionType type, ActionGroup group, const Net::Static::BuildData& kind,
                                 const Building* building = nullptr);
    static void Events_EventSeasonProgress(const Net::AuthResponse::Season& season, AnalyticEventSeasonStatus status,
                                           std::int64_t rewardNum);
    static void Events_VegieCycleStages(const Net::AuthResponse::VegetablesGreenhouse& greenhouse,
                                        AnalyticEventGreenhouseStatus status);
    static void Events_VegieEnergy(ActionType type, ActionGroup group, ActionName name,
                                   const Net::AuthResponse::VegetablesGreenhouse& greenhouse, const std::string& objectName,
                                   const std::string& detail, std::int64_t energy);
    // Reports that an advert begins.
    static void Advertising(ActionGroup group, ActionName name, const Net::Static::BuildData* kind = nullptr,
                            const std::string& additionalName = {}, const std::string& objectName = {});
    // Reports what players get and spend. Other code calls the functions in Resources.h instead.
    static void Events_AllResources(ActionType type, ActionGroup group, ActionName name, const Consums& consums,
                                    const ResourceDetails& details);

    void Attribution_FarmCreate();
    void Attribution_EventSeason();
    void Attribution_StartTutorialComplete();
    void Attribution_SendLevelComplete(std::int32_t level);

    // ---- money
    void Attribution_Purchase(double price, const std::string& currency, const std::string& transactionId,
                              const std::string& productId, const std::string& orderId, const LuckyCoin& coin);
    void Revenue_Purchase(double price, const std::string& currency, const std::string& productId, const std::string& orderId);
    // Reports the income from an advert that was shown. `micros` are millionths of the currency.
    void Revenue_Advert(const std::string& source, const std::string& unit, std::int64_t micros, const std::string& currency);
    void ConvertPrice(double price, const std::string& fromCurrency, const std::string& toCurrency, Callback<double> done,
                      Callback<const std::string&> failed);

    // ---- names
    static std::string ChestName(const std::string& kind);                                         // "golden", "sunken silver"
    static std::string GreenhouseName(const Net::AuthResponse::VegetablesGreenhouse& greenhouse);  // "greenhouse2"; "" when gone
    static std::string GreenhouseName(const Net::AuthResponse::VegetablesGreenhouse& greenhouse,
                                      const Net::AuthResponse::Player& owner);
    static const Net::Static::SaleData* SaleInStore(const std::string& storeId);
    static AnalyticSaleType SaleType(const Net::Static::SaleData& sale);

 private:
    void AwakeSingleton() override;
    void AddListeners();
    void ServerAuthOK();
    void StaticLoaded();
    void ChangeLevel(const E_ChangeLevel& event);
    void Watch(const E_Acts& action);  // implemented in AnalyticsActions.cpp, like OnBuff
    void OnBuff(const E_BuffActivate& event);
    void StampSession();
    void StartSession();
    void UpdateRequired();
    void UpdateCustomDimensions();
    void UpdateCustomDimension10();
    void InitAttributionNetworkAndCampaign();
    // Sends an event with the attributes that `fill` adds. Before a login it only logs a warning. Logs errors in `fill`.
    static void Tag(std::string_view method, std::string_view event,
                    const std::function<void(EventAnalytics::Attributes&)>& fill);
    static bool AttributionReady();
    bool IsReady(std::string_view method) const;  // logs a warning if not
    void Send(std::string_view event, EventAnalytics::Attributes attributes);
    static std::string Events_Purchase_GetActionGame(const std::string& productId, bool isLuckyCoin);

    static void Track(std::string_view name, Attribution::Event event = {});  // finds the event's token in the build's settings
    static void Attribution_Advertising(ActionGroup group, ActionName name, const Net::Static::BuildData* kind,
                                        const std::string& additionalName, const std::string& objectName);

    EventAnalytics::Attributes _requiredAttributes;
    std::string _attributionNetwork, _attributionCampaign;
    bool _inited = false, _attributionInited = false, _eventsInited = false;
};

extern template class Singleton<AnalyticsManager>;
