#pragma once

#include "records/Sea.h"
#include "records/requests/Request.h"

namespace Requests {

struct BoatRentalHireDelivery {
    static constexpr Method kMethod{.Code = "toyBoat.hireDelivery", .AtOnce = true, .Alone = "toyBoat"};
    std::int32_t OfferId = 0;
    bool UseTicket = false;

    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, BoatRentalHireDelivery& r) { f("offerId", r.OfferId)("useTicket", r.UseTicket); }
};

struct BoatRentalStartDelivery {
    static constexpr Method kMethod{.Code = "toyBoat.startDelivery", .Alone = "toyBoat"};
    std::string Type;

    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, BoatRentalStartDelivery& r) { f("type", r.Type); }
};

struct BoatRentalFreeDelivery {
    static constexpr Method kMethod{.Code = "toyBoat.freeDelivery", .Alone = "toyBoat"};

    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto&, BoatRentalFreeDelivery&) {}
};

struct BoatRentalRewardDelivery {
    static constexpr Method kMethod{.Code = "toyBoat.deliveryReward", .Alone = "toyBoat"};
    std::string CountId;  // the player's choice: "1" to "3"

    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, BoatRentalRewardDelivery& r) { f("countId", r.CountId); }
};

struct ExpeditionStart {
    static constexpr Method kMethod{.Code = "expedition.start", .AtOnce = true, .Alone = "expedition"};

    using Reply = Net::AuthResponse::Expedition;
    Refusal May(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& voyage) const;
    friend void Describe(auto&, ExpeditionStart&) {}
};

struct ExpeditionFill {
    static constexpr Method kMethod{.Code = "expedition.fill"};
    std::int64_t Order = 0;
    bool UseTicket = false;

    std::string Alone() const { return "expedition/" + std::to_string(Order); }
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, ExpeditionFill& r) { f("order", r.Order)("useTicket", r.UseTicket); }
};

struct ExpeditionAxelerate {
    static constexpr Method kMethod{.Code = "expedition.axelerate", .Alone = "expedition"};
    bool Adv = false;

    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, ExpeditionAxelerate& r) { f("adv", r.Adv); }
};

struct ExpeditionComeback {
    static constexpr Method kMethod{.Code = "expedition.comeback", .Alone = "expedition"};

    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto&, ExpeditionComeback&) {}
};

struct ExpeditionComplete {
    static constexpr Method kMethod{.Code = "expedition.complete", .AtOnce = true, .Alone = "expedition"};

    using Reply = Net::AuthResponse::Expedition;
    Refusal May(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& next) const;
    friend void Describe(auto&, ExpeditionComplete&) {}
};

struct ExpeditionAdmin {
    static constexpr Method kMethod{.Code = "expedition.admin", .Alone = "expedition"};

    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto&, ExpeditionAdmin&) {}
};

struct LighthouseStart {
    static constexpr Method kMethod{.Code = "lighthouse.start", .AtOnce = true, .Alone = "lighthouse"};

    using Reply = Net::AuthResponse::Lighthouse;
    Refusal May(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& trip) const;
    friend void Describe(auto&, LighthouseStart&) {}
};

struct LighthouseFill {
    static constexpr Method kMethod{.Code = "lighthouse.fill"};
    std::int64_t Order = 0;
    bool UseTicket = false;

    std::string Alone() const { return "lighthouse/" + std::to_string(Order); }
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, LighthouseFill& r) { f("order", r.Order)("useTicket", r.UseTicket); }
};

struct LighthouseAxelerate {
    static constexpr Method kMethod{.Code = "lighthouse.axelerate", .Alone = "lighthouse"};
    std::int64_t Oid = 0;
    std::int64_t Delta = 0;  // seconds skipped by the game's clock; the server ignores it and uses its own clock

    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, LighthouseAxelerate& r) { f("oid", r.Oid)("delta", r.Delta); }
};

struct LighthouseComplete {
    static constexpr Method kMethod{.Code = "lighthouse.complete", .AtOnce = true, .Alone = "lighthouse"};

    using Reply = Net::AuthResponse::Lighthouse;  // the next order
    Refusal May(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& next) const;
    friend void Describe(auto&, LighthouseComplete&) {}
};

struct LighthouseRecreate {
    static constexpr Method kMethod{.Code = "lighthouse.recreate", .Sent = false};

    friend void Describe(auto&, LighthouseRecreate&) {}
};

struct MineAdd {
    static constexpr Method kMethod{.Code = "mine.add", .Alone = "mine"};
    std::string Type;  // the tool, or "adv"
    bool Adv = false;

    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, MineAdd& r) { f("type", r.Type)("adv", r.Adv); }
};

struct MineOpen {
    static constexpr Method kMethod{.Code = "mine.open", .Alone = "mine"};
    std::int64_t Sid = 0;  // the id of the cell

    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, MineOpen& r) { f("sid", r.Sid); }
};

struct MineComplete {
    static constexpr Method kMethod{.Code = "mine.complete", .AtOnce = true, .Alone = "mine"};
    using Reply = Net::AuthResponse::Mine;  // the next field

    Refusal May(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& field) const;
    friend void Describe(auto&, MineComplete&) {}
};

}  // namespace Requests
