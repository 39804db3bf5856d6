#include "game/building/BuildsiteBehaviour.h"
#include "game/building/NeedRepairBehaviour.h"
#include "game/building/StorableBehaviour.h"
#include "game/building/StorageBehaviour.h"
#include "game/land/GrassBehaviour.h"
#include "game/land/MyGiftBehaviour.h"
#include "game/land/SellPlateBehaviour.h"
#include "game/land/WildPlantBehaviour.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/DefaultBehaviour.h"
#include "game/mine/BoxChestBehaviour.h"
#include "game/mine/ChestBehaviour.h"
#include "game/production/FieldBehaviour.h"
#include "game/production/FruitTreeBehaviour.h"
#include "game/production/GoldenTreeBehaviour.h"
#include "game/production/HiveBehaviour.h"
#include "game/production/HoneyBushBehaviour.h"
#include "game/production/ProduceBehaviour.h"
#include "game/production/YardBehaviour.h"

namespace {

constexpr BehaviourRow::Class kNone;

// Which class a kind of building gets: by its group and id, first fit. A feature puts its class here; until then its kinds stand
// there with the default behaviour.
constexpr BehaviourRow kBehaviours[] = {
    {"achievs", "", Behaves<DefaultBehaviour>},
    {"catalyst", "", Behaves<DefaultBehaviour>},
    {"cave", "", Behaves<DefaultBehaviour>},
    {"chest", "box_chest", Behaves<BoxChestBehaviour>},
    {"chest", "", Behaves<ChestBehaviour>},
    {"decor", "golden_tree", Behaves<GoldenTreeBehaviour>},
    {"decor", "", Behaves<StorableBehaviour>},
    {"decor_bush", "", Behaves<WildPlantBehaviour>},
    {"decor_fence", "", Behaves<WildPlantBehaviour>},
    {"decor_tree", "", Behaves<WildPlantBehaviour>},
    {"delivery", "", Behaves<DefaultBehaviour>},
    {"fence", "", Behaves<StorableBehaviour>},
    {"flag", "", Behaves<StorableBehaviour>},
    {"flower", "honey_bush", Behaves<HoneyBushBehaviour>},
    {"flower", "", kNone},
    {"fruit_tree", "", Behaves<FruitTreeBehaviour>},
    {"gift", "gift_box_1", Behaves<DefaultBehaviour>},
    {"gift", "my_gift_box", Behaves<MyGiftBehaviour>},
    {"gift", "", kNone},
    {"grass", "", Behaves<GrassBehaviour>},
    {"greenhouse", "", Behaves<DefaultBehaviour>},
    {"hive", "", Behaves<HiveBehaviour>},
    {"lock", "sell_plate", Behaves<SellPlateBehaviour>},
    {"lock", "", kNone},
    {"market", "", Behaves<DefaultBehaviour>},
    {"mine", "", Behaves<DefaultBehaviour>},
    {"orders", "pier", Behaves<DefaultBehaviour>},
    {"orders", "submarine_pier", Behaves<DefaultBehaviour>},
    {"orders", "", kNone},
    {"other", "ad_theater", Behaves<DefaultBehaviour>},
    {"other", "billboard", Behaves<DefaultBehaviour>},
    {"other", "bot_store", Behaves<DefaultBehaviour>},
    {"other", "lighthouse", Behaves<DefaultBehaviour>},
    {"other", "", kNone},
    {"paddler", "", Behaves<DefaultBehaviour>},
    {"produce", "field", Behaves<FieldBehaviour>},
    {"produce", "", Behaves<ProduceBehaviour>},
    {"radio", "", Behaves<DefaultBehaviour>},
    {"repair", "", Behaves<NeedRepairBehaviour>},
    {"site", "", Behaves<BuildsiteBehaviour>},
    {"stone", "", Behaves<WildPlantBehaviour>},
    {"storage", "barn", Behaves<BarnBehaviour>},
    {"storage", "silo", Behaves<WarehouseBehaviour>},
    {"storage", "", kNone},
    {"tunnel", "", Behaves<DefaultBehaviour>},
    {"vegetable", "", Behaves<StorableBehaviour>},
    {"yard", "", Behaves<YardBehaviour>},
    {"", "sprinkle", Behaves<SprinkleBehaviour>},
    {"", "", Behaves<DefaultBehaviour>},
};

}  // namespace

const BehaviourRow::Class& FindBehaviour(std::string_view group, std::string_view id) {
    bool known = false;                    // the group has rows of its own
    for (const BehaviourRow& row : kBehaviours) {
        if (row.group.empty() ? known : row.group != group) continue;
        known = known || !row.group.empty();
        if (row.id.empty() || row.id == id) return row.behaviour;
    }
    return kNone;
}
