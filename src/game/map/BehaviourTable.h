#pragma once

#include <memory>
#include <string_view>
#include <type_traits>

class Building;
class BuildingBehaviour;
namespace Net::Static {
struct BuildData;
}

// A row of the table in game/farm/Behaviours.cpp. `Behaves<BenchBehaviour>` fills its last member.
struct BehaviourRow {
    struct Class {
        std::unique_ptr<BuildingBehaviour> (*make)(Building&) = nullptr;  // null: the object does not react
        bool updates = false, ticks = false, looks = false;  // overrides Update, OneSecondUpdate, OnEnable or OnDisable
    };
    std::string_view group;  // "": every group without a row of its own
    std::string_view id;     // "": every other kind of the group
    Class behaviour;
};
template <class T>
constexpr BehaviourRow::Class Behaves{
    [](Building& building) -> std::unique_ptr<BuildingBehaviour> { return std::make_unique<T>(building); },
    !std::is_same_v<decltype(&T::Update), void (BuildingBehaviour::*)()>,
    !std::is_same_v<decltype(&T::OneSecondUpdate), void (BuildingBehaviour::*)()>,
    !std::is_same_v<decltype(&T::OnEnable), void (BuildingBehaviour::*)()> ||
        !std::is_same_v<decltype(&T::OnDisable), void (BuildingBehaviour::*)()>};
// The class for a kind, by its group and id.
const BehaviourRow::Class& FindBehaviour(std::string_view group, std::string_view id);
// True for kinds whose function isn't in the game yet. A tap on one says so, and it can't be bought.
bool IsUpcoming(const Net::Static::BuildData& kind);
