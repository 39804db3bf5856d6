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

// Forgets all animation files that were read. From then on they come from this folder; "": from the game's content. Each file
// describes one figure: its parts, its skins and its animations.
void OpenAnimations(const std::string& folder = {});

struct PlayOptions {
    bool loop = true;
    float from = 0;                // where it starts: 0 is the beginning of the animation, 1 its end
    std::function<void()> onPass;  // after each pass
};

// Plays the animations of one figure, which is made of parts. Values change smoothly from one keyframe to the next.
class AnimationPlayer {
 public:
    bool Load(std::string_view name);     // false when the file is missing or invalid; that is logged once
    bool SetSkin(std::string_view skin);  // "": none; false when the figure does not have it
    std::vector<std::string> Animations() const;
    bool Has(std::string_view animation) const;
    bool Loops(std::string_view animation) const;      // unless the figure's file says "loop": false
    float Duration(std::string_view animation) const;  // seconds; 0 when there is no such animation
    void Play(std::string_view animation, PlayOptions options = {});
    void Stop();  // keeps the pose
    bool IsPlaying() const { return _playing; }
    const std::string& Playing() const { return _name; }
    float Progress() const;  // 0 to 1 within the current pass

    // Returns whether the pose may have changed.
    bool Step(float seconds);

    struct Part {
        const SpriteData* sprite;
        Affine place;  // converts the sprite's pixels (y up, from its lower left) to pixels from the figure's front
        float alpha;
        bool moves;  // the animation moves it; it should be drawn at fractions of a pixel
    };
    void Pose(std::vector<Part>& parts) const;  // in the order of drawing
    Rect Bounds() const;                        // the box around all parts, from the figure's front
    // Where a part is now, in pixels from the figure's front; empty when there is no such part.
    std::optional<Vec2> PlaceOf(std::string_view part) const;

 private:
    // Both get an entry for each part, in the order of AnimationFile::parts.
    void ComputePoses(std::vector<Part>& poses, std::vector<Affine>& places) const;

    std::shared_ptr<const AnimationFile> _file;
    const struct Movement* _movement = nullptr;
    int _skin = -1;
    std::string _name;
    float _time = 0;
    bool _playing = false, _loop = true;
    std::function<void()> _onPass;
};

}  // namespace Engine
