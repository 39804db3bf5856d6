#pragma once

#include <algorithm>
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
