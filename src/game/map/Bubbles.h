#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "game/map/AlertItem.h"

class BuildingView;

// What map objects hang above themselves. Each is made hidden below the given object.

// A short text that rises, stays long enough to be read, and fades.
class InfoText final : public Component {
 public:
    static InfoText& Make(BuildingView& view);                   // at the middle of its footprint
    static void Say(BuildingView& view, std::string_view text);  // with the one that the building has
    static void Hush();                                          // the player has turned to something else
    static bool IsShown() { return _said && _said->Host().Active(); }
    void Init(std::string_view text);

 private:
    static inline Ref<InfoText> _said;
    Ref<WorldText> _text;
    Ref<SpriteRenderer> _shade;  // lets it be read above anything
};

// The tool that clears an object.
class InfoRemoveItem final : public Component {
 public:
    static InfoRemoveItem& Make(Object* parent, std::string_view tool);
    void SetVisibility(bool state);

 private:
    Ref<SpriteRenderer> _icon, _back, _daw;
};

// Bubbles in a row that hop: the goods that wait in a building.
class ProduceAlert final : public Component {
 public:
    static ProduceAlert& Make(Object* parent, int count);
    int Count() const { return int(_items.size()); }
    AlertItem* Get(int index) const;  // null beyond the last
    void Show(int used);              // the first ones, in the middle; all others are reset
    struct Goods {
        std::string Product;
        std::int64_t Count = 1;
        std::function<void()> OnTap = {};
    };
    void Show(std::vector<Goods> ready);  // a bubble each
    void ResetAll();
    void OnEnable() override;
    void OnDisable() override;

 private:
    Ref<Object> _content;
    std::vector<Ref<AlertItem>> _items;
};

// An icon that turns for ever: degrees a second, clockwise below 0.
class Spinner final : public Component {
 public:
    static constexpr float kWaitResponse = -200;
    static Spinner& Make(Object* parent, std::string_view sprite, float speed);
    // Above a building for which the server is asked, as soon as that takes a while.
    static void ShowWaiting(BuildingView& view, bool waits);
    float Speed = kWaitResponse;
    void OnEnable() override;
    void OnDisable() override;
};
