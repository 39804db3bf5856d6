#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

class BuildingView;
namespace Net::Static {
struct RegionData;
}

// What stands between the player and something on the map: his level, and the land on which it stands.
struct RegionGate {
    std::string Region;      // of land that may not be bought yet; "": none
    std::int64_t Level = 0;  // for the thing itself
    std::string_view LevelText = "build.needLevel";
    bool LevelForLand = false;  // the land is not offered before that level either

    // True when nothing does. Otherwise it tells above the thing what is missing, or offers the land.
    bool Passes(BuildingView& view) const;
    static bool IsOwned(std::string_view region);

    // Set by the window that sells land.
    static inline std::function<void(const Net::Static::RegionData&)> OfferRegion;
};
