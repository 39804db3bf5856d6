#include "server/StandInCurrency.h"

#include <algorithm>

namespace Server {

Currency::Response ConvertCurrency(const Currency::Query& query, std::int64_t now) {
    struct Rate {
        std::string_view currency;
        double dollars;
    };
    static constexpr Rate kRates[] = {{"CHF", 1.12}, {"EUR", 1.08}, {"GBP", 1.27}, {"JPY", 0.0067}, {"RUB", 0.011}, {"USD", 1}};
    const auto find = [](std::string_view currency) {
        return std::find_if(std::begin(kRates), std::end(kRates), [&](const Rate& rate) { return rate.currency == currency; });
    };
    const Rate *from = find(query.From), *to = find(query.To);
    if (from == std::end(kRates) || to == std::end(kRates)) return {.Query = query};
    const double quote = from->dollars / to->dollars;
    return {.Success = true, .Query = query, .Info = Currency::Info{now, quote}, .Result = query.Amount * quote};
}

}  // namespace Server
