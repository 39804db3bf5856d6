#include <cmath>

#include "base/Format.h"
#include "base/Json.h"
#include "base/StringUtils.h"
#include "engine/Http.h"
#include "game/core/DataStoreManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectData.h"
#include "game/core/SystemEx.h"
#include "game/services/AnalyticsManager.h"
#include "platform/AppAnalytics.h"
#include "platform/Attribution.h"
#include "records/Currency.h"
#include "records/Player.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"
#include "rules/Days.h"

// Analytics events about purchases and income, and about the advertising that brought the player.

namespace {

using StringUtils::TwoDecimals;
using SystemEx::ConvertAnalyticsParam;

struct VerificationMessage {
    std::string ProductId, PurchaseToken, Status, Code, Message;

    friend void Describe(auto& f, VerificationMessage& r) {
        f("product-id", r.ProductId)("purchase-token", r.PurchaseToken)("VerificationStatus", r.Status)("Code", r.Code);
        f("Message", r.Message);
    }
};

struct Name {
    const char *beginning, *name;
};
template <std::size_t N>
std::string Named(const Name (&names)[N], const std::string& id) {
    for (const Name& one : names)
        if (id.starts_with(one.beginning)) return one.name;
    return "";
}

}  // namespace

// ---- purchases

const Net::Static::SaleData* AnalyticsManager::SaleInStore(const std::string& storeId) {
    for (const auto& sale : MyFarm().config.SaleDatas)
        if (!storeId.empty() && (sale.StoreId == storeId || std::any_of(sale.Prices.begin(), sale.Prices.end(),
                                                                        [&](auto& price) { return price.StoreId == storeId; })))
            return &sale;
    return nullptr;
}

std::string AnalyticsManager::Events_Purchase_GetActionGame(const std::string& productId, bool isLuckyCoin) {
    constexpr Name kNames[] = {{"pack_ruby_", "purchase of diamonds"},
                               {"pack_coins_", "purchase of coins"},
                               {"ruby_", "purchase of diamonds"},
                               {"coins_", "purchase of coins"},
                               {"season", "event season"},
                               {"noads", "ad free"},
                               {"piggybank", "pig bank"}};
    if (isLuckyCoin) return "coin of luck";
    if (const std::string name = Named(kNames, productId); !name.empty()) return name;
    if (const auto* sale = SaleInStore(productId)) return ConvertAnalyticsParam(SaleType(*sale));
    return productId == "cave" ? "diamonds mining" : "";
}

void AnalyticsManager::Events_Purchase(const std::string& productId, double price, double realPrice, const std::string& currency,
                                       const LuckyCoin& coin) {
    UpdateRequired();
    UpdateCustomDimensions();
    if (realPrice == 0) return;
    DebugX::Log(Format("Price convert: from {0}:{1}  to USD:{2}", currency, price, realPrice));
    Tag("Events_Purchase", "Purchase", [&](EventAnalytics::Attributes& a) {
        const std::string action = Events_Purchase_GetActionGame(productId, coin.Is);
        a = {{"Action name", action},
             {"Action group", "in-app"},
             {"Object name", productId},
             {"Cash", Format("{0}", ProjectUtils::GetStoreMultiplier() * realPrice)}};
        if (coin.Is) {
            a.insert(a.end(), {{"Additional name", coin.InfoId}, {"COL factor", coin.Value}, {"COL showtime", coin.Duration}});
            return;
        }
        constexpr Name kNames[] = {{"pack_coins_", "gold pack"},
                                   {"pack_ruby_", "diamonds pack"},
                                   {"coins_pack_", "gold pack"},
                                   {"coins_", "gold"},
                                   {"ruby_pack_", "diamonds pack"},
                                   {"ruby_", "diamonds"},
                                   {"season_pass_levels", "season pass + 20 lvl"},
                                   {"season_levels", "20 lvl"},
                                   {"season_to_friend", "gift"},
                                   {"noads", "noads_offer_7/14/30"},
                                   {"piggybank", "pig bank"},
                                   {"cave", "diamonds"}};
        if (productId == "season") return void(a.emplace_back("Additional name", "season pass"));
        if (const std::string name = Named(kNames, productId); !name.empty())
            return void(a.emplace_back("Additional name", name));
        if (productId.starts_with("sale")) {
            if (const auto* sale = SaleInStore(productId)) a.emplace_back("Additional name", sale->Id);
        } else if (action.empty()) {
            a.emplace_back("Additional name", productId);
        } else {
            for (const auto& sale : MyFarm().config.SaleDatas)
                if (sale.Id == productId)
                    return void(a.insert(a.end(), {{"Additional name", productId}, {"Detail 1", TwoDecimals(sale.Benefit)}}));
        }
    });
}

