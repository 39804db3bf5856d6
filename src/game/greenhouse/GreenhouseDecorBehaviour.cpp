#include "game/greenhouse/GreenhouseDecorBehaviour.h"

#include "game/greenhouse/GreenhouseView.h"
#include "game/greenhouse/Greenhouses.h"
#include "game/map/BuildingView.h"

void GreenhouseDecorBehaviour::Start() {
    if (auto* view = View().Get<GreenhouseView>()) view->ShowBest();
}

void GreenhouseDecorBehaviour::OpenRating() {
    if (auto* view = View().Get<GreenhouseView>()) OpenDecorRating(view->VegetableId());
}
