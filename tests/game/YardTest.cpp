#include <filesystem>
#include <fstream>

#include "FarmTest.h"
#include "TempFolder.h"
#include "engine/Files.h"
#include "game/core/Global.h"
#include "game/production/YardAnimal.h"
#include "game/production/YardBehaviour.h"
#include "game/production/YardView.h"
#include "records/Slots.h"

namespace {

struct YardTest : FarmTest {
    YardBehaviour& Make(const std::string& kind, const std::string& product) {
        const std::int64_t id = Add(kind, 50, -16).Id;
        for (int i = 0; i < 5; ++i) {
            auto slot = std::make_shared<Net::AuthResponse::PlayerSlot>();
            slot->Id = ++player.Service.IndexId, slot->Bid = id;
            if (i > 0) slot->Pid = product, slot->StartTime = kNow, slot->Duration = 3600;
            player.Slots.push_back(slot);
        }
        Open();
        return *BuildingUtils::GetBehaviourByBuildingType<YardBehaviour>(kind);
    }
};

}  // namespace

TEST_F(YardTest, AnimalsThatEatWalkAboutAndNeverHideEachOther) {
    std::size_t walked = 0;
    for (const auto& [kind, product] : {std::pair("hen_house", "egg"), {"cow_house", "milk"}, {"sheep_house", "wool"}}) {
        SCOPED_TRACE(kind);
        const auto& animals = Make(kind, product).Animals();
        std::vector<Vec3> began;
        for (const auto& animal : animals) began.push_back(animal->Host().Position());
        for (int second = 0; second < 90; ++second) {
            play.Frames(50);
            for (std::size_t i = 0; i < animals.size(); ++i) {
                walked += animals[i]->IsMoved();
                for (std::size_t j = 0; j < i; ++j)
                    if (!animals[i]->IsMoved() && !animals[j]->IsMoved())
                        EXPECT_GT(std::abs(animals[i]->Host().Position().x - animals[j]->Host().Position().x), 0.3f);
            }
        }
        EXPECT_EQ(animals[0]->Host().Position().xy(), began[0].xy()) << "the hungry one waits";
        player.Builds.clear();
        player.Slots.clear();
    }
    EXPECT_GT(walked, 0u);
}

// A new kind of yard needs only rows in the configuration and a template, no code.
TEST_F(YardTest, ANewKindOfYardNeedsNoCode) {
    namespace fs = std::filesystem;
    static const TempFolder content;  // static, because later tests still use figures that were found there
    const fs::path game(ContentFolder()), mine(content.Path);
    for (const auto& entry : fs::directory_iterator(game))
        if (entry.path().filename() != "templates") fs::create_symlink(entry.path(), mine / entry.path().filename());
    fs::copy(game / "templates", mine / "templates", fs::copy_options::recursive);
    std::ofstream(mine / "templates" / "map" / "goat_house.xml") << R"(<Building picture="no">
        <Point name="yard"><Figure name="goat" animation="cow" state="rest" excluded="yes" active="no"/></Point>
        <YardView YardContent="yard" cells="#. .." cell="1" tool="goat_pail" sound="cow_ingathering" animal="icons/cow"/></Building>)";
    Files::SetContentFolder(mine);
    std::string config = Server::Content(ContentFolder()).Of({}).Text();
    for (const std::string_view more :
         {R"("buildDatas":[{"id": "goat_house", "group": "yard", "width": 3, "height": 3, "produce": ["goat_milk"]},)",
          R"("productDatas":[{"id": "feed_goat", "storage": "barn"}, {"id": "goat_milk", "storage": "barn", "duration": 60,
             "prices": [{"type": "feed_goat", "amount": 1}], "rewards": [{"type": "goat_milk", "min": 1, "max": 1}]},)"}) {
        const std::string_view table = more.substr(0, more.find('[') + 1);
        ASSERT_NE(config.find(table), config.npos) << table;
        config.replace(config.find(table), table.size(), more);
    }
    Global::Instance()->Static = Net::Static::Load(config);
    player.Consums["feed_goat"] = 1;
    Global::Instance()->UpdateTotalConsums();

    YardBehaviour& yard = Make("goat_house", "goat_milk");
    EXPECT_EQ(yard.Cells.All().size(), 3u);
    EXPECT_EQ(yard.Look()->Tool, "goat_pail");
    ASSERT_EQ(yard.Animals().size(), 1u);
    ASSERT_TRUE(yard.Animals()[0]->IsHungry());
    yard.Animals()[0]->RunProduce();
    EXPECT_EQ(player.Slots[0]->Pid, "goat_milk");
    Files::SetContentFolder(ContentFolder());
}
