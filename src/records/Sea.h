#pragma once

#include "records/Consum.h"

namespace Net::AuthResponse {

struct LighthouseBox {
    std::string Type;
    std::int64_t Amount = 0;
    std::int64_t Time = 0;
    std::int64_t Order = 0;
    bool Filled = false;
    bool IsProbModified = false;

    friend void Describe(auto& f, LighthouseBox& r) {
        f("type", r.Type)("amount", r.Amount)("time", r.Time)("order", r.Order)("filled", r.Filled);
        f("isProbModified", r.IsProbModified);
    }
};

struct Lighthouse {
    Timer Arrival;                     // the truck's trip, from its departure to its return
    Timer Expire;                      // the time for filling the boxes
    std::vector<LighthouseBox> Boxes;  // three on each trailer
    std::int64_t Filled = 0;
    std::vector<Consum> Rewards;
    std::int64_t RewardTime = 0;
    std::int64_t SkipTime = 0;

    friend void Describe(auto& f, Lighthouse& r) {
        f("arrival", r.Arrival)("expire", r.Expire)("boxes", r.Boxes)("filled", r.Filled)("rewards", r.Rewards);
        f("rewardTime", r.RewardTime)("skipTime", r.SkipTime);
    }
};

struct Box {
    Consum Price;
    std::int64_t Time = 0;
    std::int64_t Order = 0;
    bool Filled = false;
    bool IsProbModified = false;

    friend void Describe(auto& f, Box& r) {
        f("price", r.Price)("time", r.Time)("order", r.Order)("filled", r.Filled)("isProbModified", r.IsProbModified);
    }
};

// An entry in the submarine's log.
struct Note {
    std::int64_t Time = 0;  // seconds after the start
    std::string Message;
    Consum Reward;
    bool Sub = false;
    bool IsDrop = false;

    friend void Describe(auto& f, Note& r) {
        f("time", r.Time)("msg", r.Message)("reward", r.Reward)("sub", r.Sub)("isDrop", r.IsDrop);
    }
};

struct Expedition {
    std::optional<Net::AuthResponse::Timer> Timer;  // the search or, once Comeback is set, the way home
    std::vector<Box> Boxes;
    std::vector<Note> Notes;
    bool Comeback = false;
    bool IsProbModified = false;

    friend void Describe(auto& f, Expedition& r) {
        f("timer", r.Timer)("boxes", r.Boxes)("notes", r.Notes)("comeback", r.Comeback)("isProbModified", r.IsProbModified);
    }
};

struct MineSlot {
    std::int64_t Id = 0;
    std::string Type;  // "bomb", "empty" or a product
    std::int64_t Amount = 0;
    bool IsOpen = false;

    friend void Describe(auto& f, MineSlot& r) { f("id", r.Id)("type", r.Type)("amount", r.Amount)("isOpen", r.IsOpen); }
};

struct Mine {
    std::int64_t Attempts = 0;  // strikes left in this dig
    bool Started = false;
    bool FirstTry = false;
    bool Completed = false;
    std::vector<MineSlot> Slots;
    std::int64_t SlotCollected = 0;  // cells opened in this dig

    friend void Describe(auto& f, Mine& r) {
        f("attempts", r.Attempts)("started", r.Started)("firstTry", r.FirstTry)("completed", r.Completed)("slots", r.Slots);
        f("slotCollected", r.SlotCollected);
    }
};

}  // namespace Net::AuthResponse
