#pragma once

#include <gtest/gtest.h>

#include "base/Log.h"
#include "engine/World.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Templates.h"

// A canvas on a screen of 1440 x 810, where a unit is a pixel.
class UiTest : public testing::Test {
 protected:
    UiTest() {
        Screen::Resize(1440, 810);
        _sink = AddLogSink([this](LogLevel, std::string_view line) { log += std::string(line) + "\n"; });
        canvas = &Canvas::Make("Canvas").Host();
    }
    ~UiTest() override {
        World::Clear();
        EventSystem::Clear();
        Templates::Clear();
        RemoveLogSink(_sink);
        EXPECT_EQ(LoggedFaults(), _faults) << log;
    }
    // Makes the object that the template in `xml` describes.
    Object& Build(const std::string& xml) {
        Templates::AddText("Test.xml", xml);
        Object& made = *Templates::Make("Test", canvas);
        UpdateLayouts();
        return made;
    }
    static void Frames(int count) {
        for (int i = 0; i < count; ++i) World::Frame(0.02f), UpdateLayouts();
    }

    Object* canvas;
    std::string log;

 private:
    int _sink = 0, _faults = LoggedFaults();
};

inline std::string Text(const Rect& r) {
    auto number = [](float f) { return std::to_string(int(std::lround(f))); };
    return number(r.x) + " " + number(r.y) + " " + number(r.w) + " " + number(r.h);
}
