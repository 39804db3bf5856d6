#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Vector.h"

inline namespace Engine {

struct SpriteData;
struct AnimationFile;

// Figures are read anew when they are next asked for: from the content's "animations", or from another folder for tests. Each
// file holds the parts of one figure, its skins and its movements.
void OpenAnimations(const std::string& folder = {});

struct PlayOptions {
    bool loop = true;
    float from = 0;                // share of the movement at which it starts; 1 shows the end at once
    std::function<void()> onPass;  // after each pass
};

// A figure made of parts, and where it is in its movement. Between two keys a value runs smoothly and never beyond them.
class AnimationPlayer {
 public:
    bool Load(std::string_view name);     // false, with one warning, when there is no such file
    bool SetSkin(std::string_view skin);  // "" is its own; false when the figure does not have it
    std::vector<std::string> Animations() const;
    bool Has(std::string_view animation) const;
    bool Loops(std::string_view animation) const;      // as its file says: "loop": false
    float Duration(std::string_view animation) const;  // 0 when it has none of that name
    void Play(std::string_view animation, PlayOptions options = {});
    void Stop();  // keeps the pose
    bool IsPlaying() const { return _playing; }
    const std::string& Playing() const { return _name; }
    float Progress() const;  // 0 to 1 within the present pass

    // Returns whether the pose may have changed.
    bool Step(float seconds);

    struct Part {
        const SpriteData* sprite;
        Affine place;  // from the sprite's pixels (y up, from its lower left) to pixels from the figure's front
        float alpha;
        bool moves;  // a track moves it, so that it may stand between two pixels
    };
    void Pose(std::vector<Part>& parts) const;  // in the order of drawing
    Rect Bounds() const;                        // around all parts, from the figure's front
    // Where a part stands now, from the figure's front; empty when there is none of that name.
    std::optional<Vec2> PlaceOf(std::string_view part) const;

 private:
    void Work(std::vector<Part>& poses, std::vector<Affine>& places) const;  // of all parts, as the file lists them

    std::shared_ptr<const AnimationFile> _file;
    const struct Movement* _movement = nullptr;
    int _skin = -1;
    std::string _name;
    float _time = 0;
    bool _playing = false, _loop = true;
    std::function<void()> _onPass;
};

}  // namespace Engine
