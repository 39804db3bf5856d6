#pragma once

#include <string>

// With whom the player logs in: an account of the store, or a guest made on this device.
struct LocalUser {
    std::string username;
    std::string id;
    std::string email;
};
