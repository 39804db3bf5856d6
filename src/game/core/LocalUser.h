#pragma once

#include <string>

// The account that logs in: one of the store, or a guest made on this device.
struct LocalUser {
    std::string username;
    std::string id;
    std::string email;
};
