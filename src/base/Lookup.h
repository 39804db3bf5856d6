#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>

template <class List, class T>
bool Contains(const List& list, const T& value) {
    return std::find(std::begin(list), std::end(list), value) != std::end(list);
}

// The value for the key, or a default value (0, "") if the map doesn't have the key.
template <class Map, class Key>
typename Map::mapped_type ValueOf(const Map& map, const Key& key) {
    const auto found = map.find(key);
    return found == map.end() ? typename Map::mapped_type() : found->second;
}

// The first element, or a default value if the list is empty. Lists from the configuration or a server may be empty.
template <class List>
const typename List::value_type& FirstOf(const List& list) {
    static const typename List::value_type none{};
    return list.empty() ? none : list.front();
}

// The first element whose member has the value, or null. Example: FindBy(season.Stages, &Stage::Level, 3).
template <class List, class Member, class T>
auto* FindBy(List& list, Member member, const T& value) {
    const auto found = std::ranges::find(list, value, member);
    return found == std::ranges::end(list) ? nullptr : &*found;
}

// The record with that id in a list of shared_ptrs, or null.
template <class List>
typename List::value_type FindById(const List& list, std::int64_t id) {
    const auto found = std::find_if(list.begin(), list.end(), [&](const auto& one) { return one->Id == id; });
    return found == list.end() ? nullptr : *found;
}
