#include "game/ui/Scrollers.h"

#include "engine/Tween.h"
#include "engine/ui/Button.h"
#include "game/core/ProjectUtils.h"
#include "game/ui/WindowClass.h"

namespace {
float Whole(float value) { return std::floor(value + 0.5f); }
float NearestEven(float value) { return std::nearbyint(value); }  // halves to the even number
}  // namespace

float Scroller::ScrollDuration() {
    const float seconds = ProjectUtils::GetConstFloat("scrollDuration");
    return seconds > 0 ? seconds : 0.25f;
}

void Scroller::Read(const Attributes& attributes) {
    HideBackButton = attributes.Flag("hideBack");
    HideOnButton = attributes.Flag("hideOn");
    ScrollToEndMode = attributes.Flag("toEnd");
    _step = attributes.Number("step", 0);
}

void Scroller::Awake() {
    _scroll = Host().GetInChildren<ScrollRect>();
    _buttonBack = Host().Find("ButtonBack");
    _buttonOn = Host().Find("ButtonOn");
    auto bind = [&](const Ref<Object>& object, void (Scroller::*click)()) {
        if (Button* button = object ? object->Get<Button>() : nullptr)
            button->OnClick.Listen(*this, [this, click] { (this->*click)(); });
    };
    bind(_buttonBack, &Scroller::ButtonBack_Click);
    bind(_buttonOn, &Scroller::ButtonOn_Click);
    if (!_scroll) return;
    _scroll->OnValueChanged.Listen(*this, [this](Vec2) { UpdateControlButtons(); });
    auto& events = _scroll->Host().GetOrAdd<ScrollEvents>();
    events.OnBeginDragAction = [this] {
        if (_tween) _tween->Kill();  // the finger stops the animation
    };
    events.OnEndDragAction = [this] { ScrollToPoint(); };
    events.OnWheelAction = [this] {
        constexpr float kPause = 0.2f;  // seconds without a turn of the wheel; a touchpad sends many small turns
        if (_tween) _tween->Kill();
        CancelInvoke("rest");
        Invoke("rest", kPause, [this] { ScrollToPoint(); });
    };
}

// Measures the cells that are there now, as a list may be filled at any time.
float Scroller::CellSize() const {
    if (_step > 0) return _step;
    const auto* grid = _scroll->Content->Get<GridLayout>();
    if (grid) return std::max(1.f, Along(grid->Cell, _axis) + Along(grid->Spacing, _axis));
    const auto* line = _scroll->Content->Get<LineLayout>();
    for (const Object* cell : _scroll->Content->Host().Children())
        if (cell->ActiveSelf() && cell->Rect)
            return std::max(1.f, Along(cell->Rect->Size(), _axis) + (line ? Along(line->Spacing, _axis) : 0));
    return 1;
}

void Scroller::ShowWholeCells() {
    RectTransform& window = *_scroll->Window();
    const auto* layout = _scroll->Content->Get<LayoutGroup>();
    if (&window.Host() == &_scroll->Host() || !layout) return;
    const float room = Along(_scroll->Host().Rect->Size(), _axis), cell = CellSize();
    const float edges = _axis ? layout->Pad.top + layout->Pad.bottom : layout->Pad.left + layout->Pad.right;
    const float around = edges - Along(layout->Spacing, _axis);
    const float cells = std::floor((room - around) / cell);
    _whole = cells >= 1 && Whole(Along(_scroll->Content->Size(), _axis)) > room;
    const float spare = _whole ? std::floor((room - around - cells * cell) / 2) : 0;
    Vec2 inset;
    Along(inset, _axis) = spare;
    if (window.OffsetMin() == inset && window.OffsetMax() == Vec2{} - inset) return;
    window.SetOffsets(inset, Vec2{} - inset);
    UpdateLayouts();
}

float Scroller::OnCell(float place) const { return _whole ? NearestEven(place / CellSize()) * CellSize() : place; }

bool Scroller::Measure() {
    if (!_scroll || !_scroll->Content) return false;
    UpdateLayouts();
    ShowWholeCells();
    _viewportSize = Whole(Along(_scroll->Window()->Size(), _axis));
    _contentSize = Whole(Along(_scroll->Content->Size(), _axis));
    constexpr float kTurn = 100;  // pixels: a step of the wheel scrolls at least this far
    _scroll->WheelSensitivity = std::ceil(kTurn / CellSize()) * CellSize();
    return true;
}

void Scroller::MoveTo(float place, bool animated, bool finishFirst) {
    if (finishFirst && _tween) _tween->Complete();
    if (!animated) {
        SetPlace(place);
        return UpdateControlButtons();
    }
    const auto move = [this](float now) {
        SetPlace(now);
        _scroll->Velocity = {};  // of the spring, if the list was pulled past its end; the list would drift on afterwards
    };
    _tween = &ValueTo(*this, Place(), place, ScrollDuration(), move).OnComplete([this] { UpdateControlButtons(); });
}

