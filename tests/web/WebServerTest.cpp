#include "web/WebServer.h"

#include <gtest/gtest.h>
#include <httplib.h>
#include <poll.h>

#include <atomic>
#include <cerrno>
#include <cstring>
#include <thread>

#include "base/Paths.h"
#include "content/Stock.h"
#include "records/static/Static.h"
#include "server/GameServer.h"
#include "server/Playmate.h"

namespace {

struct WebServerTest : testing::Test {
    WebServer& Open(const WebOptions& options = {}) {
        web.emplace(server, options);
        http.emplace("127.0.0.1", web->Port());
        return *web;
    }
    // Returns the answer to bytes that no normal client would send; empty when the server closes the connection.
    std::string Send(const std::string& bytes, int seconds = 5) {
        const int connection = Connect();
        timeval patience{seconds, 0};
        setsockopt(connection, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        send(connection, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        char answer[256] = "no answer";
        const ssize_t count = recv(connection, answer, sizeof answer - 1, 0);
        close(connection);
        return count < 0 ? "no answer" : std::string(answer, std::size_t(count));
    }
    int Connect(const char* from = "127.0.0.1") {
        const int connection = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {}, .sin_zero = {}};
        inet_pton(AF_INET, from, &address.sin_addr);
        EXPECT_EQ(bind(connection, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
        address.sin_port = htons(std::uint16_t(web->Port()));
        inet_pton(AF_INET, "127.0.0.1", &address.sin_addr);
        EXPECT_EQ(connect(connection, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
        return connection;
    }

    // Returns the connections of that many new guests who all come from one address and have to wait for their farm: the guests
    // before them have used up what the address may get at once.
    std::vector<int> LateGuests(int count, const std::string& from, const std::string& via, const std::string& headers) {
        std::vector<int> connections;
        for (int i = 0; std::ssize(connections) < count; ++i) {
            Playmate guest(server, std::to_string(1'000'000'000 + i));
            guest.request.From = from;
            if (guest.LogIn("gen_guest_" + std::to_string(i), "key").status == 200) continue;
            const std::string text = "msg=" + httplib::detail::encode_query_param(guest.lastText);
            const std::string request = "POST /api HTTP/1.1\r\nHost: x\r\n" + headers +
                                        "Content-Length: " + std::to_string(text.size()) + "\r\n\r\n" + text;
            connections.push_back(Connect(via.c_str()));
            send(connections.back(), request.data(), request.size(), MSG_NOSIGNAL);
            http->Get("/api");  // a round trip: by now the request has arrived
        }
        return connections;
    }

    GameServer server{{.Content = ContentFolder(), .Key = "key"}};
    std::optional<WebServer> web;
    std::optional<httplib::Client> http;
};

TEST_F(WebServerTest, HandsOutTheConfiguration) {
    Open();
    EXPECT_EQ(http->Get("/api")->body, "OK");
    for (const std::string group : {"Baseline", "../../etc/passwd"}) {
        for (const std::string& address : {"/static.json?v=1&group=" + group, "/static/" + group + ".json?v=1"}) {
            const auto answer = http->Get(address);
            ASSERT_EQ(answer->status, 200) << address;
            const auto config = Net::Static::Load(answer->body);
            ASSERT_TRUE(config);
            EXPECT_EQ(config->Group, "Baseline");
            EXPECT_EQ(config->Cache, answer->get_header_value("ETag"));
            EXPECT_EQ(http->Get(address, httplib::Headers{{"If-None-Match", config->Cache}})->status, 304);
        }
    }
    EXPECT_EQ(http->Get("/secrets")->status, 404);
}

TEST_F(WebServerTest, SaysWhyItCannotListen) {
    WebOptions taken;
    taken.Port = Open().Port();
    try {
        const WebServer second(server, taken);
        FAIL() << "two servers listen on one port";
    } catch (const std::runtime_error& error) {
        EXPECT_NE(std::string(error.what()).find(std::strerror(EADDRINUSE)), std::string::npos) << error.what();
    }
}

TEST_F(WebServerTest, SendsItsContentInParts) {
    const auto stock = std::make_shared<const Stock>(ContentFolder());
    Open({.Content = stock});
    const std::string name = Offer::Read(http->Get("/api")->get_header_value("X-Content")).List;
    const std::string address = "/content/" + name, whole = http->Get(address)->body;
    Catalogue list;
    EXPECT_TRUE(list.Unpack(whole, name));
    struct Case {
        const char *why, *range;
        int status;
        std::size_t from, count;
    };
    const Case cases[] = {
        {"the middle", "bytes=1000-1999", 206, 1000, 1000},
        {"to the end", "bytes=1000-", 206, 1000, whole.size() - 1000},
        {"beyond the end", "bytes=1000-99999999", 206, 1000, whole.size() - 1000},
        {"behind the end", "bytes=99999999-", 200, 0, whole.size()},
        {"no numbers", "bytes=x-y", 200, 0, whole.size()},
    };
    for (const Case& one : cases) {
        const auto answer = http->Get(address, httplib::Headers{{"Range", one.range}});
        EXPECT_EQ(answer->status, one.status) << one.why;
        EXPECT_EQ(answer->body, whole.substr(one.from, one.count)) << one.why;
    }
    EXPECT_EQ(http->Get("/content/" + std::string(64, '0'))->status, 404);
}

TEST_F(WebServerTest, ConvertsMoneyItKnows) {
    Open();
    EXPECT_NE(http->Get("/convert?from=EUR&to=USD&amount=100&access_key=x")->body.find("\"result\":108"), std::string::npos);
    EXPECT_EQ(http->Get("/convert?from=shells&to=USD&amount=100")->body.find("result"), std::string::npos);
}

TEST_F(WebServerTest, ReadsBothKindsOfForms) {
    Open();
    const std::string text = R"({"pack":[{"method":"player.ping"}],"_rid":7,"_sid":"1234567890"})";
    const auto asForm = http->Post("/api", httplib::MultipartFormDataItems{{"other", "1", "", ""}, {"msg", text, "", ""}});
    EXPECT_NE(asForm->body.find("\"_rid\":7"), std::string::npos) << asForm->body;
    EXPECT_EQ(http->Post("/api", httplib::Params{{"msg", text}})->body.substr(0, 40), asForm->body.substr(0, 40));
    const std::string unquoted = "--x\r\nContent-Disposition: form-data; name=msg\r\n\r\n" + text + "\r\n--x--\r\n";
    EXPECT_EQ(http->Post("/api", unquoted, "multipart/form-data; boundary=\"x\"")->body.substr(0, 40), asForm->body.substr(0, 40))
        << "as other clients write it";
}

TEST_F(WebServerTest, ABadRequestDoesNotBlockIt) {
    Open({.ConnectionsPerAddress = 20, .RequestTimeout = 1, .IdleTimeout = 1});
    const std::string post = "POST /api HTTP/1.1\r\nHost: x\r\n";
    EXPECT_TRUE(Send(post + "Content-Length: 4000000\r\n\r\n").starts_with("HTTP/1.1 413")) << "a huge request";
    const std::string chunk = "Transfer-Encoding: chunked\r\n\r\n80000\r\n" + std::string(0x80000, 'x') + "\r\n0\r\n\r\n";
    EXPECT_FALSE(Send(post + chunk).starts_with("HTTP/1.1 200")) << "a request without a Content-Length";
    EXPECT_TRUE(Send("DELETE /api HTTP/1.1\r\nHost: x\r\n\r\n").starts_with("HTTP/1.1 405"));
    pollfd slow{Connect(), POLLIN, 0};
    const std::string part = post + "Content-Length: 10\r\n\r\nabc";
    send(slow.fd, part.data(), part.size(), MSG_NOSIGNAL);
    EXPECT_EQ(poll(&slow, 1, 8000), 1) << "a request that never ends";
    close(slow.fd);

    pollfd deaf{Connect(), 0, 0};
    const std::string get = "GET /static.json HTTP/1.1\r\nHost: x\r\n\r\n";
    for (int i = 0; i < 20; ++i) send(deaf.fd, get.data(), get.size(), MSG_NOSIGNAL);
    EXPECT_EQ(poll(&deaf, 1, 8000), 1) << "a client that never reads its answers";
    close(deaf.fd);
}

TEST_F(WebServerTest, ManyConnectionsLeaveRoomForOthersOfTheAddress) {
    Open({.ConnectionsPerAddress = 20});
    std::vector<pollfd> connections;
    for (int i = 0; i < 100; ++i) connections.push_back({Connect(), POLLIN, 0});
    bool comesIn = false;
    for (int i = 0; i < 100 && !comesIn; ++i) {
        comesIn = bool(http->Get("/api"));
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_TRUE(comesIn) << "a new connection from the same address is answered";
    poll(connections.data(), connections.size(), 0);
    EXPECT_LE(std::ranges::count(connections, 0, &pollfd::revents), 40) << "the server has closed the others";
    for (const pollfd& connection : connections) close(connection.fd);
}

// New guests wait for their farms: an address gets a number of them at once, and then one a second.
TEST_F(WebServerTest, WaitingGuestsLeaveRoomForOthersOfTheAddress) {
    constexpr int kLimit = 20;
    const std::string from = "127.0.0.2";
    Open({.ConnectionsPerAddress = kLimit});
    std::vector<int> connections = LateGuests(3 * kLimit, from, from, "");
    const std::string request = "GET /api HTTP/1.1\r\nHost: x\r\n\r\n";
    char answer[64];
    bool comesIn = false;
    for (int i = 0; i < 50 && !comesIn; ++i, std::this_thread::sleep_for(std::chrono::milliseconds(10))) {
        connections.push_back(Connect(from.c_str()));
        send(connections.back(), request.data(), request.size(), MSG_NOSIGNAL);
        comesIn = recv(connections.back(), answer, sizeof answer, 0) > 0;
    }
    EXPECT_TRUE(comesIn) << "a new connection from the same address is answered";
    for (const int connection : connections) close(connection);
}

TEST_F(WebServerTest, WaitingGuestsDoNotTakeAllConnectionsOfAProxy) {
    constexpr int kLimit = 20;
    struct Case {
        const char *why, *from, *headers;
    };
    const Case cases[] = {
        {"a client that claims another address", "10.0.0.1", "X-Forwarded-For: 10.0.0.9\r\nX-Forwarded-For: 10.0.0.1\r\n"},
        {"an IPv6 client, which has any number of addresses", "2001:db8::", "X-Forwarded-For: 2001:db8::7\r\n"},
    };
    Open({.Proxy = "127.0.0.1", .ConnectionsPerAddress = kLimit});
    for (const Case& one : cases) {
        SCOPED_TRACE(one.why);
        std::vector<pollfd> waiting;
        for (const int connection : LateGuests(3 * kLimit, one.from, "127.0.0.1", one.headers))
            waiting.push_back({connection, POLLIN, 0});
        http->Get("/api");
        EXPECT_GT(poll(waiting.data(), waiting.size(), 5000), 0);
        EXPECT_LE(std::ranges::count(waiting, 0, &pollfd::revents), kLimit / 2);
        EXPECT_GT(std::ranges::count(waiting, 0, &pollfd::revents), 0) << "all of them were let in";
        for (const pollfd& connection : waiting) close(connection.fd);
    }
}

TEST_F(WebServerTest, HeavyRequestsDelayOnlyTheirSender) {
    Open();
    Playmate ann(server, "1234567890");
    ann.LogIn("gen_0123456789abcdef0123456789abcdef", "key");
    std::int64_t rid = 1'000'000;  // larger than those of the Playmates
    const auto heavy = [&rid] {
        Requests::BaseData pack{.Rid = ++rid, .Sid = "1234567890"};
        pack.Pack.assign(250, {R"({"method":"rating.getPlaces"})"});
        return ToJson(pack);
    };
    const auto ask = [&](const char* from, const std::string& text) {
        const std::string request =
            "POST /api HTTP/1.1\r\nHost: x\r\nContent-Length: " + std::to_string(text.size() + 4) + "\r\n\r\nmsg=" + text;
        const int connection = Connect(from);
        send(connection, request.data(), request.size(), MSG_NOSIGNAL);
        return connection;
    };
    const auto hear = [](int connection) {
        char answer[64];
        EXPECT_GT(recv(connection, answer, sizeof answer, 0), 0);
        close(connection);
    };
    std::vector<GameServer::Request> before(5, {.IsPost = true, .Path = "/api"});
    for (GameServer::Request& one : before) one.Text = heavy();
    std::thread busy([&] { server.Answer(before); });  // keeps the server busy until all requests below have arrived
    std::vector<pollfd> connections;
    for (int i = 0; i < 100; ++i) connections.push_back({ask("127.0.0.1", heavy()), POLLIN, 0});
    hear(ask("127.0.0.2", R"({"pack":[{"method":"player.ping"}],"_sid":"1234567890"})"));
    poll(connections.data(), connections.size(), 0);
    EXPECT_LT(std::ranges::count_if(connections, &pollfd::revents), 50)
        << "heavy requests that were answered before another player's";
    for (const pollfd& connection : connections) hear(connection.fd);
    busy.join();
}

TEST_F(WebServerTest, TheStandInStoreIsForThisMachineOnly) {
    struct Case {
        const char* why;
        WebOptions options;
        httplib::Headers headers;
        int status;
    };
    const Case cases[] = {
        {"from this machine", {}, {}, 200},
        {"through a proxy on this machine", {}, {{"X-Forwarded-For", "203.0.113.5"}}, 404},
        {"through a trusted proxy", {.Proxy = "127.0.0.1"}, {{"X-Forwarded-For", "127.0.0.1, 203.0.113.5"}}, 404},
        {"switched on for everybody", {.StoreForAll = true}, {{"X-Forwarded-For", "203.0.113.5"}}, 200},
    };
    for (const Case& one : cases) {
        Open(one.options);
        EXPECT_EQ(http->Post("/store/catalogue", one.headers, "{}", "application/json")->status, one.status) << one.why;
    }
}

}  // namespace

TEST_F(WebServerTest, CanBeClosedWhileManyClientsAsk) {
    const int port = Open().Port();
    std::atomic<bool> asks = true;
    std::vector<std::thread> players;
    for (int i = 0; i < 8; ++i)
        players.emplace_back([&] {
            while (asks) httplib::Client("127.0.0.1", port).Get("/api");
        });
    for (int i = 0; i < 100; ++i) {
        EXPECT_EQ(http->Get("/api")->body, "OK");
        web.reset();
        Open({.Port = port});
    }
    asks = false;
    for (std::thread& player : players) player.join();
}
