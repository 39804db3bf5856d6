#pragma once

#include "game/building/DialogRepair.h"
#include "game/core/EventManager.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/WindowEvents.h"
#include "game/guide/Places.h"
#include "game/guide/TutorialPlowmere.h"
#include "game/map/Building.h"
#include "game/ui/DialogSystem.h"

// Events that end a part of the guide's script (GuidePart::Ends).
namespace GuideEnds {

// The event counts whenever it happens, even before the guide has reached the part.
template <ZelEvent E>
GuideEnd On(bool (*fits)(const E&) = [](const E&) { return true; }) {
    return {fits, [](TutorialPlowmere& guide) { EventManager::AddListener<&TutorialPlowmere::Happened<E>>(&guide); }};
}
// The event counts only while the guide is at the part's step.
template <ZelEvent E>
GuideEnd DuringStep(bool (*fits)(const E&) = [](const E&) { return true; }) {
    GuideEnd end = On<E>(fits);
    end.OnlyDuringStep = true;
    return end;
}

template <GuidePlaces::Kind Window>
GuideEnd Opening() {
    return DuringStep<E_DialogOpen>([](const auto& window) { return window.DialogType == Window; });
}
template <GuidePlaces::Kind Ruin>
GuideEnd OpeningRepairOf() {
    return DuringStep<E_DialogOpen>([](const auto& window) {
        const auto* asks = window.DialogType == "DialogRepair" ? DialogSystem::Get<DialogRepair>() : nullptr;
        return asks && asks->Building && asks->Building->Type() == Ruin;
    });
}
template <GuidePlaces::Kind PartOfName>
GuideEnd Clearing() {
    return On<E_BuildingRemove>(
        [](const auto& gone) { return gone.BuildingData && gone.BuildingData->Type.find(PartOfName) != std::string::npos; });
}

}  // namespace GuideEnds
