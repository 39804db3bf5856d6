#include "game/map/BehaviourSteps.h"

#include "base/Log.h"
#include "engine/Time.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingView.h"

void BehaviourSteps::Add(BuildingBehaviour& behaviour, const BehaviourRow::Class& steps) {
    if (steps.updates) _updates.emplace_back(behaviour);
    if (steps.ticks) _ticks.emplace_back(behaviour);
    if (steps.looks) _watched.push_back({behaviour});
}

void BehaviourSteps::Frame() {
    const auto run = [](const Ref<BuildingBehaviour>& behaviour, void (BuildingBehaviour::*step)()) {
        if (behaviour) Guarded(behaviour->Building.Type(), [&] { (behaviour.Get()->*step)(); });
    };
    // A step may add or destroy buildings. So the loops use indexes, and entries of destroyed buildings are erased afterwards.
    for (std::size_t i = 0; i < _updates.size(); ++i) run(Ref(_updates[i]), &BuildingBehaviour::Update);
    for (std::size_t i = 0; i < _watched.size(); ++i) {
        const Ref<BuildingBehaviour> behaviour = _watched[i].behaviour;
        if (!behaviour || behaviour->View().Active() == _watched[i].seen) continue;
        _watched[i].seen = !_watched[i].seen;
        run(behaviour, _watched[i].seen ? &BuildingBehaviour::OnEnable : &BuildingBehaviour::OnDisable);
    }
    const auto gone = [](const auto& entry) { return !entry; };
    std::erase_if(_updates, gone);
    std::erase_if(_watched, [](const Watched& entry) { return !entry.behaviour; });

    _due += std::min(1.0f, Time::UnscaledDelta()) * float(_ticks.size());
    for (; _due >= 1; _due -= 1) {
        if (_next >= _ticks.size()) {
            std::erase_if(_ticks, gone);
            _next = 0;
        }
        if (_ticks.empty()) break;
        run(Ref(_ticks[_next++]), &BuildingBehaviour::OneSecondUpdate);
    }
}
