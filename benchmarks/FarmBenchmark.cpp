/*
 * Measures the game on a crowded farm: building the scene, spreading events, idling, flying goods
 * and the shop. FullFarm writes 1500 builds into the player's record and keeps its JSON, and
 * FullShop adds 280 decorations to the static data and warms up the shop dialog. Reading the
 * record again is the yardstick of the first figures; the later ones take a share of a core or of
 * a 20 ms frame. FullFarm leaves the scene to ShowFarm, which has to run before anything that
 * needs objects on the map.
 */
#include "BareFarm.h"
#include "Figure.h"
#include "base/Json.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Templates.h"
#include "game/core/EventManager.h"
#include "game/core/FlyingGoods.h"
#include "game/core/events/ResourceEvents.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/map/MapGrid.h"
#include "game/shop/DialogShop.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/Interface.h"

namespace {

// A farm on which every cell is taken: 1500 things of twelve kinds, a third of them at work.
struct FullFarm {
    // The player's whole record as JSON, parsed anew by each Read.
    std::string record;

    explicit FullFarm(const char* only = nullptr) {
        auto& player = NewPlayer();
        // NewPlayer has to come first, since it sets the content folder that the templates are
        // read from.
        Templates::Open(Files::Content("templates"));
        OpenInterface();
        Screen::ClearLayers();
        Screen::AddLayer(0, Canvas::DrawAll);
        // 7919 has no factor in common with 12, so twelve ids in a row take each entry once: id 5
        // gives index 7, an orange_tree. As "field" stands here four times, a third of the farm is
        // fields.
        constexpr const char* kKinds[] = {"field", "apple_tree",  "pear_tree",  "old_fence", "field",     "cherry_tree",
                                          "field", "orange_tree", "honey_bush", "field",     "autoGrass", "sprinkleGrass"};
        for (const auto& region : Global::Instance()->Static->RegionDatas) {
            // Regions are added even after the 1500 builds are reached; the limit stops only the
            // cells.
            player.Regions.push_back(region.Id);
            for (const auto& area : region.Areas)
                for (std::int64_t i = 0; i < area.Width * area.Height && player.Builds.size() < 1500; ++i) {
                    auto build = std::make_shared<Net::AuthResponse::Build>();
                    // Ids come from the record's own counter, which therefore ends at the highest
                    // id in use.
                    const std::int64_t id = ++player.Service.IndexId;
                    *build = {area.X + i % area.Width,
                              area.Y + i / area.Width,
                              only ? only : kKinds[std::size_t(id * 7919) % std::size(kKinds)],
                              id,
                              {}};
                    player.Builds.push_back(build);
                    // Ids divisible by three get a slot. It starts at kNow and lasts 120 seconds,
                    // so its work is unfinished when the farm is first shown.
                    if (id % 3) continue;
                    auto slot = std::make_shared<Net::AuthResponse::PlayerSlot>();
                    slot->Id = 100000 + id, slot->Bid = id, slot->Pid = "wheat", slot->StartTime = kNow, slot->Duration = 120;
                    player.Slots.push_back(slot);
                }
        }
        // From here on the game works on a parsed copy, and `player` no longer refers to the
        // record in use. Changes to the record belong above this line.
        record = ToJson(*Global::Instance()->FullData);
        Read();
    }
    ~FullFarm() { World::Clear(); }