void Scroller::ScrollToStart(bool animated) {
    if (!Measure()) return;
    _scroll->Velocity = {};
    MoveTo(0, animated);
}

void Scroller::ScrollToEnd(bool animated) {
    if (!Measure()) return;
    _scroll->Velocity = {};
    if (_contentSize > _viewportSize)
        MoveTo(EndPlace(), animated);
    else
        UpdateControlButtons();  // the list may have been longer, and had arrows
}

void Scroller::ScrollToPoint() {
    if (!_scroll || !_scroll->Content || _scroll->IsDragged() || AtEnd() || !Measure()) return;
    _scroll->Velocity = {};
    MoveTo(SnapPlace(), true);
}

void Scroller::UpdateControlButtons() {
    if (!Measure()) return;
    if (_buttonBack) _buttonBack->SetActive(ShowsBack());
    if (_buttonOn) _buttonOn->SetActive(ShowsOn());
}

// ---- horizontal: the place is the content's left offset, 0 or negative -----------------------------------

float HorizontalScroller::Place() const { return _scroll->Content->OffsetMin().x; }
void HorizontalScroller::SetPlace(float place) {
    if (!_scroll || !_scroll->Content) return;
    Vec2 now = _scroll->Content->AnchoredPosition();
    _scroll->Content->SetAnchoredPosition({now.x + place - Place(), now.y});
}

void HorizontalScroller::ButtonBack_Click() {
    if (ScrollToEndMode) return ScrollToStart();
    if (!Measure()) return;
    _scroll->Velocity = {};
    float target = std::min(0.f, OnCell(Place() + _viewportSize));
    MoveTo(target, true);
}

void HorizontalScroller::ButtonOn_Click() {
    if (ScrollToEndMode) return ScrollToEnd();
    if (!Measure()) return;
    _scroll->Velocity = {};
    float target = OnCell(Place() - _viewportSize);
    if (target + _contentSize < _viewportSize) target = EndPlace();
    MoveTo(target, true);
}

void HorizontalScroller::ScrollToObject(const RectTransform& cell, bool animated) {
    if (!Measure() || _contentSize <= _viewportSize) return;
    _scroll->Velocity = {};
    Rect content = _scroll->Content->Local();
    float left = cell.Host().Position().x + cell.Local().x - content.x;
    MoveTo(std::clamp(OnCell(_viewportSize / 2 - (left + cell.Width() / 2)), EndPlace(), 0.f), animated);
}

float HorizontalScroller::SnapPlace() const { return std::max(EndPlace(), NearestEven(Place() / CellSize()) * CellSize()); }
bool HorizontalScroller::ShowsBack() { return Whole(Place()) < 0 && !HideBackButton && _contentSize > _viewportSize; }
bool HorizontalScroller::ShowsOn() {
    return Whole(Place()) + _contentSize - 2 > _viewportSize && !HideOnButton && _contentSize > _viewportSize;
}

// ---- vertical: the place is how far the content has moved up, 0 or positive ------------------------------

void VerticalScroller::Read(const Attributes& attributes) {
    Scroller::Read(attributes);
    ScrollToElementSize = attributes.Flag("byCell");
}

float VerticalScroller::Place() const { return _scroll->Content->OffsetMax().y; }
void VerticalScroller::SetPlace(float place) {
    if (!_scroll || !_scroll->Content) return;
    Vec2 now = _scroll->Content->AnchoredPosition();
    _scroll->Content->SetAnchoredPosition({now.x, now.y + place - Place()});
}

void VerticalScroller::ButtonBack_Click() {
    if (ScrollToEndMode) return ScrollToStart();
    if (!Measure()) return;
    _scroll->Velocity = {};
    MoveTo(std::max(0.f, Place() - Step()), true, false);
}

void VerticalScroller::ButtonOn_Click() {
    if (ScrollToEndMode) return ScrollToEnd();
    if (!Measure()) return;
    _scroll->Velocity = {};
    float target = Place() + Step();
    if (_contentSize < target + _viewportSize) target = EndPlace();
    MoveTo(target, true, false);
}

float VerticalScroller::SnapPlace() const {
    const float cell = CellSize(), place = std::max(_viewportSize - _contentSize, NearestEven(Place() / cell) * cell);
    return _contentSize - place / 2 - _viewportSize < cell ? EndPlace() : place;
}
bool VerticalScroller::ShowsBack() {
    bool shows = Whole(Place()) > 0 && !HideBackButton;
    OnButtonUpVisible(shows);
    return shows;
}
bool VerticalScroller::ShowsOn() {
    bool shows = _contentSize > Whole(Place()) + _viewportSize && !HideOnButton;
    OnButtonDownVisible(shows);
    return shows;
}

template Component& AddNamed<HorizontalScroller>(Object&);
template Component& AddNamed<ScrollEvents>(Object&);
template Component& AddNamed<VerticalScroller>(Object&);
