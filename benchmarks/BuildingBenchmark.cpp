/*
 * Measures how long a goods event takes on a farm with 60 building sites, against an event sent to
 * 60 plain listeners. BuildSites fills the record from NewPlayer and lets ShowFarm turn it into a
 * scene, which must exist before the first event is sent.
 */
#include <deque>

#include "BareFarm.h"
#include "Figure.h"
#include "game/core/EventManager.h"
#include "game/core/events/ResourceEvents.h"
#include "records/Buildings.h"
#include "records/static/Farm.h"

namespace {

constexpr int kSites = 60;

// Sites whose walls stand: each shows whether the player has its materials.
void BuildSites() {
    auto& player = NewPlayer();
    player.Regions = {"_0"};
    const auto& area = Global::Instance()->Static->RegionDatas[0].Areas[0];
    for (std::int64_t id = 1; id <= kSites; ++id) {
        // Ids 1 to 60 fall on distinct cells ten to a row: id 9 is at offset (9, 0), id 10 at (0,
        // 1).
        player.Builds.push_back(std::make_shared<Net::AuthResponse::Build>(
            Net::AuthResponse::Build{area.X + id % 10, area.Y + id / 10, "buildsite_1", id, {}}));
        // Start plus one second lies long before kNow, so the work is over when the scene is
        // built.
        player.Slots.push_back(std::make_shared<Net::AuthResponse::PlayerSlot>(
            Net::AuthResponse::PlayerSlot{.Id = 1000 + id, .Bid = id, .StartTime = 1600000000, .Duration = 1, .Pid = "hive"}));
    }
    ShowFarm();
}

struct Bare final : Owner {
    Bare() { EventManager::AddListener<&Bare::Hear>(this); }
    void Hear(const E_ChangeTotalXP& change) { heard = change.value; }
    // Volatile keeps the compiler from dropping the store, which is the yardstick's whole work.
    volatile std::int64_t heard = 0;
};

// Most goods that come in concern no site.
Figure eggs{"eggs come in before 60 finished sites / 60 bare listeners", 12, [] {
                BuildSites();
                double ratio = 0;
                {
                    std::deque<Bare> listeners(kSites);
                    const E_ChangeTotalConsum egg{{"egg", 5}, 1};
                    ratio = Ratio(
                        [&] {
                            for (int i = 0; i < 100; ++i) EventManager::TriggerEvent(egg);
                        },
                        [] {
                            for (int i = 0; i < 100; ++i) EventManager::TriggerEvent(E_ChangeTotalXP{i});
                        });
                }
                World::Clear();
                return ratio;
            }};

}  // namespace
