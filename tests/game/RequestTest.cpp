#include "GameTest.h"
#include "ScriptedServer.h"
#include "game/core/ErrorWindows.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/map/Act.h"
#include "game/net/Operation.h"
#include "game/net/OperationManager.h"
#include "game/net/PlayerUtils.h"
#include "game/net/PortPing.h"
#include "game/net/RequestManager.h"
#include "records/requests/Buildings.h"
#include "records/requests/Player.h"
#include "records/requests/Production.h"

namespace {

struct RequestTest : GameTest {
    RequestTest() {
        ErrorWindows::NetworkLost = [this] { windows += "lost "; };
        ErrorWindows::NetworkFound = [this] { windows += "found "; };
        ErrorWindows::Error = [this](auto&) { windows += "error "; };
        ErrorWindows::Fatal = [this](auto&, auto&, std::int32_t code, auto) { windows += "fatal " + std::to_string(code) + " "; };
        Global::Instance()->Init();
    }
    ~RequestTest() override {
        ErrorWindows::NetworkLost = ErrorWindows::NetworkFound = {};
        ErrorWindows::Error = {};
        ErrorWindows::Fatal = {};
    }
    // Sends a request and adds its outcome to `outcome`, marked with this letter.
    void Send(char letter, bool atOnce = false) {
        Callback<const std::string&> done = [this, letter](const std::string& reply) { outcome += letter + ("+" + reply) + " "; };
        Failure failed = [this, letter](const OpError* error) { outcome += letter + ("-" + std::to_string(error->Code)) + " "; };
        if (atOnce)
            Operations::Send(Operations::OutgoingOf(Requests::PlayerGetMyGift{}), done, failed);
        else
            Operations::Send(Operations::OutgoingOf(Requests::PlayerLevelUp{}), done, failed);
    }
    void Settle() {
        ASSERT_TRUE(PassUntil([] { return RequestManager::Instance()->IsIdle(); })) << log;
    }

    std::string outcome, windows;
};

struct Question {
    static constexpr Requests::Method kMethod{.Code = "question"};
    using Reply = std::int64_t;
    friend void Describe(auto&, Question&) {}
};
struct Deed : Question {
    Outcome Do(OwnFarm&, const Reply&) const { return {}; }
    friend void Describe(auto&, Deed&) {}
};

}  // namespace

TEST_F(RequestTest, PacksWhatIsDoneTogether) {
    ScriptedServer server([](auto& pack) { return R"({"response":{"n":)" + std::to_string(pack.Pack.size()) + "}}"; });
    Send('a'), Send('b'), Send('c');
    Pass(0.5);
    Send('d'), Send('e', true), Send('f');
    Settle();
    EXPECT_EQ(outcome, R"(a+{"n":3} b+{"n":3} c+{"n":3} d+{"n":2} e+{"n":2} f+{"n":1} )");
    ASSERT_EQ(server.Packs.size(), 3u);
    Requests::OpData head;
    FromJson(server.Packs[1].Pack[1].Text, head);
    EXPECT_EQ(head.Method + std::to_string(head.Cid), "player.getMyGift2");
    EXPECT_EQ(server.Packs[2].Rid, server.Packs[0].Rid + 2);
}

TEST_F(RequestTest, EachCallerGetsTheOutcomeOfItsOwnRequest) {
    struct Case {
        const char *why, *reply, *outcome, *windows;
    };
    constexpr Case kCases[] = {
        {"one refused, one not run", R"({"response":5,"error":{"code":139,"cid":2,"undone":[3],"data":{"x":1}}})",
         "b-139 c-2 a+5 d+5 ", ""},
        {"an unexpected refusal", R"({"error":{"code":100,"cid":1,"undone":[2,3,4]}})", "a-100 b-2 c-2 d-2 ", "fatal 100 "},
        {"an error of an unknown request", R"({"error":{"code":139,"cid":9,"undone":[]}})", "a+ b+ c+ d+ ", ""},
        {"it is unknown what was done", R"({"error":{"code":139,"cid":1}})", "a-139 b-0 c-0 d-0 ", "fatal 0 "},
        {"a bare text", R"({"error":"broken"})", "a-0 b-0 c-0 d-0 ", "fatal 0 "},
        {"a record as a text", R"({"error":"{\"code\":139,\"cid\":2,\"undone\":[]}"})", "b-139 a+ c+ d+ ", ""},
        {"a refusal inside the response", R"({"response":{"code":139}})", "a-139 b-139 c-139 d-139 ", "error error error error "},
        {"no reply at all", "", "a-0 b-0 c-0 d-0 ", "fatal 0 "},
        {"no JSON", "<html>", "a-0 b-0 c-0 d-0 ", "fatal 0 "},
        {"a wrong status", "!400", "a-0 b-0 c-0 d-0 ", "fatal 0 "},
        {"an empty record", "{}", "a+ b+ c+ d+ ", ""},
    };
    for (const Case& one : kCases) {
        SCOPED_TRACE(one.why);
        outcome.clear(), windows.clear();
        Global::Instance()->IsNeedReset = false;
        ScriptedServer server([&](auto&) { return one.reply; });
        Send('a'), Send('b'), Send('c'), Send('d');
        Settle();
        EXPECT_EQ(outcome, one.outcome);
        EXPECT_EQ(windows, one.windows);
    }
}

