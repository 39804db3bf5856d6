#include "FarmContent.h"
#include "PlayedTest.h"
#include "app/InsideServer.h"
#include "engine/Files.h"
#include "engine/Http.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/GoTo.h"
#include "game/core/Inventory.h"
#include "game/core/Session.h"
#include "game/map/Act.h"
#include "game/map/BuildingUtils.h"
#include "game/map/Game.h"
#include "game/net/Operation.h"
#include "game/production/BuffUtils.h"
#include "game/production/SlotUtils.h"
#include "game/shop/DialogBuyItem.h"
#include "game/shop/MultiStoreManager.h"
#include "game/shop/WebStore.h"
#include "game/ui/DialogSystem.h"
#include "platform/AppStoreClient.h"
#include "records/Shop.h"
#include "records/Social.h"
#include "records/requests/Shop.h"
#include "rules/Buffs.h"
#include "rules/Cave.h"
#include "rules/LuckyCoin.h"
#include "rules/PiggyBank.h"
#include "rules/Purchases.h"
#include "rules/Rewards.h"

namespace {

// What is lost when the game reports a payment to the server: the payment never arrives, or only the server's answer is lost.
enum class Lost { Nothing, Payment, Answer };

// The connection to the server. Shared, because threads may still use it after the end of the test.
struct Line {
    std::atomic<Lost> lost = Lost::Nothing;          // of the next payment
    std::atomic<bool> hasLost = false;               // that payment or its answer
    std::atomic<bool> storeAnswers = true;           // when the game asks for the store's goods
    std::atomic<bool> hasNoStore = false;            // like a server that sells nothing
    std::atomic<const char*> losesNext = "nothing";  // the next request to the store with this name gets no answer
    std::atomic<int> payments = 0;

    HttpAnswer Answer(GameServer& server, const HttpRequest& request) {
        if (hasNoStore && request.Url.find("/store/") != request.Url.npos) return {.Status = 404};
        if (!storeAnswers && request.Url.ends_with("catalogue")) return {};
        if (request.Url.ends_with(losesNext.load())) {
            losesNext = "nothing";
            return {};
        }
        bool payment = false;
        for (const auto& [name, value] : request.Fields) payment = payment || value.find("payments.payment_an") != value.npos;
        const Lost now = payment ? lost.exchange(Lost::Nothing) : Lost::Nothing;
        if (payment && now == Lost::Nothing) ++payments;
        if (now != Lost::Payment) {
            HttpAnswer answer = AnswerInside(server, request);
            if (now == Lost::Nothing) return answer;
        }
        hasLost = true;
        return {};
    }
};

struct PurchaseTest : PlayedTest {
    explicit PurchaseTest(const std::string& secondsWithoutAdverts = "2592000") {
        content.Change("luckyCoinDatas", R"("minSessionStartTimer": 120, "maxSessionStartTimer": 480)",
                       R"("minSessionStartTimer": 0, "maxSessionStartTimer": 0)");
        content.Change("piggyBankDatas", R"("harvest_crops": 1)", R"("harvest_crops": 50)");
        content.Change("buffDatas", R"("duration": 2592000)", R"("duration": )" + secondsWithoutAdverts);
        OpenServer(0, content.Path);
        Http::AnswerInside(
            kInside, [line = line, &server = server](const HttpRequest& request) { return line->Answer(*server, request); });
        EnterFarm();
    }

    void Buy(const std::string& id) { MultiStoreManager::Instance()->TryBuy(id, {}); }
    void HarvestAll() {
        for (Building* field : BuildingUtils::GetBuildingsByType("field")) SlotUtils::Collect(field->FirstSlot(), *field);
    }
    // Pays in the store without telling the server, as if the game had been closed right after the payment.
    void PayWithoutTheServer(const std::string& id) {
        bool paid = false;
        AppStoreClient::Buy(*MultiStoreManager::Instance(), {.Id = id}, "", [&](const auto& purchase) { paid = bool(purchase); });
        Until("the payment", [&] { return paid; });
    }
    static bool IsBuying() { return !MultiStoreManager::Instance()->BlockedContent.empty(); }

