#pragma once

#include <cstdint>

#include "records/Currency.h"

namespace Server {

// Replaces the service that converts money, for purchases in the stand-in store. Its rates are fixed.
Currency::Response ConvertCurrency(const Currency::Query& query, std::int64_t now);

}  // namespace Server