TEST_F(RequestTest, ARefusedDeletionOfTheAccountIsExplainedAndTheGameGoesOn) {
    ScriptedServer server([](auto&) { return R"({"error":{"code":80,"cid":1,"undone":[]}})"; });
    PlayerUtils::NullMe({}, {});
    Settle();
    EXPECT_EQ(windows, "error ");
}

TEST_F(RequestTest, ATypedReplyReachesItsCaller) {
    const char* replies[] = {"7", "8", "\"many\""};
    ScriptedServer server([&, next = 0](auto&) mutable { return "{\"response\":" + std::string(replies[next++]) + "}"; });
    for (const char letter : {'a', 'b', 'c'})
        SendOperation(
            Question{}, [this, letter](std::int64_t reply) { outcome += letter + ("+" + std::to_string(reply)) + " "; },
            [this, letter](const OpError* error) { outcome += letter + ("-" + std::to_string(error->Code)) + " "; });
    Settle();
    EXPECT_EQ(outcome, "a+7 b+8 c-0 ");
}

TEST_F(RequestTest, AnUnreadableReplyToAnActionIsFatal) {
    const char* replies[] = {"7", "\"many\""};
    ScriptedServer server([&, next = 0](auto&) mutable { return "{\"response\":" + std::string(replies[next++]) + "}"; });
    for (const char letter : {'a', 'b'})
        Act(Deed{}, {}, [this, letter](const Outcome* done) { outcome += letter + std::string(done ? "+ " : "- "); });
    Settle();
    EXPECT_EQ(outcome, "a+ b- ");
    EXPECT_EQ(windows, "fatal 0 ");
}

TEST_F(RequestTest, APackWithoutAnAnswerIsSentAgainUnchanged) {
    int lost = 2;
    ScriptedServer server([&](auto&) { return lost-- > 0 ? "!504" : "{}"; });
    Send('a');
    Pass(0.4);
    Send('b');
    Settle();
    EXPECT_EQ(outcome, "a+ b+ ");
    EXPECT_EQ(windows, "") << "the player isn't told";
    ASSERT_EQ(server.Packs.size(), 4u);
    EXPECT_EQ(ToJson(server.Packs[2]), ToJson(server.Packs[0]));
    EXPECT_EQ(server.Packs[3].Rid, server.Packs[0].Rid + 1) << "the next one waits for it";
}

TEST_F(RequestTest, ALateAnswerCountsFromTheTimeOfItsRequest) {
    constexpr std::int64_t kNow = 1'900'000'000;
    Global::Instance()->SetupMyTime(kNow);
    int lost = 4;
    ScriptedServer server([&](auto&) { return lost-- > 0 ? "!504" : "{}"; });
    std::int64_t heard = 0;
    SendOperation(Requests::PlayerLevelUp{}, [&] { heard = MyFarm().now; });
    Settle();
    EXPECT_EQ(heard, kNow);
    EXPECT_GT(MyFarm().now, kNow + 2);
    Requests::OpData head;
    FromJson(server.Packs.back().Pack[0].Text, head);
    EXPECT_EQ(head.Now, heard) << "the server uses the same time";
}

TEST_F(RequestTest, ALostConnectionIsShownUntilItWorksAgain) {
    bool isBroken = true;
    ScriptedServer server([&](auto&) { return isBroken ? "!500" : "{}"; });
    Send('a');
    Pass(5);
    EXPECT_EQ(windows, "");
    Pass(60);
    EXPECT_EQ(windows, "lost ");
    isBroken = false;
    Settle();
    EXPECT_EQ(windows + outcome, "lost found a+ ");
}