    std::shared_ptr<Line> line = std::make_shared<Line>();
    FarmContent content{{.Level = 12,
                         .Consums = {{"coins", 10}, {"ruby", 5}},
                         .Custom = {{"luckyCoinTimer", 1}},
                         .Builds = {{46, -18, "cave"}, {52, -12, "field", "wheat", 0}, {55, -12, "field", "wheat", 0}}}};
};

struct ShortAdvertFreeTest : PurchaseTest {
    ShortAdvertFreeTest() : PurchaseTest("25") {}
};

}  // namespace

TEST_F(PurchaseTest, PaidGoodsArriveExactlyOnceWhateverIsLost) {
    for (const Lost what : {Lost::Nothing, Lost::Payment, Lost::Answer}) {
        SCOPED_TRACE(int(what));
        const std::int64_t before = Amount("ruby");
        line->payments = 0, line->hasLost = false, line->lost = what;
        Buy("ruby_2");
        if (what == Lost::Nothing) {
            Until("the goods", [] { return !IsBuying(); });
        } else {
            Until("a lost payment or answer", [&] { return bool(line->hasLost); });
            Reopen();
            Until("farm");
            Until("the payment", [&] { return line->payments > 0; });
        }
        ExpectTheServerAgrees();
        EXPECT_EQ(Amount("ruby"), before + 100);
    }
    Reopen();
    Until("farm");
    Wait(2);
    EXPECT_EQ(Amount("ruby"), 305) << "nothing is left to deliver";
}

TEST_F(PurchaseTest, TheWindowStaysOpenWhileThePurchaseIsUnderWay) {
    GoTo::NoAdverts({});
    Wait(1);
    line->lost = Lost::Payment;
    Tap("ButtonBuy1");
    Until("the payment", IsBuying, 1);
    Tap("ButtonClose");
    EXPECT_TRUE(DialogSystem::IsOpen("DialogNoAds"));
    Until("the end of the purchase", [] { return !IsBuying(); }, 20);
    Wait(1);
    EXPECT_FALSE(DialogSystem::IsOpen("DialogNoAds"));
}

TEST_F(PurchaseTest, AfterALostConnectionPaidGoodsArriveWithoutARestart) {
    for (const Lost what : {Lost::Payment, Lost::Answer}) {
        const std::int64_t before = Amount("ruby");
        line->lost = what;
        Buy("ruby_2");
        Until("the goods", [&] { return Amount("ruby") == before + 100; });
        Wait(12);
        EXPECT_EQ(Amount("ruby"), before + 100);
    }
}

TEST_F(PurchaseTest, TheSamePackCanBeBoughtAgainWhenTheStoreMissedARequest) {
    std::int64_t rubies = 5;
    for (const char* lost : {"buy", "confirm", "nothing"}) {
        line->losesNext = lost;
        Buy("ruby_2");
        Until("the goods", [] { return !IsBuying(); });
        EXPECT_EQ(Amount("ruby"), rubies += 100) << lost;
        Wait(10);
    }
}

TEST_F(PurchaseTest, TheStoreIsAskedForEarlierPaymentsUntilItAnswers) {
    PayWithoutTheServer("ruby_2");
    line->losesNext = "pending";
    Reopen();
    Until("farm");
    Until("the goods", [] { return Amount("ruby") == 105; }, 10);
}

TEST_F(PurchaseTest, NothingIsForSaleWhereThereIsNoStore) {
    line->hasNoStore = true;
    Operations::Restart();
    Until("farm");
    Wait(2);
    EXPECT_FALSE(MultiStoreManager::Instance()->IsInited()) << "though there was a store before";
    HarvestAll();
    Wait(5);
    EXPECT_FALSE(Sees("Pig"));
    EXPECT_FALSE(DialogSystem::IsOpen("DialogLuckyCoin"));
    DialogBuyItem::Ask({{"ruby", 1}}, {});
    EXPECT_EQ(TextOf("BtnBuy"), "Close") << "rubies can't be bought here";
}

TEST_F(PurchaseTest, ASecondRentOfTheCaveWaitsAndThePlayerIsToldOnce) {
    DialogSystem::Open("DialogCave");
    Wait(1);
    EXPECT_EQ(TextOf("HardPrice"), "$4.99");
    Tap("HardPrice");
    Until("the rent", [] { return !IsBuying(); });
    EXPECT_TRUE(CaveUtils::IsActive(MyFarm(), CaveUtils::kHard));
    EXPECT_FALSE(Purchases::MayDeliver(MyFarm(), "cave")) << "another payment waits until it is over";

    PayWithoutTheServer("cave");
    for (const bool isTold : {true, false}) {
        Reopen();
        Until("farm");
        Wait(2);
        EXPECT_EQ(Sees("Your payment is safe. The goods follow as soon as they can."), isTold) << "once, not at each start";
    }
}

