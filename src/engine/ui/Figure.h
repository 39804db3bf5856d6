#pragma once

#include "engine/draw/Animation.h"
#include "engine/ui/Graphic.h"

inline namespace Engine {

// A figure of moving parts in a window: animations/<name>.json, as the map plays them. Its front pixel stands in the middle of
// the rectangle's lower edge and a sprite pixel is one unit, unless it is to fit. It stands still while it is inactive.
class Figure final : public Graphic {
 public:
    bool KeepAspect = false;  // as large as fits, in the middle; measured at rest and without a skin, so that all skins agree
    float Speed = 1;

    bool Load(std::string_view name);
    bool SetSkin(std::string_view skin);  // "" is its own; false when the figure does not have it
    // Loops when the movement says so. `ended` is called after each pass, and at once for a movement that the figure lacks.
    void Play(std::string_view animation, std::function<void()> ended = {}, float from = 0);
    void Stop() { _player.Stop(); }  // keeps the pose
    const AnimationPlayer& Player() const { return _player; }

    // The child stands on that part from now on and moves with it. False, and a warning, when the figure has no such part.
    bool Attach(Object& child, std::string_view part);

    void Update() override;
    void Draw(Painter& painter) override;
    Wish Wants(int axis) const override;

 private:
    Affine Frame() const;  // from the figure's pixels to the rectangle's
    void PlaceChildren();

    struct Rider {
        Ref<Object> child;
        std::string part;
    };
    std::string _name;
    AnimationPlayer _player;
    ::Rect _bounds;
    std::vector<Rider> _riders;
    float _waiting = 0;
};

}  // namespace Engine
