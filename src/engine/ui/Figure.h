#pragma once

#include "engine/draw/Animation.h"
#include "engine/ui/Graphic.h"

inline namespace Engine {

// An animated figure in a window, from animations/<name>.json like those on the map. Its front pixel is at the middle of the
// rectangle's lower edge and a sprite pixel is one canvas unit, unless KeepAspect is set. It pauses while it is inactive.
class Figure final : public Graphic {
 public:
    bool KeepAspect = false;  // scaled to fit the rectangle, centred; all skins have the same scale
    float Speed = 1;

    bool Load(std::string_view name);
    bool SetSkin(std::string_view skin);  // "": none; false when the figure does not have it
    // Loops unless the figure's file says "loop": false. `ended` is called after each pass, or at once if there is no such
    // animation.
    void Play(std::string_view animation, std::function<void()> ended = {}, float from = 0);
    void Stop() { _player.Stop(); }  // keeps the pose
    const AnimationPlayer& Player() const { return _player; }

    // From now on the child follows that part of the figure. Returns false and logs a warning when there is no such part.
    bool Attach(Object& child, std::string_view part);

    void Update() override;
    void Draw(Painter& painter) override;
    SizeHint GetSizeHint(int axis) const override;

 private:
    Affine Frame() const;  // converts the figure's pixels to the rectangle's coordinates
    void PlaceChildren();

    struct Attachment {
        Ref<Object> child;
        std::string part;
    };
    std::string _name;
    AnimationPlayer _player;
    ::Rect _bounds;
    std::vector<Attachment> _attached;
    float _waiting = 0;
};

}  // namespace Engine