TEST_F(PurchaseTest, AStoreThatDidNotAnswerAtTheStartOpensLater) {
    line->storeAnswers = false;
    Reopen();
    Until("farm");
    DialogSystem::Open("DialogCave");
    Wait(1);
    EXPECT_FALSE(Sees("HardPrice"));
    line->storeAnswers = true;
    Until("HardPrice");
}

TEST_F(PurchaseTest, NewPricesAreShownAfterANewLogin) {
    EXPECT_EQ(MultiStoreManager::Instance()->GetPrice("ruby_1"), "$0.99");
    content.Change("bankDatas", R"("ruby_1", "prices": [{"platform": "android", "amount": 1)",
                   R"("ruby_1", "prices": [{"platform": "web", "amount": 9}, {"platform": "android", "amount": 4)");
    content.Change("bankDatas", R"("type": "noads", "order": 2)", R"("type": "noads", "order": 3)");
    OpenServer(0, content.Path);
    Operations::Restart();
    Until("farm");
    Until("the price", [] { return MultiStoreManager::Instance()->GetPrice("ruby_1") == "$3.99"; });
    Tap("ButtonBuyHard");
    Tap("ButtonNoAds");
    Until("ButtonBuy1");
    EXPECT_FALSE(Sees("ButtonBuy2")) << "this pack is no longer sold";
}

TEST_F(PurchaseTest, TheOfferWithoutAdvertsDisappearsOnceItIsBought) {
    std::vector<bool> answers;
    const auto note = [&](bool bought) { answers.push_back(bought); };
    GoTo::NoAdverts(note);
    Tap("DialogNoAds/ButtonClose");
    Wait(1);
    EXPECT_EQ(answers, std::vector{false});
    Tap("ButtonBuyHard");
    Tap("ButtonNoAds");
    Tap("ButtonBuy2");
    Until("the pack", [] { return !IsBuying(); });
    Wait(1);
    EXPECT_EQ(Amount("ruby"), 205);
    EXPECT_TRUE(BuffUtils::ExistPlayerAdsBuff(MyFarm()));
    Tap("ButtonBuyHard");
    Wait(1);
    EXPECT_FALSE(Sees("ButtonNoAds"));

    EXPECT_TRUE(BuffUtils::ExistPlayerBuffs());
    std::string& kind = Player().Buffs.at(0)->BuffInfoId;
    const std::string known = std::exchange(kind, "withdrawn");
    EXPECT_FALSE(BuffUtils::ExistPlayerBuffs()) << "its sign would lead to an empty list";
    kind = known;
}

TEST_F(PurchaseTest, ThePigCanBeBoughtOnceItIsFull) {
    Tap("Pig");
    Wait(1);
    EXPECT_EQ(TextOf("ButtonBuy"), "Break it for $2.99");
    EXPECT_FALSE(CanTouch("DialogPiggyBank/ButtonBuy")) << "it is still empty";
    Tap("DialogPiggyBank/ButtonClose");
    Wait(1);
    Buy("ruby_1");
    Until("the rubies", [] { return !IsBuying(); });
    EXPECT_FALSE(Player().Sales->LuckyCoin.IsAvailable) << "a purchase before the coin was spun ends the coin's offer";
    HarvestAll();
    Until("the rubies", [] { return Player().PiggyBank->Current->Amount == 100; });
    ExpectTheServerAgrees();
    Tap("Pig");
    Tap("ButtonBuy");
    Until("the rubies", [] { return !IsBuying(); });
    EXPECT_EQ(Amount("ruby"), 135);
    Until("the next one", [] { return Player().PiggyBank->Current.has_value(); });
    EXPECT_EQ(Player().PiggyBank->Current->Amount, 0);
}

TEST_F(PurchaseTest, APigThatExpiresDuringAVisitIsFollowedByTheNext) {
    Visit(Player().Friends->Active.begin()->first);
    auto& pig = *Player().PiggyBank->Current;
    pig.Expire = pig.Cooldown = {1, 1};
    Wait(2);
    Tap("ButtonHome");
    Until("the next one", [] { return PiggyBankUtils::StateOf(MyFarm()) == PiggyBankState::Active; });
}

