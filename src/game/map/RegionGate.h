#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

class BuildingView;
namespace Net::Static {
struct RegionData;
}

// Checks whether the player may use something on the map. That takes a level, and the land on which it stands.
struct RegionGate {
    std::string Region;      // the region to own; "" for none
    std::int64_t Level = 0;  // needed for the thing itself
    std::string_view LevelText = "build.needLevel";
    bool LevelForLand = false;  // the land is not offered below that level either

    // True when the player has both. Otherwise it shows above the thing what is missing, or offers the land.
    bool Passes(BuildingView& view) const;
    static bool IsOwned(std::string_view region);

    // Set by the window that sells land.
    static inline std::function<void(const Net::Static::RegionData&)> OfferRegion;
};
