#pragma once

#include "records/requests/Request.h"

namespace Requests {

struct PlayerUpdateCountersAndTimersResponse;

struct Auth {
    std::optional<std::string> Sig;  // proves that a guest owns the id
    std::optional<std::string> Sid;

    friend void Describe(auto& f, Auth& r) { f("sig", r.Sig)("sid", r.Sid); }
};

struct Init {
    friend void Describe(auto&, Init&) {}
};

struct SessionAuth {
    static constexpr Method kMethod{.Code = "session.auth", .AtOnce = true, .ShortReplyLog = true};
    std::string Uid;
    Requests::Auth Auth;
    std::string Ref;
    Requests::Init Init;
    std::vector<std::string> Friends;  // their ids in the social network
    std::string TargetOS;
    std::int64_t BuildNumber = 0;
    std::string Name;
    std::string Adid;
    std::string Gaid;

    using Reply = RawJson;  // an AuthResponse; it is large, so the game parses it on another thread
    friend void Describe(auto& f, SessionAuth& r) {
        f("uid", r.Uid)("auth", r.Auth)("ref", r.Ref)("init", r.Init)("friends", r.Friends)("targetOS", r.TargetOS);
        f("buildNumber", r.BuildNumber)("name", r.Name)("adid", r.Adid)("gaid", r.Gaid);
    }
};

struct SessionSave {
    static constexpr Method kMethod{.Code = "session.save"};

    friend void Describe(auto&, SessionSave&) {}
};

struct PlayerAdvTheaterReward {
    static constexpr Method kMethod{.Code = "player.advTheaterReward", .AtOnce = true, .Alone = "theater"};
    bool IsCancelled = false;  // the player didn't watch it to the end

    using Reply = Consums;
    Refusal May(const Farm& farm) const;
    Consums Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Consums& rewards) const;
    friend void Describe(auto& f, PlayerAdvTheaterReward& r) { f("isCancelled", r.IsCancelled); }
};

struct PlayerCacheCleared {
    static constexpr Method kMethod{.Code = "player.cacheCleared"};

    friend void Describe(auto&, PlayerCacheCleared&) {}
};

struct PlayerChangeID {
    static constexpr Method kMethod{.Code = "player.changeId", .AtOnce = true};
    std::string NewUid;

    friend void Describe(auto& f, PlayerChangeID& r) { f("new_uid", r.NewUid); }
};

struct PlayerChangeName {
    static constexpr Method kMethod{.Code = "player.saveName", .AtOnce = true};
    std::string Name;

    friend void Describe(auto& f, PlayerChangeName& r) { f("name", r.Name); }
};

struct PlayerGetData {
    static constexpr Method kMethod{.Code = "player.getData", .AtOnce = true, .Sent = false};

    friend void Describe(auto&, PlayerGetData&) {}
};

struct PlayerGetGoldenTreeReward {
    static constexpr Method kMethod{.Code = "player.getGoldenTreeReward", .Alone = "goldenTree"};

    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto&, PlayerGetGoldenTreeReward&) {}
};

struct PlayerGetMyGift {
    static constexpr Method kMethod{.Code = "player.getMyGift", .AtOnce = true};

    using Reply = Consums;
    Refusal May(const Farm& farm) const;
    Consums Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Consums& rewards) const;
    friend void Describe(auto&, PlayerGetMyGift&) {}
};

struct PlayerGetSeed {
    static constexpr Method kMethod{.Code = "player.getSeed", .Sent = false};

    friend void Describe(auto&, PlayerGetSeed&) {}
};

struct PlayerGetXsollaToken {
    static constexpr Method kMethod{.Code = "player.getXsollaClientJWT", .AtOnce = true, .Sent = false};

    friend void Describe(auto&, PlayerGetXsollaToken&) {}
};

struct PlayerLevelUp {
    static constexpr Method kMethod{.Code = "player.levelUp", .Alone = "levelUp"};

    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto&, PlayerLevelUp&) {}
};

struct PlayerLinkRestoreFB {
    static constexpr Method kMethod{.Code = "player.link_fb", .AtOnce = true, .Sent = false};
    std::string FbId;
    std::string Digest;
    std::string Name;

    friend void Describe(auto& f, PlayerLinkRestoreFB& r) { f("fb_id", r.FbId)("digest", r.Digest)("name", r.Name); }
};

struct PlayerNullMe {
    static constexpr Method kMethod{.Code = "player.nullMe", .AtOnce = true};

    friend void Describe(auto&, PlayerNullMe&) {}
};

struct PlayerPing {
    static constexpr Method kMethod{.Code = "player.ping", .AtOnce = true, .FromFriendFarm = true, .Logged = false};

    friend void Describe(auto&, PlayerPing&) {}
};

struct PlayerStep {
    static constexpr Method kMethod{.Code = "player.step"};
    std::string Id;
    bool Skipped = false;

    friend void Describe(auto& f, PlayerStep& r) { f("id", r.Id)("skipped", r.Skipped); }
};

struct PlayerSync {
    static constexpr Method kMethod{.Code = "player.sync", .Sent = false, .Logged = false};
    std::int64_t Index = 0;
    std::int64_t Rand = 0;
    std::int64_t Coins = 0;
    std::int64_t Xp = 0;
    std::int64_t Ruby = 0;

    friend void Describe(auto& f, PlayerSync& r) {
        f("index", r.Index)("rand", r.Rand)("coins", r.Coins)("xp", r.Xp)("ruby", r.Ruby);
    }
};

struct PlayerUpdateCountersAndTimers {
    static constexpr Method kMethod{.Code = "player.updateCountersAndTimers", .AtOnce = true};

    using Reply = PlayerUpdateCountersAndTimersResponse;
    friend void Describe(auto&, PlayerUpdateCountersAndTimers&) {}
};

}  // namespace Requests
