#include "BareFarm.h"
#include "Figure.h"
#include "engine/draw/Screen.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "records/static/Farm.h"

namespace {

// Buildings of a kind in rows from the first region's corner, with so many places each, all at work.
void BuildFarm(const char* kind, const char* product, std::int64_t buildings, std::int64_t places) {
    auto& player = NewPlayer();
    const auto& regions = Global::Instance()->Static->RegionDatas;
    for (const auto& region : regions) player.Regions.push_back(region.Id);
    const auto& area = regions[0].Areas[0];
    for (std::int64_t id = 1; id <= buildings; ++id) {
        player.Builds.push_back(std::make_shared<Net::AuthResponse::Build>(
            Net::AuthResponse::Build{area.X + id % 5 * 3, area.Y + id / 5 * 3, kind, id, {}}));
        for (std::int64_t i = 0; i < places; ++i)
            player.Slots.push_back(std::make_shared<Net::AuthResponse::PlayerSlot>(Net::AuthResponse::PlayerSlot{
                .Id = id * 100 + i, .Bid = id, .StartTime = kNow, .Duration = 9999, .Pid = product}));
    }
    ShowFarm();
}

void OneSecond() {
    for (Building* mill : BuildingUtils::GetBuildingsByType("mill")) mill->Behavior->OneSecondUpdate();
}

void CopySlots() {
    for (const auto& slot : Global::Instance()->MyProfile->Slots) [[maybe_unused]]
        const volatile auto end = Net::AuthResponse::PlayerSlot(*slot).Duration;
}

Figure steps{"a second of 60 workshops at work / their slots copied", 9, [] {
                 BuildFarm("mill", "sugar", 60, 9);
                 const double ratio = Ratio([] { OneSecond(); }, [] { CopySlots(); });
                 World::Clear();
                 return ratio;
             }};

Figure animals{"fifty hens at work in their yards, share of a core", 0.04, [] {
                   Screen::Resize(1440, 810);
                   BuildFarm("hen_house", "egg", 10, 5);
                   const double share = ShareOfACore([] { World::Frame(0.02f, Screen::Draw); });
                   World::Clear();
                   return share;
               }};

}  // namespace
