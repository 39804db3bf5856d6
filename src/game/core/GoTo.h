#pragma once

#include <cstdint>
#include <functional>
#include <string_view>
#include <utility>

namespace Net::Static {
struct BuildData;
struct ProductData;
}  // namespace Net::Static

// Hooks by which one feature leads the player to another. The other feature sets its hook. Until then a call only shows the
// text "still to come". To offer no such way at all, test the hook first: `if (GoTo::Bank)`.
struct GoTo {
    static inline std::function<void()> StillToCome;  // shows that text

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

    static inline Way<const Net::Static::ProductData&> ProduceProduct;  // to the building that makes the product
    static inline Way<const Net::Static::BuildData&> Shop;              // to the building shop, at this kind
    static inline Way<std::string_view> SeasonReward;                   // to the rewards of the season, at this decoration
    static inline Way<std::string_view> Bank;                           // to the shop for "ruby" or "coins"
    static inline Way<std::int64_t> Market;                             // to this player's stall
    // Offers the purchase that ends all adverts. The callback is called in every case, at once when the store cannot sell it.
    static inline Way<std::function<void(bool bought)>> NoAdverts;
};
