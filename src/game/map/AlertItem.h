#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/Names.h"
#include "engine/Object.h"
#include "engine/draw/MapPointer.h"
#include "engine/draw/Sprite.h"

// A bubble above a building that can be tapped. Its icon shows what the building has made or needs.
class AlertItem final : public Component, public IMapPointer {
 public:
    static AlertItem& Make(Object* parent);

    std::string Pid;                                               // id of the product that it shows
    AlertItem& SetIconSprite(Sprite sprite, bool ifNull = false);  // `ifNull`: only when it has no icon yet
    AlertItem& SetCounter(std::int64_t count);                     // hidden when below 2
    AlertItem& SetOnClickHandler(std::function<void()> handler);
    AlertItem& SetPID(std::string_view pid);
    AlertItem& Enable();
    AlertItem& Disable();
    AlertItem& AnimationEnable();
    AlertItem& AnimationDisable();
    void SetCompletionMark(bool isCompleted);
    void Reset();
    bool IsNotUP() const { return _movedTouch; }  // the finger has moved, so its release is no tap

    void PointerDown() override;
    void PointerDrag() override;
    void PointerUp() override;

 private:
    Ref<SpriteRenderer> _icon, _completedIcon;
    Ref<WorldText> _counter;
    std::function<void()> _onClick;
    Vec2 _downPos;
    bool _movedTouch = false;
};
