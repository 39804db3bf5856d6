#pragma once

#include "../GameTest.h"
#include "base/Paths.h"
#include "engine/Files.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Templates.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/Interface.h"
#include "game/ui/PanelSystem.h"

// The farm scene with the game's own templates and nothing on the farm.
class WindowTest : public GameTest {
 protected:
    WindowTest() {
        Screen::Resize(1440, 810);
        if (!Sprites::Has("ui/window")) Sprites::Open(BuildFolder("/sprites"));
        Templates::Open(Files::Content("templates"));
        StartInterface();
        Scenes::Define({"Main", [] {}, {}});
        Scenes::Load("Main");
        Frame();
    }
    ~WindowTest() override {
        EventSystem::Clear();
        World::Clear();
        Templates::Clear();
    }
    // Taps the widget as a finger does; false when something else lies over it.
    static bool Tap(Object& widget) {
        UpdateLayouts();
        Vec2 at = widget.Rect->OnScreen().Center();
        Object* top = EventSystem::TopAt(at);
        while (top && top != &widget) top = top->Parent();
        EventSystem::Press(0, at);
        EventSystem::Release(0, at);
        return top;
    }
};
