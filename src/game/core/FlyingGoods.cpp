#include "game/core/FlyingGoods.h"

#include "game/core/GameFarm.h"

float AnimateReward(const ProjectUtils::Consums& goods, Vec3 position, bool isUI, bool canDropLuckyCoin) {
    if (goods.empty()) return 0;
    if (FlyingGoods::Reward) return FlyingGoods::Reward(goods, position, isUI, canDropLuckyCoin);
    ProjectUtils::AddConsum(goods);
    return 0;
}

ProjectUtils::Consums AnimateReward(const Net::Static::ProductData& product, Vec3 position, bool canDropLuckyCoin) {
    const ProjectUtils::Consums goods = ProjectUtils::GetRewards(MyFarm(), product.Rewards);
    AnimateReward(goods, position, false, canDropLuckyCoin);
    return goods;
}

void LoadProducts(const ProjectUtils::Consums& goods, Object& into) {
    if (FlyingGoods::Load) FlyingGoods::Load(goods, into);
}
