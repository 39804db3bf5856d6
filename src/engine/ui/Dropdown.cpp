#include "engine/ui/Dropdown.h"

#include "engine/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Templates.h"

inline namespace Engine {

void Dropdown::Awake() {
    _list = Host().Need("List");
    _list->SetActive(false);
}

void Dropdown::SetOptions(std::vector<std::string> options, int value) {
    Fold();
    _options = std::move(options);
    _value = -1;
    SetValue(value, false);
}

void Dropdown::SetValue(int index, bool notify) {
    bool changes = index != _value;
    _value = index;
    Host().Need<Label>("Caption").SetText(std::size_t(index) < _options.size() ? _options[std::size_t(index)] : "");
    if (notify && changes) OnValueChanged(index);
}

void Dropdown::Unfold() {
    if (_unfolded || !MayUse() || !_list) return;
    _unfolded = true;
    for (Object* row : _list->Children()) row->Destroy();
    for (std::size_t i = 0; i < _options.size(); ++i) {
        Object* row = Templates::Make(Row, _list.Get());
        if (!row) return;
        if (Label* label = row->GetInChildren<Label>()) label->SetText(_options[i]);
        if (Button* button = row->GetInChildren<Button>())
            button->OnClick.Listen(*this, [this, i] {
                Fold();
                SetValue(int(i));
            });
    }
    // While open, the list is a child of the canvas, to be drawn above everything else. It keeps its place and size.
    Canvas* canvas = GetInParents<Canvas>();
    if (!canvas) return;
    RectTransform& rect = *_list->Rect;
    _home = {rect.AnchorMin(), rect.AnchorMax(), rect.AnchoredPosition(), rect.SizeDelta()};
    Vec3 place = _list->WorldPosition();
    rect.Set({0.5f, 0.5f}, {0.5f, 0.5f}, rect.Pivot(), {0, 0}, rect.Size());
    _list->SetParent(&canvas->Host());
    _list->SetWorldPosition(place);
    _list->SetActive(true);
}

void Dropdown::Fold() {
    if (!_unfolded) return;
    _unfolded = false;
    if (!_list) return;
    _list->SetActive(false);
    _list->SetParent(&Host());
    _list->Rect->Set(_home.anchorMin, _home.anchorMax, _list->Rect->Pivot(), _home.position, _home.size);
}

void Dropdown::Update() {
    if (!_unfolded || !_list) return;
    for (const Pointer& pointer : Input::Pointers())
        if (pointer.Pressed && !_list->Rect->Covers(pointer.Position) && !Host().Rect->Covers(pointer.Position)) Fold();
}

}  // namespace Engine
