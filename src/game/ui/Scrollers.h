#pragma once

#include "engine/Names.h"
#include "engine/ui/ScrollRect.h"

// Reports when a drag of the scroll view on the same object begins and ends, and when the wheel turns. A cell that passes its
// drags on to the list also calls these methods.
class ScrollEvents final : public Component, public IBeginDrag, public IEndDrag, public IScroll {
 public:
    std::function<void()> OnBeginDragAction, OnEndDragAction, OnWheelAction;

    void OnBeginDrag(PointerEvent&) override {
        if (OnBeginDragAction) OnBeginDragAction();
    }
    void OnEndDrag(PointerEvent&) override {
        if (OnEndDragAction) OnEndDragAction();
    }
    void OnScroll(PointerEvent&) override {
        if (OnWheelAction) OnWheelAction();
    }
};

// Turns the pages of a list with two arrow buttons, and stops it at whole cells after a drag or a turn of the wheel. It belongs
// to an object that contains the list and the arrows "ButtonBack" and "ButtonOn", each of which may be missing. While the list
// is longer than its "Viewport", that shows whole cells only. If the cells have different sizes, set step="..." to the size of
// which each is a multiple.
class Scroller : public Component, public IFromTemplate {
 public:
    bool HideBackButton = false, HideOnButton = false;  // never show that arrow
    bool ScrollToEndMode = false;                       // the arrows jump to the start and to the end

    void ScrollToStart(bool animated = true);
    void ScrollToEnd(bool animated = true);
    void ScrollToPoint();  // moves to the nearest whole cell, unless a finger drags the list
    void UpdateControlButtons();
    virtual void ButtonBack_Click() = 0;
    virtual void ButtonOn_Click() = 0;
    static float ScrollDuration();  // seconds

    void Read(const Attributes& attributes) override;
    void Awake() override;
    void Start() override { UpdateControlButtons(); }

 protected:
    explicit Scroller(int axis) : _axis(axis) {}
    bool Measure();                   // false while there is no list
    virtual float Place() const = 0;  // the scroll position
    virtual void SetPlace(float place) = 0;
    virtual float EndPlace() const = 0;
    virtual float SnapPlace() const = 0;  // where a drag comes to rest
    virtual bool AtEnd() const = 0;       // the end is visible: nothing to snap
    virtual bool ShowsBack() = 0;
    virtual bool ShowsOn() = 0;
    void MoveTo(float place, bool animated, bool finishFirst = true);
    float CellSize() const;  // with the space to the next one
    float OnCell(float place) const;

    int _axis;
    Ref<ScrollRect> _scroll;
    Ref<Object> _buttonBack, _buttonOn;
    float _contentSize = 0, _viewportSize = 0;
    Ref<Tween> _tween;

 private:
    void ShowWholeCells();

    float _step = 0;
    bool _whole = false;
};

class HorizontalScroller final : public Scroller {
 public:
    HorizontalScroller() : Scroller(0) {}
    // Moves the cell to the middle, or as near to it as the list allows.
    void ScrollToObject(const RectTransform& cell, bool animated = true);
    void ButtonBack_Click() override;
    void ButtonOn_Click() override;

 private:
    float Place() const override;
    void SetPlace(float place) override;
    float EndPlace() const override { return _viewportSize - _contentSize; }
    float SnapPlace() const override;
    bool AtEnd() const override { return Place() + _contentSize <= _viewportSize + 2; }
    bool ShowsBack() override;
    bool ShowsOn() override;
};

class VerticalScroller final : public Scroller {
 public:
    VerticalScroller() : Scroller(1) {}
    Signal<bool> OnButtonUpVisible, OnButtonDownVisible;
    bool ScrollToElementSize = false;  // the arrows step by one cell

    void Read(const Attributes& attributes) override;
    void ButtonBack_Click() override;
    void ButtonOn_Click() override;

 private:
    float Step() const { return ScrollToElementSize ? CellSize() : _viewportSize; }
    float Place() const override;
    void SetPlace(float place) override;
    float EndPlace() const override { return _contentSize - _viewportSize; }
    float SnapPlace() const override;
    bool AtEnd() const override { return _contentSize - Place() <= _viewportSize + 2; }
    bool ShowsBack() override;
    bool ShowsOn() override;
};
