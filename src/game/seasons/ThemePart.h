#pragma once

#include <string>

#include "game/ui/BaseElement.h"

// Seasons share their windows, but each has its own pictures and colours: sprites/seasons/<design>_... and colour sets of the
// same names. Dress applies them to all objects below `root` that have a ThemePart (templates/Seasons.xml).
void Dress(Object& root, const std::string& design);
bool HasTheme(const std::string& design);
