#pragma once

#include "records/requests/Request.h"

namespace Requests {

struct SlotsBuy {
    static constexpr Method kMethod{.Code = "slots.buy"};
    std::int64_t Bid = 0;
    // Not sent: how many slots the building has already, those included that are being bought. With it, the player can buy
    // several without waiting for each answer.
    std::optional<std::int64_t> Before = {};

    std::string Alone() const { return "slots.buy " + std::to_string(Bid) + (Before ? "/" + std::to_string(*Before) : ""); }
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, SlotsBuy& r) { f("bid", r.Bid); }
};

struct SlotsProduce {
    static constexpr Method kMethod{.Code = "slots.produce"};
    std::int64_t Sid = 0;
    std::string Pid;

    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, SlotsProduce& r) { f("sid", r.Sid)("pid", r.Pid); }
};

struct SlotsCollect {
    static constexpr Method kMethod{.Code = "slots.collect"};
    std::int64_t Sid = 0;

    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, SlotsCollect& r) { f("sid", r.Sid); }
};

struct SlotsCancel {
    static constexpr Method kMethod{.Code = "slots.cancel"};
    std::int64_t Sid = 0;

    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, SlotsCancel& r) { f("sid", r.Sid); }
};

struct SlotsAccelerate {
    static constexpr Method kMethod{.Code = "slots.accelerate"};
    std::int64_t Sid = 0;
    std::int64_t Delta = 0;  // seconds skipped
    bool UseTicket = false;

    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, SlotsAccelerate& r) { f("sid", r.Sid)("delta", r.Delta)("useTicket", r.UseTicket); }
};

struct SlotsAdvAccelerate {
    static constexpr Method kMethod{.Code = "slots.advAccelerate", .Alone = "advert"};
    std::int64_t Sid = 0;

    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, SlotsAdvAccelerate& r) { f("sid", r.Sid); }
};

struct SlotsFertilize {
    static constexpr Method kMethod{.Code = "slots.fertilize"};
    std::int64_t Sid = 0;

    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, SlotsFertilize& r) { f("sid", r.Sid); }
};

struct SlotsOpenChest {
    static constexpr Method kMethod{.Code = "slots.openChest", .AtOnce = true};
    std::int64_t Bid = 0;
    bool Momentum = false;  // opened immediately with a golden key

    // Each key opens a chest of its own, but there is only one lock-pick.
    std::string Alone() const { return "openChest/" + (Momentum ? std::to_string(Bid) : "pick"); }
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, SlotsOpenChest& r) { f("bid", r.Bid)("momentum", r.Momentum); }
};

struct SlotsCollectNectar {
    static constexpr Method kMethod{.Code = "slots.collectNectar", .AtOnce = true, .Alone = "nectar"};
    Dictionary<std::int64_t> Transactions;  // units by "<slot id of the bush>_<slot id of the hive>"

    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, SlotsCollectNectar& r) { f("transactions", r.Transactions); }
};

struct SlotsRandAxel {
    static constexpr Method kMethod{.Code = "slots.randAxel", .AtOnce = true, .Alone = "catalyst"};

    using Reply = std::vector<std::string>;  // the ids of the offered products
    Refusal May(const Farm& farm) const;
    Refusal May(const Reply& offer) const;
    Consums Price(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& offer) const;
    friend void Describe(auto&, SlotsRandAxel&) {}
};

struct SlotsSelectAxel {
    static constexpr Method kMethod{.Code = "slots.selectAxel", .AtOnce = true, .Alone = "catalyst"};
    std::string Pid;

    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, SlotsSelectAxel& r) { f("pid", r.Pid); }
};

struct BuffsDisable {
    static constexpr Method kMethod{.Code = "buffs.disableBuffs"};
    std::vector<std::string> BuffIdList;

    friend void Describe(auto& f, BuffsDisable& r) { f("buffIdList", r.BuffIdList); }
};

struct ConsumsBuy {
    static constexpr Method kMethod{.Code = "consums.buy"};
    std::vector<Net::AuthResponse::Consum> Consums;

    Refusal May(const Farm& farm) const;
    ::Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, ConsumsBuy& r) { f("consums", r.Consums); }
};

struct ConsumsUpgradeStorage {
    static constexpr Method kMethod{.Code = "consums.upgradeStorage"};
    std::string Type;  // "barn" or "silo"

    std::string Alone() const { return "upgrade " + Type; }
    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, ConsumsUpgradeStorage& r) { f("type", r.Type); }
};

struct ConsumsAdmin {
    static constexpr Method kMethod{.Code = "consums.admin", .Sent = false};
    std::vector<Net::AuthResponse::Consum> Consums;

    friend void Describe(auto& f, ConsumsAdmin& r) { f("consums", r.Consums); }
};

}  // namespace Requests
