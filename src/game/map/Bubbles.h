#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "game/map/AlertItem.h"

class BuildingView;

// Texts, bubbles and icons above map objects. `Make` creates them as children of the given object.

// A short text that rises, stays long enough to be read, and fades.
class InfoText final : public Component {
 public:
    static InfoText& Make(BuildingView& view);                   // at the middle of its footprint
    static void Say(BuildingView& view, std::string_view text);  // shows a text; reuses the building's InfoText if it has one
    static void Hush();                                          // hides the text that is shown
    static bool IsShown() { return _said && _said->Host().Active(); }
    void Init(std::string_view text);

 private:
    static inline Ref<InfoText> _said;
    Ref<WorldText> _text;
    Ref<SpriteRenderer> _shade;  // makes the text readable on any background
};

// Shows the tool that clears an object, once the player has got one.
class InfoRemoveItem final : public Component {
 public:
    static InfoRemoveItem& Make(Object* parent, std::string_view tool);
    void SetVisibility(bool state);

 private:
    Ref<SpriteRenderer> _icon, _back, _daw;
};

// A row of hopping bubbles above a building, for instance one for each of the goods that wait in it.
class ProduceAlert final : public Component {
 public:
    static ProduceAlert& Make(Object* parent, int count);
    int Count() const { return int(_items.size()); }
    AlertItem* Get(int index) const;  // null beyond the last
    void Show(int used);              // centres the first `used` ones and resets the others
    struct Goods {
        std::string Product;
        std::int64_t Count = 1;
        std::function<void()> OnTap = {};
    };
    void Show(std::vector<Goods> ready);  // one bubble for each
    void ResetAll();
    void OnEnable() override;
    void OnDisable() override;

 private:
    Ref<Object> _content;
    std::vector<Ref<AlertItem>> _items;
};

// An icon that keeps turning. The speed is in degrees per second, clockwise below 0.
class Spinner final : public Component {
 public:
    static constexpr float kWaitResponse = -200;
    static Spinner& Make(Object* parent, std::string_view sprite, float speed);
    // Shows a spinner over a building while the server is asked, if that takes longer than a second.
    static void ShowWaiting(BuildingView& view, bool waits);
    float Speed = kWaitResponse;
    void OnEnable() override;
    void OnDisable() override;
};
