// Lists the visible objects of the interface as Touchables, for scripts and tests.
#include "engine/Touchables.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextField.h"

inline namespace Engine {

namespace {

bool IsBelow(const Object* object, const Object& above) {
    for (; object; object = object->Parent())
        if (object == &above) return true;
    return false;
}

// "DialogShop/wheat/ButtonBuy": the window, the cells between and the object itself.
std::string PathOf(const Object& object) {
    std::string path = object.Name;
    for (const Object* above = object.Parent(); above; above = above->Parent())
        if (!above->Tag.empty()) path = above->Name + "/" + path;
    return path;
}

void CollectText(const Object& object, std::string& text) {
    if (Label* label = object.Get<Label>(); label && !label->Text().empty())
        text += (text.empty() ? "" : " ") + WithoutTags(label->Text());
    for (Object* child : object.Children())
        if (child->ActiveSelf()) CollectText(*child, text);
}

bool TakesTaps(const Object& object) {
    for (auto& component : object.Components())
        if (component->IsActiveAndEnabled() &&
            (dynamic_cast<IPointerClick*>(component.get()) || dynamic_cast<Selectable*>(component.get())))
            return true;
    return false;
}

// Lists what can be tapped, and the texts outside of that. Texts inside a button are the button's text.
void List(const Object& object, bool within, std::vector<Touchable>& found) {
    auto& children = object.Children();
    bool taps = TakesTaps(object);
    const Label* label = object.Get<Label>();
    for (std::size_t i = children.size(); i-- > 0;)
        if (children[i]->ActiveSelf() && children[i]->Rect) List(*children[i], within || taps, found);
    if (!taps && (within || !label || label->Text().empty())) return;

    Touchable one;
    one.Name = PathOf(object);
    one.Place = object.Rect->OnScreen();
    one.Button = taps;
    CollectText(object, one.Text);
    // Find a point, preferably near the middle, at which nothing covers it.
    Rect screen{0, 0, float(Screen::Width()), float(Screen::Height())};
    one.Point = one.Place.Center();
    one.Reachable = false;
    constexpr float kShares[] = {0.5f, 0.3f, 0.7f, 0.1f, 0.9f};
    auto reaches = [&](Vec2 point) {
        Object* top = EventSystem::TopAt(point);
        return screen.Contains(point) &&
               (taps ? top && IsBelow(top, object) : !top || IsBelow(top, object) || IsBelow(&object, *top));
    };
    for (float y : kShares)
        for (float x : kShares) {
            Vec2 point{one.Place.x + one.Place.w * x, one.Place.y + one.Place.h * y};
            if (!one.Reachable && reaches(point)) one.Point = point, one.Reachable = true;
        }
    if (Selectable* selectable = object.Get<Selectable>(); selectable && !selectable->MayUse()) one.Reachable = false;
    found.push_back(std::move(one));
}

}  // namespace

void ListInterface(Canvas& canvas) {
    const auto list = [&canvas](std::vector<Touchable>& found) {
        UpdateLayouts();
        if (canvas.IsActiveAndEnabled()) List(canvas.Host(), false, found);
    };
    Touchables::Provide(canvas, list, {}, 100);
}

}  // namespace Engine
