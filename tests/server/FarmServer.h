#pragma once

#include <gtest/gtest.h>

#include "FarmContent.h"
#include "base/Log.h"
#include "records/Errors.h"
#include "server/GameServer.h"
#include "server/Playmate.h"

// The tests' servers begin on a fixed winter morning in the future.
constexpr const char* kMorning = "2100-01-10T08:00";

// Reads the answer to a single request.
template <class T>
T Read(const Playmate::Answer& answer) {
    T value;
    EXPECT_TRUE(FromJson(answer.reply.Response.Text, value)) << answer.reply.Response.Text;
    return value;
}

// A server, and a player with that farm who is logged in. The test fails if any fault was logged.
struct FarmServer {
    explicit FarmServer(NewPlayer newPlayer) : content(std::move(newPlayer), true) {
        mate.LogIn("gen_0123456789abcdef0123456789abcdef", server.Key());
        mate.now = server.Now();
    }
    ~FarmServer() { EXPECT_EQ(LoggedFaults(), 0); }

    // Returns the error code of a refusal; 0 when the request was carried out.
    template <class Request>
    std::int32_t Ask(const Request& request) {
        return std::max(0, mate.Send(request).error.Code);
    }
    std::shared_ptr<Net::AuthResponse::Player> Player() { return server.PlayerOf(); }
    std::int64_t Has(const std::string& type) { return Player()->Consums[type]; }

    FarmContent content;
    GameServer server{{.Content = content.Path, .Date = kMorning}};
    Playmate mate{server, "1234567890"};
};
