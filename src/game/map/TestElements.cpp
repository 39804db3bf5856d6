#include "game/core/DebugX.h"
#include "game/map/MovedElement.h"
#include "game/ui/WindowClass.h"

// Cells for trying out the gestures: they only write them into the log.
class TestTapedElement final : public BaseElement {
 public:
    void OnClick() override { DebugX::Log("Click!"); }
    void OnShortTap() override { DebugX::Log("SHORT TAP!"); }
    void OnLongTap() override { DebugX::Log("LONG TAP!"); }
};

class TestMovedElement final : public MovedElement {
 public:
    void OnClick() override { DebugX::Log("Click!"); }
    void OnShortTap() override { DebugX::Log("SHORT TAP!"); }
    void OnLongTap() override { DebugX::Log("LONG TAP!"); }

 protected:
    void OnMove(Vec3) override { DebugX::Log("MOVE!"); }
    void OnBeginMove(PointerEvent&) override { DebugX::Log("BEGIN MOVE!"); }
    void OnEndMove(PointerEvent*) override { DebugX::Log("END MOVE!"); }
};

template Component& AddNamed<TestMovedElement>(Object&);
template Component& AddNamed<TestTapedElement>(Object&);
