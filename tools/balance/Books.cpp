#include "Books.h"

void Books::Change(OwnFarm& farm, std::string_view type, std::int64_t amount) {
    Effects::Change(farm, type, amount);
    for (Flows* flows : {&All[Use], &Today}) {
        Flow& flow = flows->try_emplace(std::string(type)).first->second;
        (amount > 0 ? flow.In : flow.Out) += amount > 0 ? amount : -amount;
    }
}
