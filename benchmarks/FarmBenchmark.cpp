#include <sys/resource.h>

#include "Figure.h"
#include "base/Json.h"
#include "base/Paths.h"
#include "engine/Files.h"
#include "engine/World.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Templates.h"
#include "game/core/FlyingGoods.h"
#include "game/core/EventManager.h"
#include "game/core/Global.h"
#include "game/core/events/ResourceEvents.h"
#include "game/farm/FarmScene.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/map/MapGrid.h"
#include "game/shop/DialogShop.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/Interface.h"
#include "records/Player.h"
#include "server/Content.h"

namespace {

constexpr std::int64_t kNow = 1700000000;

// A farm on which every cell is taken: 1500 things of twelve kinds, a third of them at work.
struct FullFarm {
    std::string record;

    explicit FullFarm(const char* only = nullptr) {
        World::Clear();
        ProgramRun::BeginAnew();
        static const Content content(ContentFolder());
        Files::SetContentFolder(ContentFolder());
        Sprites::Open(BuildFolder("/sprites"));
        Templates::Open(Files::Content("templates"));
        OpenInterface();
        Screen::ClearLayers();
        Screen::AddLayer(0, Canvas::DrawAll);
        Global& global = *Global::Instance();
        global.Static = Net::Static::Load(content.Of({}).Text());
        global.localUser.id = "benchmark";

        auto player = std::make_shared<Net::AuthResponse::Player>();
        player->Level = 40;
        constexpr const char* kKinds[] = {"field", "apple_tree", "pear_tree", "old_fence", "field", "cherry_tree", "field", "orange_tree", "honey_bush", "field", "autoGrass", "sprinkleGrass"};
        for (const auto& region : global.Static->RegionDatas) {
            player->Regions.push_back(region.Id);
            for (const auto& area : region.Areas)
                for (std::int64_t i = 0; i < area.Width * area.Height && player->Builds.size() < 1500; ++i) {
                    auto build = std::make_shared<Net::AuthResponse::Build>();
                    const std::int64_t id = ++player->Service.IndexId;
                    *build = {area.X + i % area.Width, area.Y + i / area.Width, only ? only : kKinds[std::size_t(id * 7919) % std::size(kKinds)], id, {}};
                    player->Builds.push_back(build);
                    if (id % 3) continue;
                    auto slot = std::make_shared<Net::AuthResponse::PlayerSlot>();
                    slot->Id = 100000 + id, slot->Bid = id, slot->Pid = "wheat", slot->StartTime = 1700000000, slot->Duration = 120;
                    player->Slots.push_back(slot);
                }
        }
        Net::AuthResponse::AuthResponse reply;
        reply.Player = player;
        record = ToJson(reply);
        Read();
    }
    ~FullFarm() { World::Clear(); }

