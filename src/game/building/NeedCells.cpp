#include "game/building/NeedCells.h"

#include "engine/ui/Templates.h"
#include "game/ui/ProductCells.h"

bool ShowNeeds(Object& content, const ProjectUtils::Consums& price) {
    content.DestroyChildren();
    std::int64_t sum = 0;
    for (const auto& one : price) {
        Object* cell = Templates::Make("NeedCell", &content);
        cell->Name = one.Type;
        cell->Get<NeedElement>()->Init(one);
        sum += one.Amount;
    }
    return sum > 0;
}

void RefreshNeeds(Object& content) {
    for (NeedElement* cell : content.AllInChildren<NeedElement>()) cell->ReInit();
}
