// figure NAME OUT.png [ANIMATION [SKIN [SPRITE]]]: draws twelve moments of an animated figure into one picture, each on top of
// SPRITE if one is given. Without ANIMATION, it only lists the figure's animations.
//
//     ninja -C build figure && build/figure hen hen.png walk white map/hen_house

#include <algorithm>
#include <cstdio>

#include "base/Paths.h"
#include "engine/Files.h"
#include "engine/World.h"
#include "engine/draw/Animator.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"

int main(int count, char** words) {
    if (count < 3) return std::fprintf(stderr, "figure NAME OUT.png [ANIMATION [SKIN [SPRITE]]]\n"), 2;
    Files::SetContentFolder(ContentFolder());
    Sprites::Open(BuildFolder("/sprites"));

    constexpr int kColumns = 4, kRows = 3;
    AnimationPlayer atRest;
    if (!atRest.Load(words[1])) return 1;
    const Rect bounds = atRest.Bounds();
    const float wide = std::max(6.0f, bounds.w / kSpritePixels + 1), high = std::max(5.0f, bounds.h / kSpritePixels + 1);
    Screen::Resize(int(kColumns * wide * kSpritePixels), int(kRows * high * kSpritePixels));  // world units for each
    Camera& camera = Object::Make("camera").Add<Camera>();
    camera.Size = kRows * high / 2;
    camera.Background = {0.45f, 0.68f, 0.32f, 1};
    for (int i = 0; i < kColumns * kRows; ++i) {
        Object& object = Object::Make("moment");
        object.SetPosition({(float(i % kColumns) - 1.5f) * wide, (1 - float(i / kColumns)) * high - high * 0.36f});
        if (count > 5) object.Add<SpriteRenderer>().Show(words[5]);
        auto& figure = object.Add<SkeletonAnimator>();
        if (!figure.Load(words[1])) return 1;
        if (count <= 3) {
            for (const std::string& name : figure.Player().Animations())
                std::printf("%s\t%g s\n", name.c_str(), figure.Duration(name));
            return 0;
        }
        if (!figure.Player().Has(words[3])) return std::fprintf(stderr, "%s has no '%s'\n", words[1], words[3]), 1;
        if (count > 4) figure.SetSkin(words[4]);
        figure.Play(words[3], {.from = float(i) / float(kColumns * kRows)});
    }
    Screen::Draw();
    return Screen::Shown().SavePng(words[2]) ? 0 : 1;
}
