#pragma once

#include <cstdint>
#include <memory>

// The store's service for updates. The stand-in never finds a newer version of the game.
class AppUpdates {
 public:
    enum class Availability { Undetermined, NotAvailable, Available, InProgress };
    struct Info {
        bool IsDone = false, Success = false;
        Availability Is = Availability::Undetermined;
        std::int64_t Version = 0;
    };
    static std::shared_ptr<Info> GetInfo();
    static std::shared_ptr<Info> StartUpdate(const Info& info);  // IsDone is true when the player has come back from the update
};
