#include "game/adverts/AdTheaterBehaviour.h"
#include "game/building/BuildsiteBehaviour.h"
#include "game/building/NeedRepairBehaviour.h"
#include "game/building/StorageBehaviour.h"
#include "game/friends/FriendGiftBehaviour.h"
#include "game/greenhouse/GreenhouseBehaviour.h"
#include "game/greenhouse/GreenhouseDecorBehaviour.h"
#include "game/land/GrassBehaviour.h"
#include "game/land/MyGiftBehaviour.h"
#include "game/land/SellPlateBehaviour.h"
#include "game/land/SprinkleBehaviour.h"
#include "game/land/WildPlantBehaviour.h"
#include "game/map/BehaviourTable.h"
#include "game/map/DefaultBehaviour.h"
#include "game/map/StorableBehaviour.h"
#include "game/map/ViewAddons.h"
#include "game/market/BotStoreBehaviour.h"
#include "game/market/MyMarketBehaviour.h"
#include "game/market/RadioBehaviour.h"
#include "game/mine/BoxChestBehaviour.h"
#include "game/mine/CaveBehaviour.h"
#include "game/mine/ChestBehaviour.h"
#include "game/mine/MineBehaviour.h"
#include "game/mine/TunnelBehaviour.h"
#include "game/orders/BoatPierBehaviour.h"
#include "game/orders/BoatRentalBehaviour.h"
#include "game/orders/PaddlerBehaviour.h"
#include "game/production/CatalystBehaviour.h"
#include "game/production/FieldBehaviour.h"
#include "game/production/FruitTreeBehaviour.h"
#include "game/production/GoldenTreeBehaviour.h"
#include "game/production/HiveBehaviour.h"
#include "game/production/HoneyBushBehaviour.h"
#include "game/production/ProduceBehaviour.h"
#include "game/production/YardBehaviour.h"
#include "game/progress/DailyRatingBehaviour.h"
#include "game/progress/GuestHouseBehaviour.h"
#include "game/sea/LighthouseBehaviour.h"
#include "game/sea/SubmarinePierBehaviour.h"
#include "game/ui/WindowTable.h"

namespace {

constexpr BehaviourRow::Class kNone;

// The class of each kind of building, by its group and id. The first row that fits counts. Add the classes of new features
// here.
constexpr BehaviourRow kBehaviours[] = {
    {"achievs", "", Behaves<GuestHouseBehaviour>},
    {"catalyst", "", Behaves<CatalystBehaviour>},
    {"cave", "", Behaves<CaveBehaviour>},
    {"chest", "box_chest", Behaves<BoxChestBehaviour>},
    {"chest", "", Behaves<ChestBehaviour>},
    {"decor", "golden_tree", Behaves<GoldenTreeBehaviour>},
    {"decor", "", Behaves<StorableBehaviour>},
    {"decor_bush", "", Behaves<WildPlantBehaviour>},
    {"decor_fence", "", Behaves<WildPlantBehaviour>},
    {"decor_tree", "", Behaves<WildPlantBehaviour>},
    {"delivery", "", Behaves<BoatRentalBehaviour>},
    {"fence", "", Behaves<StorableBehaviour>},
    {"flag", "", Behaves<StorableBehaviour>},
    {"flower", "honey_bush", Behaves<HoneyBushBehaviour>},
    {"flower", "", kNone},
    {"fruit_tree", "", Behaves<FruitTreeBehaviour>},
    {"gift", "gift_box_1", Behaves<FriendGiftBehaviour>},
    {"gift", "my_gift_box", Behaves<MyGiftBehaviour>},
    {"gift", "", kNone},
    {"grass", "", Behaves<GrassBehaviour>},
    {"greenhouse", "", Behaves<GreenhouseBehaviour>},
    {"hive", "", Behaves<HiveBehaviour>},
    {"lock", "sell_plate", Behaves<SellPlateBehaviour>},
    {"lock", "", kNone},
    {"market", "", Behaves<MyMarketBehaviour>},
    {"mine", "", Behaves<MineBehaviour>},
    {"orders", "pier", Behaves<BoatPierBehaviour>},
    {"orders", "submarine_pier", Behaves<SubmarinePierBehaviour>},
    {"orders", "", kNone},
    {"other", "ad_theater", Behaves<AdTheaterBehaviour>},
    {"other", "billboard", Behaves<DailyRatingBehaviour>},
    {"other", "bot_store", Behaves<BotStoreBehaviour>},
    {"other", "lighthouse", Behaves<LighthouseBehaviour>},
    {"other", "", kNone},
    {"paddler", "", Behaves<PaddlerBehaviour>},
    {"produce", "field", Behaves<FieldBehaviour>},
    {"produce", "", Behaves<ProduceBehaviour>},
    {"radio", "", Behaves<RadioBehaviour>},
    {"repair", "", Behaves<NeedRepairBehaviour>},
    {"site", "", Behaves<BuildsiteBehaviour>},
    {"stone", "", Behaves<WildPlantBehaviour>},
    {"storage", "barn", Behaves<BarnBehaviour>},
    {"storage", "silo", Behaves<WarehouseBehaviour>},
    {"storage", "", kNone},
    {"tunnel", "", Behaves<TunnelBehaviour>},
    {"vegetable", "", Behaves<GreenhouseDecorBehaviour>},
    {"yard", "", Behaves<YardBehaviour>},
    {"", "sprinkle", Behaves<SprinkleBehaviour>},
    {"", "", Behaves<DefaultBehaviour>},
};

}  // namespace

// Components that only some kinds of buildings have. Templates in templates/map/ name them. Add those of new features here.
constexpr TemplateClass kAddons[] = {
    Named<class AlertsView>(),     Named<class BillboardView>(),  Named<class CaveView>(),      Named<class ChestView>(),
    Named<class FenceView>(),      Named<class FieldView>(),      Named<class FruitTreeView>(), Named<class GrassView>(),
    Named<class GreenhouseView>(), Named<class GuestHouseView>(), Named<class HiveView>(),      Named<class HoneyBushView>(),
    Named<class InfoView>(),       Named<class LighthouseView>(), Named<class PaddlerView>(),   Named<class PierView>(),
    Named<class ProduceView>(),    Named<class SiteView>(),       Named<class SprinkleView>(),  Named<class TheaterView>(),
    Named<class TunnelView>(),     Named<class YardView>(),
};

std::span<const TemplateClass> ViewAddonClasses() { return kAddons; }

const BehaviourRow::Class& FindBehaviour(std::string_view group, std::string_view id) {
    bool known = false;  // the group has rows of its own
    for (const BehaviourRow& row : kBehaviours) {
        if (row.group.empty() ? known : row.group != group) continue;
        known = known || !row.group.empty();
        if (row.id.empty() || row.id == id) return row.behaviour;
    }
    return kNone;
}
