#pragma once

#include <cstdint>

#include "records/Currency.h"

namespace Server {

// Takes the place of the service that converts money, for purchases in a stand-in store. Its rates never change.
Currency::Response ConvertCurrency(const Currency::Query& query, std::int64_t now);

}  // namespace Server