// Waits until the store has verified the purchase, and then sends the event whatever the result.
void AnalyticsManager::Attribution_Purchase(double price, const std::string& currency, const std::string& transactionId,
                                            const std::string& productId, const std::string& orderId, const LuckyCoin& coin) {
    if (!AttributionReady()) return;
    Track("purchase");
    Attribution::Event event{.With = {{"cbp_order_id", orderId},
                                      {"cbp_order_name", productId},
                                      {"cbp_action_name", Events_Purchase_GetActionGame(productId, coin.Is)}},
                             .Revenue = price * ProjectUtils::GetStoreMultiplier(),
                             .Currency = currency,
                             .ProductId = productId,
                             .TransactionId = transactionId};
    if (coin.Is && !coin.InfoId.empty()) event.With.emplace_back("cbp_additional_name", coin.InfoId);
    if (coin.Is) event.With.insert(event.With.end(), {{"cbp_factor", coin.Value}, {"cbp_showtime", coin.Duration}});
    if (productId.empty()) return Track("purchase_revenue", std::move(event));
    Attribution::Verify(*this, productId, transactionId, [event](const Attribution::Verification& answer) mutable {
        const VerificationMessage message{event.ProductId, event.TransactionId, answer.Status, std::to_string(answer.Code),
                                          answer.Message};
        event.With.emplace_back("cbp_message", ToWholeJson(message));
        Track("purchase_revenue", std::move(event));
    });
}

void AnalyticsManager::Revenue_Purchase(double price, const std::string& currency, const std::string& productId,
                                        const std::string& orderId) {
    ConvertPrice(
        price, currency, "USD",
        [orderId, productId](double dollars) {
            AppAnalytics::LogEvent("RevenueAll", {{"order_id", orderId},
                                                  {"order_name", productId},
                                                  {"value", ProjectUtils::GetStoreMultiplier() * dollars},
                                                  {"currency", "USD"}});
        },
        [](const std::string& error) { DebugX::LogError(error); });
}

void AnalyticsManager::Revenue_Advert(const std::string& source, const std::string& unit, std::int64_t micros,
                                      const std::string& currency) {
    const double amount = float(micros) / 1000000;
    for (const char* event : {"RevenueAdv", "RevenueAll", "ad_impression"})
        AppAnalytics::LogEvent(event, {{"ad_platform", ProjectData::Instance().AdNetwork()},
                                       {"ad_source", source},
                                       {"ad_unit_name", unit},
                                       {"value", amount},
                                       {"currency", currency}});
    if (_attributionInited) Attribution::TrackAdRevenue(amount, currency, source, unit);
}

// Never log the address: it contains the access key.
void AnalyticsManager::ConvertPrice(double price, const std::string& fromCurrency, const std::string& toCurrency,
                                    Callback<double> done, Callback<const std::string&> failed) {
    const auto& settings = ProjectData::Instance();
    if (settings.CurrencyService().empty()) return failed("Convert error: there is no currency service");
    const auto plain = [](std::string_view value) { return StringUtils::PercentEncoded(value, "-_."); };
    const std::string address =
        Format("{0}/convert?from={1}&to={2}&amount={3}&access_key={4}", settings.CurrencyService(), plain(fromCurrency),
               plain(toCurrency), plain(Format("{0}", price)), plain(settings.CurrencyServiceKey()));
    Http::Send(*this, {.Url = address, .Timeout = 30}, [done, failed](const HttpAnswer& answer) {
        if (!answer.Ok()) {
            DebugX::LogWarning(Format("Convert error: [Response code: {0}] {1}", answer.Status, answer.Error));
            return failed("Convert error: " + answer.Error);
        }
        Currency::Response response;
        if (answer.Body.empty()) return failed("Convert error: empty response");
        if (!FromJson(answer.Body, response)) return failed("Convert error: %#?K");
        if (!response.Success || !response.Result) return failed("Convert error: the service refused");
        done(*response.Result);
    });
}

// ---- attribution

void AnalyticsManager::Attribution_FarmCreate() {
    if (AttributionReady()) Track("farm_created");
}
void AnalyticsManager::Attribution_EventSeason() {
    if (AttributionReady()) Track("season");
}
void AnalyticsManager::Attribution_StartTutorialComplete() {
    if (_attributionInited) Track("start_tutorial_complete");
}

void AnalyticsManager::Attribution_SendLevelComplete(std::int32_t level) {
    if (!AttributionReady()) return;
    const Farm farm = MyFarm();
    const auto* data = DataStoreManager::Instance().Data();
    const std::int64_t sessions = data ? data->SessionNumber : 0, minutes = (farm.now - farm.player.Service.InstallTime) / 60;
    const std::int64_t day = farm.now / kDay - farm.player.Service.InstallTime / kDay;
    const std::string milestone = "level_" + std::to_string(level);
    if (!ProjectData::Instance().AttributionEvent(milestone).empty()) Track(milestone);
    Track("level_complete");

    // Extra events for players who have reached a level quickly.
    struct Cohort {
        int level, day;
        std::int64_t minutes, sessions;  // more than these
    };
    for (const Cohort& cohort :
         {Cohort{25, 30, -1, -1}, {25, 25, 5000, 3}, {20, 17, -1, -1}, {20, 14, -1, -1}, {15, 7, 60, 0}, {15, 5, 60, 0}})
        if (level == cohort.level && day <= cohort.day && minutes > cohort.minutes && sessions > cohort.sessions)
            Track(milestone + "_by_day_" + std::to_string(cohort.day));
}
