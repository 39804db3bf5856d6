#include "game/core/FlyingGoods.h"

#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "records/static/Farm.h"

float AnimateReward(const Consums& goods, Vec3 position, bool isUI, bool canDropLuckyCoin) {
    if (goods.empty()) return 0;
    if (FlyingGoods::Reward) return FlyingGoods::Reward(goods, position, isUI, canDropLuckyCoin);
    ProjectUtils::AddConsum(goods);
    return 0;
}

float AnimateProductReward(std::string_view product, std::int64_t amount, Vec3 position, bool isUI, bool canDropLuckyCoin) {
    return AnimateReward({{std::string(product), amount}}, position, isUI, canDropLuckyCoin);
}

Consums AnimateRewardsOf(const Net::Static::ProductData& product, Vec3 position, bool canDropLuckyCoin) {
    Consums goods = ProjectUtils::GetRewards(MyFarm(), product.Rewards);
    AnimateReward(goods, position, false, canDropLuckyCoin);
    return goods;
}

void LoadProducts(const Consums& goods, Object& into, Callback<> end) {
    if (goods.empty()) return;
    if (FlyingGoods::Load)
        FlyingGoods::Load(goods, into, std::move(end));
    else
        end();
}