    void Read() const {
        auto reply = std::make_shared<Net::AuthResponse::AuthResponse>();
        FromJson(record, *reply);
        Global::Instance()->FullData = reply;
        Global::Instance()->MyProfile = reply->Player;
    }
    static void Build() {
        World::ClearScene();
        BuildFarmScene();
        World::Frame(0.02f);
    }
};

double ProcessorSeconds() {
    rusage used;
    getrusage(RUSAGE_SELF, &used);
    return double(used.ru_utime.tv_sec + used.ru_stime.tv_sec) + double(used.ru_utime.tv_usec + used.ru_stime.tv_usec) * 1e-6;
}

Figure building{"a farm of 1500 objects built / its record read", 15, [] {
                    const FullFarm farm;
                    return Ratio([] { FullFarm::Build(); }, [&] { farm.Read(); });
                }};

Figure availability{"free cells counted anew after a purchase / the record read", 0.5, [] {
                        const FullFarm farm;
                        FullFarm::Build();
                        return Ratio([] { Global::Instance()->Game->Map->RebuildAvailability(); }, [&] { farm.Read(); });
                    }};

Figure news{"1500 bushes hear of coins / the record read", 0.02, [] {
                const FullFarm farm("bush_1");
                FullFarm::Build();
                return Ratio([] { EventManager::TriggerEvent(E_ChangeMainConsum{{"coins", 5}, 1}); }, [&] { farm.Read(); });
            }};

Figure idle{"a farm of 1500 objects left alone, share of a core", 0.04, [] {
                const FullFarm farm;
                Global& global = *Global::Instance();
                global.SetupMyTime(kNow), global.SetupUpdateTime(kNow, false);
                for (const char* timer : {"autoGrassTimer", "giftTimer"}) global.MyProfile->Custom[timer] = RawJson::Of(kNow);   // a sprinkler's grass is always due
                Screen::Resize(1440, 810);
                FullFarm::Build();
                const auto frames = [](int count) {
                    for (int i = 0; i < count; ++i) World::Frame(0.02f, [] { Screen::Draw(); });
                };
                frames(100);
                const double start = ProcessorSeconds();
                frames(1000);
                return (ProcessorSeconds() - start) / 20;
            }};

Figure goods{"forty goods flying over a farm of 1500 objects, share of a core", 0.05, [] {
                 const FullFarm farm;
                 Screen::Resize(1440, 810);
                 FullFarm::Build();
                 const auto frames = [](int count) {
                     for (int i = 0; i < count; ++i) World::Frame(0.02f, [] { Screen::Draw(); });
                 };
                 frames(100);
                 const double start = ProcessorSeconds();
                 for (int second = 0; second < 10; ++second) {
                     for (const char* type : {"coins", "xp"}) AnimateProductReward(type, 100, {0, 0}), AnimateProductReward(type, 100, {3, 3});
                     frames(50);
                 }
                 return (ProcessorSeconds() - start) / 10;
             }};

Figure badge{"the number on the shop button of a farm of 1500 objects / a frame of 20 ms", 0.05, [] {
                 const FullFarm farm;
                 FullFarm::Build();
                 constexpr int kTimes = 50;
                 const double start = ProcessorSeconds();
                 for (int i = 0; i < kTimes; ++i) GameUI::Here()->UpdateInfoShortcut();
                 return (ProcessorSeconds() - start) / kTimes / 0.02;
             }};

// Three hundred decorations to choose from, on a farm of 1500 objects.
struct FullShop : FullFarm {
    FullShop() {
        std::string text = Content(ContentFolder()).Of({}).Text(), more;
        for (int i = 0; i < 280; ++i)
            more += R"({"id": "decor)" + std::to_string(i) + R"(", "group": "decor", "width": 1, "height": 1, "salable": true, "draggable": true,
                "prices": [{"level": 1, "limit": -1, "price": {"type": "coins", "amount": 100}}]},)";
        const std::string table = "\"buildDatas\":[";
        text.insert(text.find(table) + table.size(), more);
        Global::Instance()->Static = Net::Static::Load(text);
        Screen::Resize(1440, 810);
        Scenes::Define({"Main", [] {}, {}});
        Scenes::Load("Main");
        World::Frame(0.02f);
        Build();
        DialogSystem::Open("DialogShop");
        for (int frame = 0; frame < 30; ++frame) Frame();   // it makes its cards meanwhile
        DialogSystem::Get<DialogShop>()->TabSection_Click(ShopSection::DECORS);
        DialogSystem::Close("DialogShop");
    }
    static void Frame() { World::Frame(0.02f, [] { UpdateLayouts(), Screen::Draw(); }); }
};

Figure shop{"a shop of 300 cards on a farm of 1500 objects opens / a frame of 20 ms", 1, [] {
                const FullShop farm;
                double least = 1e9;
                for (int i = 0; i < 10; ++i) {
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
                 for (int i = 0; i < kTimes; ++i) ProjectUtils::AddConsum("coins", 1);
                 return (ProcessorSeconds() - start) / kTimes / 0.02;
             }};

}  // namespace
