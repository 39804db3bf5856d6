#pragma once

#include <functional>

namespace Net::Static {
struct ProductData;
}

// Leads the player to a place on the farm. The map hangs itself in here.
struct GoTo {
    static inline std::function<void(const Net::Static::ProductData&)> ProduceProduct;   // where the product is made
};
