#include "game/market/Market.h"

#include "game/core/GoTo.h"
#include "game/market/DialogMyMarket.h"
#include "game/ui/DialogSystem.h"

void StartMarket() {
    GoTo::Market = [](std::int64_t seq) {
        if (auto* dialog = DialogSystem::Get<DialogMyMarket>()) dialog->Activate(seq);
    };
}