TEST_F(ShortAdvertFreeTest, TheTimeWithoutAdvertsEndsOnTheServerTooDuringAVisit) {
    Buy("noads_1");
    Until("the time without adverts", [] { return !IsBuying() && Player().Buffs.size() == 1; });
    Visit(Player().Friends->Active.begin()->first);
    Wait(30);
    Tap("ButtonHome");
    Until("the end of the time without adverts", [] { return Player().Buffs.empty(); });
}

TEST_F(PurchaseTest, ALuckyCoinMultipliesTheNextPackOfRubies) {
    Wait(1);
    HarvestAll();
    Tap("ButtonSpin");
    Tap("Button_ruby");
    Wait(1);
    const double value = Player().Sales->LuckyCoin.Value;
    const std::int64_t more = ProjectUtils::GetRubyWithLuckyCoinMultiplier(180, value);
    EXPECT_EQ(TextOf("ruby_3/Amount"), std::to_string(more));
    EXPECT_EQ(TextOf("pack_ruby_builder/Amount"), "380") << "the coin doesn't multiply packs with other goods";
    if (!CanTouch("ruby_3/ButtonBuy")) Tap("DialogBank/ButtonBack");
    Tap("ruby_3/ButtonBuy");
    Until("the rubies", [] { return !IsBuying(); });
    EXPECT_EQ(Amount("ruby"), 5 + more);
    Wait(1);
    EXPECT_EQ(TextOf("ruby_3/Amount"), "180") << "the coin counts once";
}

TEST_F(PurchaseTest, ALuckyCoinThatIsStillFlyingAtANewLevelCanBeSpun) {
    ProjectUtils::AddAnimatedConsum({"lucky_coin", 1}, 60);
    ProjectUtils::AnimatedConsumAllToConsum();
    Until("ButtonSpin");
    EXPECT_FALSE(Player().Consums.contains("lucky_coin"));
}

TEST_F(PurchaseTest, ANewLuckyCoinComesThoughTheGameIsNeverClosed) {
    Buy("ruby_2");  // loses the first coin, which was not spun
    Until("the goods", [] { return !IsBuying(); });
    Wait(2);
    SkipTime(3 * 86400);
    Until("a new coin", [] { return LuckyCoinUtils::StateOf(MyFarm()) == LuckyCoinUtils::LuckyCoinState::Enable; }, 10);
    Wait(1);
    HarvestAll();
    Until("ButtonSpin");
}

struct PaidPigTest : PurchaseTest, testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(, PaidPigTest, testing::Bool(),
                         [](const auto& isRunning) { return isRunning.param ? "WhileTheGameRuns" : "WhileTheGameIsClosed"; });

TEST_P(PaidPigTest, ThePlayerGetsTheRubiesThoughThePigHasExpired) {
    constexpr std::int64_t kUntilExpired = 5 * 86400;
    HarvestAll();
    Until("the rubies", [] { return Player().PiggyBank->Current->Amount == 100; });
    Act(Requests::PiggyBankSetLock{true});
    PayWithoutTheServer("piggybank_pig_small");
    UntilAnswered();
    if (!GetParam()) {
        server->SkipTime(kUntilExpired);
    } else {
        SkipTime(kUntilExpired);
        Until("the next one", [] { return PiggyBankUtils::StateOf(MyFarm()) == PiggyBankState::Active; });
    }
    Reopen();
    Until("farm");
    Until("the rubies", [] { return Amount("ruby") > 5; });
    EXPECT_EQ(Amount("ruby"), 105);
}

TEST_F(PurchaseTest, ThePigIsBackWhenTheGameWasClosedBeforeThePayment) {
    Files::Write(Files::Data("store.json"), "{}");
    HarvestAll();
    Until("the rubies", [] { return Player().PiggyBank->Current->Amount == 100; });
    Tap("Pig");
    Tap("DialogPiggyBank/ButtonBuy");
    Until("the question", [&] { return CanTouch("ButtonPay"); });
    Reopen();
    Until("farm");
    Until("Pig", 5);
}

TEST_F(PurchaseTest, ThePigsWindowStaysOpenWhenAnotherPurchaseArrives) {
    Tap("Pig");
    Buy("ruby_2");
    Until("the goods", [] { return !IsBuying(); });
    Wait(1);
    EXPECT_TRUE(DialogSystem::IsOpen("DialogPiggyBank"));
}

