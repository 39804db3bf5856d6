#include "game/sea/SubmarinePierBoxesBoard.h"

#include "engine/Object.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/events/SeaEvents.h"
#include "records/Player.h"
#include "records/Sea.h"

void SubmarinePierBoxesBoard::Start() {
    EventManager::AddListener<E_BoxesUpdate, &SubmarinePierBoxesBoard::Refresh>(this);
    Refresh();
}

bool SubmarinePierBoxesBoard::HasButler() {
    const auto& expedition = *FarmOnScreen().player.Expedition;
    return expedition.Timer && expedition.Boxes.empty();
}

void SubmarinePierBoxesBoard::Refresh() {
    const auto& expedition = *FarmOnScreen().player.Expedition;
    Host().Need("butler").SetActive(HasButler());
    for (std::size_t i = 0; Object* place = Host().Find("box" + std::to_string(i + 1)); ++i) {
        const bool taken = i < expedition.Boxes.size();
        place->Need("crate").SetActive(taken);
        place->Need("tick").SetActive(taken && expedition.Boxes[i].Filled);
    }
}
