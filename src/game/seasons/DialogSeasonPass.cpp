#include "base/Lookup.h"
#include "engine/ui/Templates.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ProgressEvents.h"
#include "game/seasons/Seasons.h"
#include "game/seasons/ThemePart.h"
#include "game/shop/MultiStoreManager.h"
#include "game/shop/StoreButton.h"
#include "game/ui/DefaultElement.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/static/Progress.h"
#include "rules/Tickets.h"

using namespace SeasonUtils;

// The window of the season pass: its rewards, and the ways to get it. On a friend's farm the pass is a gift for the friend.
class DialogSeasonPass final : public Dialog {
 public:
    void Awake() override {
        OnClick("BankSeasonTicket", [this] { BuySeasonWithTicket(); });
        for (const auto& [button, pack] : kPacks) Need<StoreButton>(button).Sell(std::string(pack));
    }
    void OnEnable() override {
        EventManager::AddListener<E_SeasonTimerFinished, &DialogSeasonPass::End>(this, WhileShown);
        EventManager::AddListener<E_SeasonPassBuy, &DialogSeasonPass::End>(this, WhileShown);
    }

    void Activate() {
        const bool gift = Session::OnFriendFarm();
        const Farm farm = gift ? FarmOnScreen() : MyFarm();  // the farm of the player who gets the pass
        const auto& joined = farm.player.Season;
        const auto* season = joined ? GetSeasonDataById(farm, joined->Id) : nullptr;
        if (!season) return;
        const bool ticket = !gift && ProjectUtils::GetTotalConsumAmount(TicketUtils::TicketSeasonPass) > 0;
        const auto offers = [&](std::string_view pack) { return !gift && IsPassOnOffer(pack); };
        SetActive("OfferGift", gift);
        SetActive("OfferPass", offers(BANK_DATA_SEASON_PASS) && !ticket);
        SetActive("OfferTicket", offers(BANK_DATA_SEASON_PASS) && ticket);
        SetActive("OfferBonus", offers(BANK_DATA_SEASON_PASS_PLUS_LEVELS));
        SetActive("OfferLevels", offers(BANK_DATA_SEASON_LEVELS));
        SetKey("Title", "season." + season->Id + ".title");
        SetKey("Description", gift                 ? "season.passDescription.gift"
                              : joined->SeasonPass ? "season.passDescription.levelsAdd"
                                                   : "season.passDescription");
        for (const char* offer : {"OfferBonus", "OfferLevels"})
            Need(offer).Need<Label>("Hint").SetKey("seasonPass.levelPlus", {{"count", std::to_string(GetBonusLevel(farm))}});
        ShowRewards(*joined, *season);
        Dress(Host(), season->DesignId);
        Open();
    }

 private:
    static constexpr std::pair<const char*, std::string_view> kPacks[] = {{"BankSeason", BANK_DATA_SEASON_PASS},
                                                                          {"BankSeasonBonus", BANK_DATA_SEASON_PASS_PLUS_LEVELS},
                                                                          {"BankSeasonLevel", BANK_DATA_SEASON_LEVELS},
                                                                          {"BankSeasonGift", BANK_DATA_SEASON_GIFT}};

    void ShowRewards(const Season& joined, const Net::Static::SeasonData& season) {
        const bool many = joined.Stages.size() > 12;
        Object &big = Need("BigRewards"), &small = Need(many ? "ManySmallRewards" : "SmallRewards");
        big.DestroyChildren();
        small.DestroyChildren();
        SetActive("ManySmallRewards", many);
        SetActive("SmallRewards", !many);
        for (const SeasonStage& stage : joined.Stages) {
            if (stage.Xreward.empty()) continue;
            const bool top = Contains(season.ShowBigRewardStage, stage.Level);
            const auto& reward = stage.Xreward.front();
            Object& cell = *Templates::Make(top ? "SeasonPassBig" : "SeasonPassSmall", top ? &big : &small);
            cell.Get<DefaultElement>()->Init(reward, reward.Amount > 1 ? "" : " ");
            const bool reached = stage.Completed && stage.Level <= joined.Stage;
            cell.Need("Sign").SetActive(reached);
            cell.Need("Lock").SetActive(!reached);
        }
    }

    void BuySeasonWithTicket() {
        if (!MultiStoreManager::Instance()->BlockedContent.empty()) return;  // perhaps the player is paying for the pass
        SeasonPassBuyTicket(Need("BankSeasonTicket").WorldPosition(), {});
        Close();
    }

    void End() { Close(); }
};

void OpenSeasonPass() {
    if (auto* dialog = DialogSystem::Get<DialogSeasonPass>()) dialog->Activate();
}

template Component& AddNamed<DialogSeasonPass>(Object&);
