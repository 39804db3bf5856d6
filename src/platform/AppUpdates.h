#pragma once

#include <cstdint>
#include <memory>

// The store's service for updates. Its stand-in knows no newer game than this one.
class AppUpdates {
 public:
    enum class Availability { Undetermined, NotAvailable, Available, InProgress };
    struct Info {
        bool IsDone = false, Success = false;
        Availability Is = Availability::Undetermined;
        std::int64_t Version = 0;
    };
    static std::shared_ptr<Info> GetInfo();
    static std::shared_ptr<Info> StartUpdate(const Info& info);  // done when the player has come back from it
};