TEST_F(PurchaseTest, ALuckyCoinMultipliesOnlyOneOfSeveralPayments) {
    Wait(1);
    HarvestAll();
    Tap("ButtonSpin");
    Until("Button_ruby");
    const double value = Player().Sales->LuckyCoin.Value;
    PayWithoutTheServer("ruby_2");
    PayWithoutTheServer("ruby_3");
    Reopen([&] { server->SkipTime(2 * 86400); });
    Until("farm");
    Until("the rubies", [] { return Amount("ruby") > 5 + 100 + 180; });
    Wait(2);
    const std::int64_t first = ProjectUtils::GetRubyWithLuckyCoinMultiplier(100, value),
                       second = ProjectUtils::GetRubyWithLuckyCoinMultiplier(180, value);
    EXPECT_TRUE(Amount("ruby") == 5 + first + 180 || Amount("ruby") == 5 + 100 + second) << Amount("ruby");
}

TEST_F(PurchaseTest, APlayerWhoCancelsPaysNothingAndMayBuyAgain) {
    Files::Write(Files::Data("store.json"), "{}");
    Tap("ButtonBuyHard");
    for (const std::string answer : {"ButtonCancel", "Escape", "ButtonPay"}) {
        Tap("ruby_3/ButtonBuy");
        Wait(1);
        EXPECT_FALSE(CanTouch("ruby_2/ButtonBuy")) << "only one purchase at a time";
        answer == "Escape" ? Key(answer) : Tap(answer);
        Until("the end of the purchase", [] { return !IsBuying(); });
        EXPECT_EQ(Amount("ruby"), answer == "ButtonPay" ? 185 : 5);
    }
}

TEST_F(PurchaseTest, TheQuestionToPaySurvivesAChangeOfTheFarm) {
    Files::Write(Files::Data("store.json"), "{}");
    Game::Here()->GotoFriend(Player().Friends->Active.begin()->first);
    Buy("ruby_2");
    Until("the friend's farm", [&] { return Session::OnFriendFarm() && Sees("ButtonHome"); });
    Tap("ButtonPay");
    Until("the rubies", [] { return !IsBuying(); });
    EXPECT_EQ(Amount("ruby"), 105);
}

TEST_F(PurchaseTest, AWebPageCannotDeliverPurchasesItself) {
    struct Page {
        const char *name, *catalogue, *price, *purchase;
    };
    const Page pages[] = {
        {"ya", R"([{"id": "ruby_1", "priceValue": "49.5", "priceCurrencyCode": "YAN"}])", "49.5 YAN",
         R"({"productID": "ruby_1"})"},
        {"fb", R"([{"productID": "ruby_1", "priceAmount": 0.99, "priceCurrencyCode": "USD"}])", "0.99 USD",
         R"({"productID": "1", "developerPayload": "ruby_1", "signedRequest": "s"})"},
        {"connector", R"([{"productId": "ruby_1", "price": "3", "currency": "EUR", "textPrice": "three"}])", "three",
         R"({"product": {"productId": "ruby_1"}, "purchase": {"paymentId": "7"}})"},
        {"ok", "", "1 OK", R"({"productID": "ruby_1"})"},
    };
    auto& manager = *MultiStoreManager::Instance();
    for (const Page& page : pages) {
        SCOPED_TRACE(page.name);
        manager.SellBy(std::make_unique<WebStore>(page.name));
        manager.Store()->Init(page.catalogue);
        EXPECT_EQ(manager.GetPrice("ruby_1"), page.price);
        for (const char* told : {"ruby_1", page.purchase}) {  // not a payment, and one that the server can't check
            Buy("ruby_1");
            EXPECT_TRUE(IsBuying());
            manager.Store()->TryBuyComplete(told);
            Until("the refusal", [] { return !IsBuying(); });
        }
        EXPECT_EQ(Amount("ruby"), 5);
        manager.Store()->Init("[]");
        EXPECT_EQ(manager.IsInited(), !*page.catalogue) << "an empty catalogue closes the store";
    }
    Visit(MakeFriend());
    Buy("ruby_1");
    manager.Store()->TryBuyComplete(pages[3].purchase);
    Until("the refusal", [] { return !IsBuying(); });
    EXPECT_EQ(Amount("ruby"), 5) << "the server is asked during a visit, too";
}
