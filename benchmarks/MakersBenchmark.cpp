/*
 * Measures two makers that run on the record alone, without a scene: the report of what a chest
 * gave, and the plan of reminders for a farm at work. Their yardsticks are the least the job
 * needs, which is writing two lines, and one pass over the builds and slots.
 */
#include "BareFarm.h"
#include "Figure.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/events/AppEvents.h"
#include "game/services/AnalyticsManager.h"
#include "game/services/Reminders.h"
#include "game/services/Resources.h"
#include "platform/EventFile.h"

namespace {

// Twenty kinds of goods as a chest gives them, of which two are worth a line.
Figure report{"telling what a chest held / writing its two lines", 2, [] {
                  NewPlayer();
                  // The analytics are set up and told of the login before the first report, so
                  // neither step is timed.
                  AnalyticsManager::Instance()->Init(false);
                  EventManager::TriggerEvent(E_ServerAuthOK{});
                  std::vector<Net::AuthResponse::Consum> goods{{"coins", 5}, {"saw", 1}};
                  // Coins and the saw are already in the list, so at most 18 ordinary barn
                  // products join them.
                  for (const auto& product : Global::Instance()->Static->ProductDatas)
                      if (goods.size() < 20 && !product.IsSpecial && product.Storage == "barn") goods.push_back({product.Id, 1});
                  ReportedBuilding chest;
                  chest.Kind = "golden_chest";
                  const std::string line(260, '.');
                  return Ratio([&] { ReportGained(ActionGroup::chest, ActionName::chest_open, goods, {.Building = chest}); },
                               [&] {
                                   // Two lines of 260 characters for each report, so the ratio
                                   // compares whole reports and not single lines.
                                   WriteEvent("yardstick", line);
                                   WriteEvent("yardstick", line);
                               });
              }};

Figure plan{"a new plan of the reminders / looking at each building and slot once", 30, [] {
                auto& player = NewPlayer();
                for (int i = 0; i < 1500; ++i) {
                    auto build = std::make_shared<Net::AuthResponse::Build>();
                    build->Id = i + 1, build->Type = i < 300 ? "field" : "bush_1";
                    player.Builds.push_back(build);
                    // The first 300 builds are fields with a slot each, the other 1200 are bushes
                    // without one. The slots last from 3600 to 3899 seconds, so no two finish at
                    // the same moment.
                    if (i >= 300) continue;
                    auto slot = std::make_shared<Net::AuthResponse::PlayerSlot>();
                    slot->Id = 5000 + i, slot->Bid = build->Id, slot->Pid = "wheat", slot->StartTime = kNow,
                    slot->Duration = 3600 + i;
                    player.Slots.push_back(slot);
                }
                // Copied before the clock runs. MyFarm() is called inside the timed work and so
                // belongs to the cost.
                const std::vector<Reminders::Row> kinds = Global::Instance()->Static->NotificationDatas;
                return Ratio([&] { Reminders::OfWork(MyFarm(), kinds); },
                             [&] {
                                 // Volatile makes each addition count; otherwise the compiler
                                 // could remove both loops, and the yardstick would be next to
                                 // nothing.
                                 volatile std::int64_t sum = 0;
                                 for (const auto& build : player.Builds) sum = sum + build->Id;
                                 for (const auto& slot : player.Slots) sum = sum + slot->Duration;
                             });
            }};

}  // namespace
