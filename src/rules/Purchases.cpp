#include "rules/Purchases.h"

#include <algorithm>

#include "base/Lookup.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"
#include "rules/Buffs.h"
#include "rules/Cave.h"
#include "rules/Constants.h"
#include "rules/Days.h"
#include "rules/LuckyCoin.h"
#include "rules/Rewards.h"
#include "rules/Sales.h"
#include "rules/Seasons.h"

namespace {

using namespace Net::Static;

template <class Row>
const Row* OfPlatform(const std::vector<Row>& rows) {
    return FindBy(rows, &Row::Platform, Purchases::Platform);
}

template <class Article>
std::string StoreIdOf(const Article& article, const std::string& otherwise) {
    const auto* price = OfPlatform(article.Prices);
    if (!price) return "";
    return price->StoreId.find_first_not_of(' ') == std::string::npos ? otherwise : price->StoreId;
}

const SaleData* FindSale(const Farm& farm, std::string_view storeId) {
    for (const SaleData& sale : farm.config.SaleDatas)
        if (SaleUtils::GetStoreId(sale) == storeId) return &sale;
    return nullptr;
}

constexpr std::string_view kPiggyBank = "piggybank_";
const PiggyBankData* FindPiggyBank(const Farm& farm, std::string_view storeId) {
    if (!storeId.starts_with(kPiggyBank)) return nullptr;
    for (const PiggyBankData& bank : farm.config.PiggyBankDatas)
        if (bank.BankId == storeId.substr(kPiggyBank.size())) return &bank;
    return nullptr;
}

bool IsForOwnSeason(std::string_view storeId) {
    using namespace SeasonUtils;
    return storeId == BANK_DATA_SEASON_PASS || storeId == BANK_DATA_SEASON_PASS_PLUS_LEVELS || storeId == BANK_DATA_SEASON_LEVELS;
}

// Records the price for UsualPayment.
void NotePrice(OwnFarm& farm, const BankData& pack) {
    constexpr std::size_t kKept = 5;
    const auto* price = Purchases::PriceOf(pack);
    if (!price) return;
    auto& last = farm.player.Service.LastBankPurchases;
    last.push_back(double(price->Amount));
    if (last.size() > kKept) last.erase(last.begin());
}

std::vector<Consum> DeliverPack(OwnFarm& farm, const BankData& pack, bool withCoin) {
    const auto goods = Purchases::GoodsOf(farm, pack, withCoin);
    if (!goods.empty()) NotePrice(farm, pack);
    if (withCoin && (pack.Type == "coins" || pack.Type == "ruby")) LuckyCoinUtils::Remove(farm);
    if (pack.Id.starts_with("pack")) ++farm.player.Service.BankPurchases[SaleUtils::GetStoreId(pack)];
    return goods;
}

std::vector<Consum> DeliverSale(OwnFarm& farm, const SaleData& sale) {
    if (const std::string entry = "sale;" + sale.Id; !Contains(farm.player.Oneoff, entry)) farm.player.Oneoff.push_back(entry);
    SaleUtils::MarkAsBought(farm, sale);
    auto goods = sale.Items;
    for (Consum& good : goods)
        if (good.Type == "coins") good.Amount = ProjectUtils::GetCoinsWithCoinsMultiplierPerLevel(farm, good.Amount);
    return goods;
}

// Gives at least CapacityMin rubies, also if the piggy bank was replaced or left before the payment arrived.
std::vector<Consum> DeliverPiggyBank(OwnFarm& farm, const PiggyBankData& bank) {
    auto& current = farm.player.PiggyBank->Current;
    const std::int64_t rubies = std::max(bank.CapacityMin, current ? current->Amount : 0);
    current.reset();
    return {{"ruby", rubies}};
}

}  // namespace

std::string SaleUtils::GetStoreId(const BankData& pack) { return StoreIdOf(pack, pack.ProductId); }
std::string SaleUtils::GetStoreId(const SaleData& sale) { return StoreIdOf(sale, sale.StoreId); }

namespace Purchases {

const BankDataPrice* PriceOf(const BankData& pack) { return OfPlatform(pack.Prices); }
const SaleDataPrice* PriceOf(const SaleData& sale) { return OfPlatform(sale.Prices); }
const Product* ProductOf(const BankData& pack) { return OfPlatform(pack.Products); }

std::vector<Consum> GoodsOf(const Farm& farm, const BankData& pack, bool withCoin) {
    const double factor = withCoin ? LuckyCoinUtils::CoinOf(farm).Value : 1;
    std::vector<Consum> goods;
    for (const Product& product : pack.Products) {
        if (product.Platform != Platform) continue;
        Consum main{product.Type, product.Amount};
        if (main.Type == "coins")
            main.Amount = ProjectUtils::GetCoinsWithCoinsMultiplierPerLevel(farm, main.Amount, factor);
        else if (main.Type == "ruby" && withCoin)
            main.Amount = ProjectUtils::GetRubyWithLuckyCoinMultiplier(main.Amount, factor);
        goods.push_back(main);
        goods.insert(goods.end(), product.Rewards.begin(), product.Rewards.end());
    }
    return goods;
}

double UsualPayment(const Farm& farm) {
    auto last = farm.player.Service.LastBankPurchases;
    if (last.empty()) return 0;
    std::ranges::sort(last);
    return (last[(last.size() - 1) / 2] + last[last.size() / 2]) / 2;
}

bool MayDeliver(const Farm& farm, std::string_view storeId) {
    if (IsForOwnSeason(storeId)) return SeasonUtils::MayTakePass(farm, storeId);
    if (storeId == "cave") return !CaveUtils::IsActive(farm, CaveUtils::kHard);
    const auto* pack = farm.config.FindBank(storeId);
    if (pack && pack->Type == "noads") return !BuffUtils::ExistPlayerAdsBuff(farm);
    return pack || FindPiggyBank(farm, storeId) || FindSale(farm, storeId);
}

Outcome Deliver(OwnFarm& farm, std::string_view storeId, bool withCoin) {
    Outcome outcome;
    const auto bring = [&outcome](const std::vector<Consum>& goods) {
        outcome.Gained.insert(outcome.Gained.end(), goods.begin(), goods.end());
    };
    const auto* pack = farm.config.FindBank(storeId);
    if (pack) bring(DeliverPack(farm, *pack, withCoin));
    if (const auto* bank = FindPiggyBank(farm, storeId)) bring(DeliverPiggyBank(farm, *bank));
    // An offer whose id begins with "sale" can also have a row in the bank's table. Then the buyer gets the contents of both.
    const auto* sale = !pack || storeId.starts_with("sale") ? FindSale(farm, storeId) : nullptr;
    if (sale) bring(DeliverSale(farm, *sale));
    if (storeId == "cave") {
        ProjectUtils::SetPlayerCustomLong(farm, CaveUtils::kHard.Started, ProjectUtils::GetDayBegin(farm.now));
        ProjectUtils::SetPlayerCustomLong(farm, Custom::CaveRewardTimer, 0);
    }
    if (IsForOwnSeason(storeId)) SeasonUtils::TakePass(farm, storeId);
    farm.player.Paying = true;
    // A purchase removes a lucky coin that hasn't been activated.
    if (LuckyCoinUtils::IsAvaliable(farm) && !LuckyCoinUtils::IsActivated(farm)) LuckyCoinUtils::Remove(farm);
    return outcome;
}

}  // namespace Purchases
