#include <time.h>

#include "Figure.h"
#include "base/Paths.h"
#include "engine/Files.h"
#include "engine/World.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Sprite.h"
#include "game/core/Global.h"
#include "game/farm/FarmScene.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "records/Player.h"
#include "server/Content.h"

namespace {

// Buildings of a kind in rows from the first region's corner, with so many places each, all at work.
void BuildFarm(const char* kind, const char* product, std::int64_t buildings, std::int64_t places) {
    World::Clear();
    ProgramRun::BeginAnew();
    static const Content content(ContentFolder());
    Files::SetContentFolder(ContentFolder());
    Sprites::Open(BuildFolder("/sprites"));
    Global& global = *Global::Instance();
    global.Static = Net::Static::Load(content.Of({}).Text());
    global.localUser.id = "benchmark";
    global.FullData = std::make_shared<Net::AuthResponse::AuthResponse>();
    auto& player = *(global.FullData->Player = global.MyProfile = std::make_shared<Net::AuthResponse::Player>());
    global.SetupMyTime(1700000000);
    global.SetupUpdateTime(1700000000, false);
    player.Level = 40;
    for (const auto& region : global.Static->RegionDatas) player.Regions.push_back(region.Id);
    for (std::int64_t id = 1; id <= buildings; ++id) {
        const auto& area = global.Static->RegionDatas[0].Areas[0];
        player.Builds.push_back(std::make_shared<Net::AuthResponse::Build>(
            Net::AuthResponse::Build{area.X + id % 5 * 3, area.Y + id / 5 * 3, kind, id, {}}));
        for (std::int64_t i = 0; i < places; ++i)
            player.Slots.push_back(std::make_shared<Net::AuthResponse::PlayerSlot>(Net::AuthResponse::PlayerSlot{
                .Id = id * 100 + i, .Bid = id, .StartTime = 1700000000, .Duration = 9999, .Pid = product}));
    }
    World::ClearScene();
    BuildFarmScene();
    World::Frame(0.02f);
}

double ThreadSeconds() {
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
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
                   const auto frames = [](int count) {
                       for (int i = 0; i < count; ++i) World::Frame(0.02f, [] { Screen::Draw(); });
                   };
                   frames(100);
                   const double start = ThreadSeconds();
                   frames(1000);
                   const double share = (ThreadSeconds() - start) / 20;
                   World::Clear();
                   return share;
               }};

}  // namespace
