#pragma once

#include <functional>
#include <string_view>

namespace Net::Static {
struct BuildData;
struct ProductData;
}  // namespace Net::Static

// Leads the player to a place on the farm. The map hangs itself in here.
struct GoTo {
    static inline std::function<void(const Net::Static::ProductData&)> ProduceProduct;  // where the product is made
    static inline std::function<void(const Net::Static::BuildData&)> Shop;  // the building shop, at a kind; it hangs itself in
    static inline std::function<void(std::string_view kind)>
        SeasonReward;  // the season, at a decoration that it brings; it hangs itself in
    static inline std::function<void(std::string_view currency)> Bank;  // where "ruby" or "coins" are sold; it hangs itself in
};
