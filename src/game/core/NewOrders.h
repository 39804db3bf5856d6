#pragma once

#include <functional>
#include <string>

namespace Net::AuthResponse {
struct ReciveDataOrderRecreate;
}

// The first customers of a building that has just been repaired. Whoever serves customers hangs himself in here.
struct NewOrders {
    static inline std::function<void(const std::string& kind, const Net::AuthResponse::ReciveDataOrderRecreate&)> Add;
};
