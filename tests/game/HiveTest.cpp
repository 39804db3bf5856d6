#include "FarmTest.h"
#include "game/production/BeeAnimal.h"
#include "game/production/HoneyBushBehaviour.h"
#include "records/Slots.h"

namespace {

struct HiveTest : FarmTest {
    std::shared_ptr<Net::AuthResponse::PlayerSlot> AddWith(const std::string& kind, std::int64_t x, const std::string& product) {
        auto slot = std::make_shared<Net::AuthResponse::PlayerSlot>();
        slot->Bid = Add(kind, x, -16).Id, slot->Id = ++player.Service.IndexId, slot->Pid = product;
        player.Slots.push_back(slot);
        return slot;
    }
    static std::size_t Sitting(const HoneyBushBehaviour& bush) {
        return std::size_t(
            std::count_if(bush.Places.begin(), bush.Places.end(), [](const HoneyBushPlace& place) { return place.Busy; }));
    }
    static std::size_t AtHome() {
        const auto bees = TheGame().BeePlace->AllInChildren<BeeAnimal>();
        return std::size_t(std::count_if(bees.begin(), bees.end(), [](const BeeAnimal* bee) { return bee->IsInHome(); }));
    }
};

}  // namespace

TEST_F(HiveTest, BeesVisitBushesThatBear) {
    const auto honey = AddWith("hive", 50, "honey"), nectar = AddWith("honey_bush", 52, "nectar");
    Open();
    const auto& bush = *BuildingUtils::GetBehaviourByBuildingType<HoneyBushBehaviour>("honey_bush");
    EXPECT_EQ(AtHome(), 3u);
    play.Until("a bee on the bush", [&] { return Sitting(bush) > 0; });

    nectar->Count = 60;
    play.Wait(2);
    EXPECT_EQ(Sitting(bush), 0u);
    play.Until("all at home", [] { return AtHome() == 3; });
    play.Wait(60);
    EXPECT_EQ(AtHome(), 3u) << "a dry bush is not visited";

    nectar->Count = 0;
    play.Until("the next flight", [] { return AtHome() < 3; });
    honey->Count = 6;
    play.Until("all at home", [] { return AtHome() == 3; }, 120);
    play.Wait(60);
    EXPECT_EQ(AtHome(), 3u) << "they stay with their honey";
}
