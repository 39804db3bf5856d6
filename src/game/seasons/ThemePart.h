#pragma once

#include <string>

#include "game/ui/BaseElement.h"

// Seasons share their windows, but each has pictures and colours of its own: sprites/seasons/<design>_... and the colour sets of
// the same names. All pieces below the object (class ThemePart in templates/Seasons.xml) change into those.
void Dress(Object& root, const std::string& design);
bool HasTheme(const std::string& design);
