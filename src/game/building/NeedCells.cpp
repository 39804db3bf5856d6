#include "game/building/NeedCells.h"

#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Templates.h"
#include "game/core/Inventory.h"
#include "game/ui/ProductCells.h"

namespace {
// Makes the cell wide enough for its text, since large numbers need more room.
void GiveRoom(NeedElement& cell) {
    constexpr float kAround = 28;
    const float words = cell.TextCount ? cell.TextCount->Layout().PreferredSize().x : 0;
    cell.Host().GetOrAdd<LayoutElement>().Min.x = words + kAround;
    MarkLayout(cell.Host());
}
}  // namespace

bool ShowNeeds(Object& content, const Consums& price) {
    content.DestroyChildren();
    std::int64_t sum = 0;
    for (const auto& one : ConsumEx::MergeDuplicates(price)) {
        Object* cell = Templates::Make("NeedCell", &content);
        cell->Name = one.Type;
        cell->Get<NeedElement>()->Init(one);
        GiveRoom(*cell->Get<NeedElement>());
        sum += one.Amount;
    }
    return sum > 0;
}

void RefreshNeeds(Object& content) {
    for (NeedElement* cell : content.AllInChildren<NeedElement>()) cell->ReInit(), GiveRoom(*cell);
}
