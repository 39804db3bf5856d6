#pragma once

#include <cstdint>
#include <functional>
#include <string_view>
#include <utility>

namespace Net::Static {
struct BuildData;
struct ProductData;
}  // namespace Net::Static

// Hooks by which a feature leads the player to another one, which sets them. As long as it has not, the player hears that it is
// still to come. To offer no such way at all, ask first: `if (GoTo::Bank)`.
struct GoTo {
    static inline std::function<void()> StillToCome;  // the main screen says so

    template <class... What>
    class Way {
     public:
        Way& operator=(std::function<void(What...)> lead) { return _lead = std::move(lead), *this; }
        explicit operator bool() const { return bool(_lead); }
        void operator()(What... what) const {
            if (_lead)
                _lead(what...);
            else if (StillToCome)
                StillToCome();
        }

     private:
        std::function<void(What...)> _lead;
    };

    static inline Way<const Net::Static::ProductData&> ProduceProduct;  // where the product is made
    static inline Way<const Net::Static::BuildData&> Shop;              // the building shop, at a kind
    static inline Way<std::string_view> SeasonReward;                   // the season, at a decoration that it brings
    static inline Way<std::string_view> Bank;                           // where "ruby" or "coins" are sold
    static inline Way<std::int64_t> Market;                             // a player's stall
    // The offer to end all adverts. It answers in every case, at once when the store cannot sell it.
    static inline Way<std::function<void(bool bought)>> NoAdverts;
};
