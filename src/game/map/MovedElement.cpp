#include "game/map/MovedElement.h"

#include "engine/Tween.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/Global.h"
#include "game/map/Game.h"
#include "game/map/SelectorBuild.h"
#include "game/ui/PanelProductDescription.h"
#include "game/ui/Scrollers.h"

namespace {
Game* TheGame() { return Global::Instance() ? Game::Here() : nullptr; }

float ShareOfHeight(float pixels) { return pixels / float(std::max(1, Screen::Height())) * 100; }
}  // namespace

void MovedElement::Init(ScrollRect* scrollArea, bool anyAnglesDrag, bool moveable) {
    BaseElement::Init(true, false);
    _scrollArea = scrollArea;
    _scrollEvents = scrollArea ? scrollArea->Get<ScrollEvents>() : nullptr;
    AnyAnglesDrag = anyAnglesDrag;
    Moveable = moveable;
    if (Icon) Icon->Host().SetActive(true);
}

void MovedElement::OnBeginDrag(PointerEvent& event) {
    if (_scrollArea) _scrollArea->OnBeginDrag(event);
    if (_scrollEvents) _scrollEvents->OnBeginDrag(event);
    if (!_move && !Moveable) return;
    _scrollsList = false;
    _dragBegan = event.Position;
    _beginDrag = true;
}

void MovedElement::OnDrag(PointerEvent& event) {
    _pointer = event.Position;
    if (_beginDrag && _move) return OnDragMove(event);
    if (_scrollArea) _scrollArea->OnDrag(event);
    if (!_beginDrag || !TheGame() || TheGame()->GameMode == GameMode::UseTool || !Moveable || _scrollsList) return;
    if (!AnyAnglesDrag) {
        Vec2 way = event.Position - _dragBegan;
        if (ShareOfHeight(way.Length()) < 2.5f) return;
        float angle = std::acos(std::clamp(way.x / way.Length(), -1.f, 1.f)) * 57.29578f;
        if (angle < 30 || angle > 150) {  // along the list
            _scrollsList = true;
            return;
        }
    }
    StartMove(event);
}

void MovedElement::StartMove(PointerEvent& event) {
    if (Icon) Icon->Host().SetActive(false);
    if (TextCount) TextCount->Host().SetActive(false);
    if (!_descriptionMove) {
        _wantsShortTap = _wantsLongTap = false;
        PanelSystem::Close<PanelProductDescription>({}, true);
    }
    Game& game = *TheGame();
    game.GameMode = GameMode::UseTool;
    game.MovedElement = this;
    if (game.SelectorBuild) game.SelectorBuild->Hide();
    // The cell keeps its distance from the point where it was pressed, however fast the finger moves.
    _fromFinger = Host().WorldPosition().xy() - event.PressPosition;
    if (float length = _fromFinger.Length(), longest = float(Screen::Height()) * 0.1f; length >= longest && length > 0)
        _fromFinger = _fromFinger * (longest / length);
    _cursor = DraggedElement::Instance();
    if (_cursor) {
        if (_cursor->Icon && Icon) _cursor->Icon->SetSprite(Icon->Sprite());
        _cursor->Host().SetWorldPosition(event.Position + _fromFinger);
        _cursor->Host().SetActive(true);
    }
    _move = true;
    HasWorked = false;
    _lastMousePos = {-1e6f, 0};
    OnBeginMove(event);
}

void MovedElement::Update() {
    BaseElement::Update();
    if (!_move || _pointer == _lastMousePos) return;
    _lastMousePos = _pointer;
    Vec2 place = _lastMousePos + _fromFinger;
    if (_cursor) _cursor->Host().SetWorldPosition(place);
    if (_descriptionMove && _cursor)
        if (auto* panel = PanelSystem::Get<PanelProductDescription>()) panel->Reposition(*_cursor->Host().Rect);
    OnMove(Vec3(place) + _toolDelta);
}

void MovedElement::OnEndDrag(PointerEvent& event) {
    if (_scrollArea) _scrollArea->OnEndDrag(event);
    if (_scrollEvents) _scrollEvents->OnEndDrag(event);
    _beginDrag = false;
}

void MovedElement::StopMove(PointerEvent* event) {
    if (!_move && !Moveable) return;
    _wantsShortTap = _wantsLongTap = true;
    _beginDrag = false;
    if (!_move) return;
    _move = false;
    if (Game* game = TheGame()) {
        game->SetGameModeNormal();
        game->MovedElement = nullptr;
    }
    if (_cursor) {
        _cursor->Host().SetActive(false);
        _cursor->CounterPanel->SetActive(false);
        if (_cursor->Icon) _cursor->Icon->SetSprite(Sprite());
    }
    if (Icon) Icon->Host().SetActive(true);
    if (TextCount) TextCount->Host().SetActive(true);
    OnEndMove(event);
}

void MovedElement::OnPointerUp(PointerEvent& event) {
    BaseElement::OnPointerUp(event);
    StopMove(event.Cancelled ? nullptr : &event);  // a cancelled touch, for instance by a phone call, must not use the tool
}

void MovedElement::EndMove() {
    if (ByTouch()) CloseTooltip();
    StopMove(nullptr);
}

// Something has closed the panel of this cell, which will therefore not hear that the finger is lifted.
void MovedElement::OnHidden() {
    BaseElement::OnHidden();
    if (_move) StopMove(nullptr);
}

void MovedElement::ResetElement() {
    if (_move && Icon) Icon->Host().SetScale(1);
    StopMove(nullptr);
}

void MovedElement::HidePanels() {
    PanelSystem::Close<PanelProductDescription>();
    if (HideActions) HideActions();
    PanelSystem::Close("PanelSlotProcess", {}, true);
}

// ---- the cursor ---------------------------------------------------------------------------------

DraggedElement* DraggedElement::Instance() {
    static Ref<DraggedElement> one;
    if (one || !PanelSystem::Here() || !Templates::Has("DraggedElement")) return one.Get();
    Object* made = Templates::Make("DraggedElement", &Canvas::Make("Cursor", CanvasOrder::kCursor).Host());
    one = made ? &made->Add<DraggedElement>() : nullptr;
    if (made) made->SetActive(false);
    return one.Get();
}

void DraggedElement::Awake() {
    Icon = &Host().Need<Image>("Icon");
    Effect = Get<UIEffect>();
    CounterPanel = &Host().Need("CounterPanel");
    CounterText = &Host().Need<Label>("CounterText");
    CounterPanel->SetActive(false);
}

void DraggedElement::StartSickleAnimation() {
    if (!_sicleAnim)
        _sicleAnim = &TurnTo(Icon->Host(), -25, 0.25f).SetLoops(2, LoopType::Yoyo).Keep();
    else if (!_sicleAnim->IsPlaying())
        _sicleAnim->Restart();
}