    void Read() const {
        auto reply = std::make_shared<Net::AuthResponse::AuthResponse>();
        FromJson(record, *reply);
        Global::Instance()->FullData = reply;
        // MyProfile and FullData->Player must stay the same object, as NewPlayer set them up;
        // otherwise changes to one would be missing in the other.
        Global::Instance()->MyProfile = reply->Player;
    }
};

Figure building{"a farm of 1500 objects built / its record read", 15, [] {
                    const FullFarm farm;
                    return Ratio([] { ShowFarm(); }, [&] { farm.Read(); });
                }};

Figure availability{"free cells counted anew after a purchase / the record read", 0.5, [] {
                        const FullFarm farm;
                        ShowFarm();
                        return Ratio([] { Global::Instance()->Game->Map->RebuildAvailability(); }, [&] { farm.Read(); });
                    }};

Figure news{"1500 bushes hear of coins / the record read", 0.02, [] {
                // With a type given, all builds are of that type, so the event meets 1500 bushes
                // instead of the usual mixture.
                const FullFarm farm("bush_1");
                ShowFarm();
                // The event is sent directly and the balance is not touched, so this times the
                // listeners without the bookkeeping of AddConsum.
                return Ratio([] { EventManager::TriggerEvent(E_ChangeMainConsum{{"coins", 5}, 1}); }, [&] { farm.Read(); });
            }};

Figure idle{"a farm of 1500 objects left alone, share of a core", 0.04, [] {
                const FullFarm farm;
                for (const char* timer : {"autoGrassTimer", "giftTimer"})  // a sprinkler's grass is always due
                    Global::Instance()->MyProfile->Custom[timer] = RawJson::Of(kNow);
                Screen::Resize(1440, 810);
                ShowFarm();
                return ShareOfACore([] { World::Frame(0.02f, Screen::Draw); });
            }};

Figure goods{"forty goods flying over a farm of 1500 objects, share of a core", 0.05, [] {
                 const FullFarm farm;
                 Screen::Resize(1440, 810);
                 ShowFarm();
                 // The counter lives in the closure and lasts from frame to frame. Every fiftieth
                 // frame, once in a simulated second, coins and xp set off from two places each.
                 // Of the 1100 frames that ShareOfACore runs, the 1000 measured ones hold 20 such
                 // bursts.
                 return ShareOfACore([frame = 0]() mutable {
                     if (++frame % 50 == 0)
                         for (const char* type : {"coins", "xp"})
                             AnimateProductReward(type, 100, {0, 0}), AnimateProductReward(type, 100, {3, 3});
                     World::Frame(0.02f, Screen::Draw);
                 });
             }};

Figure badge{"the number on the shop button of a farm of 1500 objects / a frame of 20 ms", 0.05, [] {
                 const FullFarm farm;
                 ShowFarm();
                 constexpr int kTimes = 50;
                 // The clock starts after the farm is built. The result is the mean of 50 calls as
                 // a part of 0.02 seconds, so the goal of 0.05 allows one millisecond a call.
                 const double start = ProcessorSeconds();
                 for (int i = 0; i < kTimes; ++i) GameUI::Here()->UpdateInfoShortcut();
                 return (ProcessorSeconds() - start) / kTimes / 0.02;
             }};

// Three hundred decorations to choose from, on a farm of 1500 objects.
struct FullShop : FullFarm {
    FullShop() {
        std::string text = Server::Content(ContentFolder()).Of({}).Text(), more;
        for (int i = 0; i < 280; ++i)
            more += R"({"id": "decor)" + std::to_string(i) +
                    R"(", "group": "decor", "width": 1, "height": 1, "salable": true, "draggable": true,
                "prices": [{"level": 1, "limit": -1, "price": {"type": "coins", "amount": 100}}]},)";
        const std::string table = "\"buildDatas\":[";
        // The new entries go right behind the opening bracket. Each ends in a comma, so the list
        // stays valid because the real entries follow. The table's name must stand in the text
        // exactly as searched for, without a space before the bracket.
        text.insert(text.find(table) + table.size(), more);
        // This replaces the static data that NewPlayer loaded, and it has to happen before
        // ShowFarm and the dialog so that both are built with the added decorations.
        Global::Instance()->Static = Net::Static::Load(text);
        Screen::Resize(1440, 810);
        Scenes::Define({"Main", [] {}, {}});
        Scenes::Load("Main");
        World::Frame(0.02f);
        ShowFarm();
        DialogSystem::Open("DialogShop");
        for (int frame = 0; frame < 30; ++frame) Frame();  // it makes its cards meanwhile
        // Opening the dialog and changing its tab once here keeps the cost of the first time out
        // of the figures below.
        DialogSystem::Get<DialogShop>()->TabSection_Click(ShopSection::DECORS);
        DialogSystem::Close("DialogShop");
    }
    static void Frame() {
        // Layouts are settled before drawing, so a dialog opened just before is laid out within
        // the same frame.
        World::Frame(0.02f, [] { UpdateLayouts(), Screen::Draw(); });
    }
};

Figure shop{"a shop of 300 cards on a farm of 1500 objects opens / a frame of 20 ms", 1, [] {
                const FullShop farm;
                double least = 1e9;
                for (int i = 0; i < 10; ++i) {
                    // The 30 frames before the opening and the 30 before the close stand outside
                    // the clock, which covers Open and the one frame after it. The least of ten
                    // rounds counts: 0.03 seconds would give 1.5, above the goal of 1.
                    for (int frame = 0; frame < 30; ++frame) FullShop::Frame();
                    const double start = ProcessorSeconds();
                    DialogSystem::Open("DialogShop");
                    FullShop::Frame();
                    least = std::min(least, ProcessorSeconds() - start);
                    for (int frame = 0; frame < 30; ++frame) FullShop::Frame();
                    DialogSystem::Close("DialogShop");
                }
                return least / 0.02;
            }};

Figure coins{"300 cards hear of new coins / a frame of 20 ms", 0.1, [] {
                 const FullShop farm;
                 DialogSystem::Open("DialogShop");
                 FullShop::Frame();
                 constexpr int kTimes = 50;
                 const double start = ProcessorSeconds();
                 // Unlike the bushes' figure, this goes through AddConsum, so changing the balance
                 // is timed along with the cards that hear of it.
                 for (int i = 0; i < kTimes; ++i) ProjectUtils::AddConsum("coins", 1);
                 return (ProcessorSeconds() - start) / kTimes / 0.02;
             }};

}  // namespace
