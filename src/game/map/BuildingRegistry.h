#pragma once

#include <unordered_map>
#include <vector>

#include "game/map/Building.h"

// The buildings on the map, in the order in which they were added.
class BuildingRegistry {
 public:
    void Add(Building& building);  // throws a Fault when the id is taken
    void Remove(std::int64_t id);
    Building* Find(std::int64_t id) const;
    const std::vector<Ref<Building>>& OfKind(const Net::Static::BuildData* kind) const;  // destroyed ones are null

    // The first building for which `holds` returns true, or null.
    template <class Holds>
    Building* First(Holds&& holds) const {
        for (const Ref<Building>& building : _all)
            if (building && holds(*building)) return building.Get();
        return nullptr;
    }
    template <class Holds>
    std::vector<Building*> All(Holds&& holds) const {
        std::vector<Building*> found;
        for (const Ref<Building>& building : _all)
            if (building && holds(*building)) found.push_back(building.Get());
        return found;
    }
    std::size_t Count() const { return _all.size(); }

 private:
    std::vector<Ref<Building>> _all;
    std::unordered_map<std::int64_t, Ref<Building>> _byId;
    std::unordered_map<const Net::Static::BuildData*, std::vector<Ref<Building>>> _byKind;
};
