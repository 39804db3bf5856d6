#pragma once

#include <cstdint>
#include <string>

// The guide through the first days.
struct E_TutorMapStep_PartComplete {
    std::int32_t StepPart = -1;
};
struct E_TutorMapStep_Complete {
    std::string Step;
};
struct E_DialogTutorialAlfredNextStep {
    std::int32_t TutorialId;
};
struct E_PierBoatArrived {};
