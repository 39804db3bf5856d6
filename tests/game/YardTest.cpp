#include "game/production/YardAnimal.h"

#include "FarmTest.h"
#include "game/production/YardBehaviour.h"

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

TEST_F(YardTest, AnimalsThatEatWalkAboutAndKeepApart) {
    for (const auto& [kind, product] : {std::pair("hen_house", "egg"), {"cow_house", "milk"}}) {
        SCOPED_TRACE(kind);
        const auto& animals = Make(kind, product).Animals();
        std::vector<Vec3> began;
        for (const auto& animal : animals) began.push_back(animal->Host().Position());
        std::size_t walked = 0;
        for (int second = 0; second < 90; ++second) {
            play.Frames(50);
            for (std::size_t i = 0; i < animals.size(); ++i) {
                walked += animals[i]->IsMoved();
                for (std::size_t j = 0; j < i; ++j)
                    if (!animals[i]->IsMoved() && !animals[j]->IsMoved())
                        EXPECT_GT((animals[i]->Host().Position() - animals[j]->Host().Position()).xy().Length(), 0.3f);
            }
        }
        EXPECT_GT(walked, 0u);
        EXPECT_EQ(animals[0]->Host().Position().xy(), began[0].xy()) << "the hungry one waits";
        player.Builds.clear();
        player.Slots.clear();
    }
}
