#pragma once

#include <map>
#include <string>
#include <string_view>

#include "rules/Farm.h"

// Records how much of each type of goods the farm gains and spends, and by which request.
class Books : public Effects {
 public:
    struct Flow {
        std::int64_t In = 0, Out = 0;
    };
    using Flows = std::map<std::string, Flow, std::less<>>;  // by type of goods

    void Change(OwnFarm& farm, std::string_view type, std::int64_t amount) override;

    std::string Use;                                // the current request, to which changes are booked
    std::map<std::string, Flows, std::less<>> All;  // for each value of Use
    Flows Today;                                    // since it was last cleared
};
