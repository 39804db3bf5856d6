#pragma once

#include <functional>
#include <string>

#include "base/Owner.h"

// The service that brings adverts. Its stand-in shows none: it waits a moment, says that the advert was watched to its end, and
// writes platform/adverts.log.
class Adverts {
 public:
    static void Show(Owner& owner, const std::string& unit, std::function<void(bool watched)> done);
};
