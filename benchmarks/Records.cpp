// How fast the large documents become records. The measure is a walk by the JSON library over every value of the same text.
#define NDEBUG
#include <simdjson.h>

#include <stdexcept>

#include "Figure.h"
#include "base/Json.h"
#include "base/Paths.h"
#include "records/Player.h"
#include "records/static/Static.h"
#include "server/Content.h"

namespace {

namespace od = simdjson::ondemand;

std::int64_t Visit(od::value value) {
    std::int64_t sum = 0;
    switch (value.type()) {
        case od::json_type::array:
            for (auto item : value.get_array()) sum += Visit(item.value());
            break;
        case od::json_type::object:
            for (auto item : value.get_object())
                sum += static_cast<std::int64_t>(item.unescaped_key().value().size()) + Visit(item.value());
            break;
        case od::json_type::string: sum += static_cast<std::int64_t>(value.get_string().value().size()); break;
        case od::json_type::number: sum += static_cast<std::int64_t>(value.get_double().value()); break;
        case od::json_type::boolean: sum += value.get_bool().value(); break;
        case od::json_type::null: sum += value.is_null().value(); break;
    }
    return sum;
}

// The game's own configuration, repeated until it is as large as that of a game some years old.
const std::string& Configuration() {
    static const std::string document = [] {
        const Server::Content content(ContentFolder());
        const auto loaded = Net::Static::Load(content.Of({}).Text());
        const auto& config = *loaded;
        std::string text = "{\"cache\":\"1600000000000\",\"group\":\"Baseline\"";
        const std::size_t times = std::max<std::size_t>(1, 4'000'000 / content.Of({}).Text().size());
        for (const Field& field : kShape<Net::Static::Static>.Members()) {
            if (field.Type->Is != Shape::Kind::List) continue;
            std::string rows;
            Json::Write(rows, *field.Type, reinterpret_cast<const char*>(&config) + field.Offset);
            text += ",\"" + std::string(field.Key) + "\":[";
            for (std::size_t i = 0; i < times && rows.size() > 2; ++i) text += (i ? "," : "") + rows.substr(1, rows.size() - 2);
            text += "]";
        }
        return text + "}";
    }();
    return document;
}

const std::string& LoginReply() {
    static const std::string text = [] {
        using namespace Net::AuthResponse;
        AuthResponse reply;
        reply.Player = std::make_shared<Player>();
        for (int i = 0; i < 900; ++i) {
            auto build = std::make_shared<Build>();
            *build = {i % 90, i / 90, "white_fence", i + 1, {}};
            reply.Player->Builds.push_back(build);
            auto slot = std::make_shared<PlayerSlot>();
            slot->Id = 1000 + i;
            slot->Bid = i + 1;
            slot->Pid = "wheat";
            slot->StartTime = 1700000000 + i;
            slot->Duration = 120;
            reply.Player->Slots.push_back(slot);
            reply.Player->Consums["product_" + std::to_string(i % 150)] = i;
            reply.Player->Custom["value_" + std::to_string(i % 60)] = RawJson::Of(std::int64_t(i));
        }
        return ToJson(reply);
    }();
    return text;
}

// The yardstick: the JSON library walks over every value of the text.
Figure::Work VisitEveryValue(const std::string& text) {
    return [padded = std::make_shared<simdjson::padded_string>(text)] {
        od::parser parser;
        od::document document = parser.iterate(*padded);
        [[maybe_unused]] static volatile std::int64_t seen;
        seen = Visit(document.get_value());
    };
}

Figure loading{"the configuration becomes records / its values are looked at", 2, [] {
                   return Ratio(
                       [] {
                           if (!Net::Static::Load(std::string(Configuration()))) throw std::runtime_error("it cannot be read");
                       },
                       VisitEveryValue(Configuration()));
               }};

Figure reading{"a login reply becomes a record / its values are looked at", 2, [] {
                   return Ratio(
                       [] {
                           Net::AuthResponse::AuthResponse reply;
                           if (!FromJson(LoginReply(), reply)) throw std::runtime_error("it cannot be read");
                       },
                       VisitEveryValue(LoginReply()));
               }};

Figure writing{"a record becomes a login reply / its values are looked at", 2, [] {
                   Net::AuthResponse::AuthResponse reply;
                   FromJson(LoginReply(), reply);
                   return Ratio([&] { ToJson(reply); }, VisitEveryValue(LoginReply()));
               }};

}  // namespace
