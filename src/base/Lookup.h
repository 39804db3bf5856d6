#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>

// Whether the list holds the value.
template <class List, class T>
bool Contains(const List& list, const T& value) {
    return std::find(std::begin(list), std::end(list), value) != std::end(list);
}

// The key's value; an empty one (0, "") when the map lacks the key.
template <class Map, class Key>
typename Map::mapped_type ValueOf(const Map& map, const Key& key) {
    const auto found = map.find(key);
    return found == map.end() ? typename Map::mapped_type() : found->second;
}

// The first of a list; an empty one where somebody has sent a list without any.
template <class List>
const typename List::value_type& FirstOf(const List& list) {
    static const typename List::value_type none{};
    return list.empty() ? none : list.front();
}

// The first whose member has the value, as in FindBy(season.Stages, &Stage::Level, 3); null when none does.
template <class List, class Member, class T>
auto* FindBy(List& list, Member member, const T& value) {
    const auto found = std::ranges::find(list, value, member);
    return found == std::ranges::end(list) ? nullptr : &*found;
}

// Of a list of shared records the one with that id; null when there is none.
template <class List>
typename List::value_type FindById(const List& list, std::int64_t id) {
    const auto found = std::find_if(list.begin(), list.end(), [&](const auto& one) { return one->Id == id; });
    return found == list.end() ? nullptr : *found;
}