TEST_F(RequestTest, APackThatIsRefusedWhileOthersPassIsGivenUp) {
    ScriptedServer server([](auto& pack) { return pack.Pack.empty() ? "{}" : "!502"; });
    Send('a');
    Pass(0.4);
    Send('b');
    Settle();
    EXPECT_EQ(outcome, "a-0 b-0 ");
    EXPECT_EQ(windows, "lost found fatal 0 ");
}

TEST_F(RequestTest, AtTheEndALostPackIsGivenUpWithAllThatFollow) {
    ScriptedServer server([](auto&) { return "!502"; });
    Send('a');
    Pass(0.4);
    Send('b');
    RequestManager::Instance()->Flush(3);
    EXPECT_EQ(outcome, "a-1 b-1 ");
    for (const auto& pack : server.Packs)
        EXPECT_EQ(pack.Rid, server.Packs[0].Rid) << "later packs may depend on the lost one, so they are not sent";
}

TEST_F(RequestTest, ALoginIsSentAloneAndAfterTheOldSessionsRequests) {
    ScriptedServer server([](auto&) { return "{}"; });
    const std::string old = Global::Instance()->SessionID();
    Send('a');
    Global::Instance()->ClearSession();
    SendOperation(Requests::SessionAuth{.Uid = "gen_0123456789", .Auth = {.Sig = "secret"}});
    Settle();
    ASSERT_EQ(server.Packs.size(), 2u);
    EXPECT_EQ(server.Packs[0].Sid, old);
    EXPECT_NE(server.Packs[1].Sid, old);
    ASSERT_EQ(server.Packs[1].Pack.size(), 1u);
    EXPECT_NE(server.Packs[1].Pack[0].Text.find(R"("sid":null},"ref":"",)"), std::string::npos) << "no key is missing";
    EXPECT_TRUE(Logged("session.auth"));
    EXPECT_FALSE(Logged("gen_0123456789") || Logged("secret")) << "anybody could log in with a guest's id";
}

TEST_F(RequestTest, OnAFriendsFarmOnlyVisitorsRequestsAreSent) {
    ScriptedServer server([](auto&) { return "{}"; });
    Global::Instance()->IsFriendFarm = true;
    Send('a');
    EXPECT_EQ(outcome, "a+ ") << "answered at once";
    SendOperation(Requests::PlayerPing{});
    Settle();
    EXPECT_EQ(server.Packs.size(), 1u);
}

TEST_F(RequestTest, AtTheEndEverythingIsSentAndAnswered) {
    ScriptedServer server([](auto&) { return "{}"; });
    Send('a', true), Send('b');
    RequestManager::Instance()->Flush(3);
    EXPECT_EQ(outcome, "a+ b+ ");
}

TEST_F(RequestTest, APushedEventReachesTheGameWithTheReply) {
    ScriptedServer server([](auto&) { return R"({"response":1,"e":{"event":"friendRemoved","data":27}})"; });
    Send('a');
    Settle();
    Pass(0.1);
    EXPECT_EQ(outcome, "a+1 ");
    EXPECT_TRUE(Logged("[ServerEvent] Received ('friendRemoved')"));
}

TEST_F(RequestTest, ADuplicateRequestIsRecognised) {
    OperationManager& sent = OperationManager::Instance();
    EXPECT_FALSE(sent.CheckIsContainAndAddDuplicate("builds.buy", 7));
    EXPECT_TRUE(sent.CheckIsContainAndAddDuplicate("builds.buy", 7));
    EXPECT_FALSE(sent.IsContainDuplicate("builds.buy", 8) || sent.IsContainDuplicate("builds.move", 7));
    sent.RemoveOperation("builds.buy", 7);
    EXPECT_FALSE(sent.IsContainDuplicate("builds.buy", 7));
}

TEST_F(RequestTest, MeasuresTheRoundTripToAPort) {
    std::string address;
    {
        ScriptedServer server([](auto&) { return "{}"; });
        address = Options::Current().Server;
        PortPing ping(address);
        ASSERT_TRUE(PassUntil([&] { return ping.IsDone(); }));
        EXPECT_EQ(ping.State(), PortPing::PPStatus::Ok);
        EXPECT_LT(ping.PingMS(), 800);
    }
    PortPing gone(address), unreachable("255.255.255.255:80"), wrong("one:two:3");
    ASSERT_TRUE(PassUntil([&] { return gone.IsDone() && unreachable.IsDone(); }));
    EXPECT_EQ(gone.State(), PortPing::PPStatus::Error);
    EXPECT_EQ(unreachable.State(), PortPing::PPStatus::Error);
    EXPECT_FALSE(wrong.IsDone());
}
