#include "game/map/ViewAddons.h"

#include "engine/draw/Renderer.h"
#include "engine/ui/Templates.h"
#include "game/core/EventManager.h"
#include "game/core/Session.h"
#include "game/core/events/MapEvents.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/Game.h"
#include "game/map/MapGrid.h"
#include "game/ui/WindowClass.h"

namespace {

void SetActive(const Ref<Object>& object, bool active) {
    if (object) object->SetActive(active);
}
void SetActive(const std::vector<Ref<Object>>& objects, bool active) {
    for (const Ref<Object>& object : objects) SetActive(object, active);
}

}  // namespace

Object* AddonParts::Find(std::string_view attribute) const {
    const std::string* name = _attributes.Find(attribute);
    return name ? _content.Find(*name) : nullptr;
}

std::vector<Ref<Object>> AddonParts::All(std::string_view attribute) const {
    std::vector<Ref<Object>> found;
    const std::string names = _attributes.Text(attribute);
    for (std::size_t at = 0; at < names.size();) {
        const std::size_t end = std::min(names.find(' ', at), names.size());
        if (Object* object = _content.Find(std::string_view(names).substr(at, end - at))) found.emplace_back(object);
        at = end + 1;
    }
    return found;
}

Ref<WorldText> AddonParts::Text(std::string_view attribute) const {
    const Object* object = Find(attribute);
    return object ? object->Get<WorldText>() : nullptr;
}

void TwoLooks::Read(const AddonParts& parts) {
    _first = parts.All("show");
    _second = parts.All("hide");
}
void TwoLooks::Show(bool first) {
    SetActive(first ? _second : _first, false);
    SetActive(first ? _first : _second, true);
}

BuildingView& ViewAddon::MainView() const { return *Get<BuildingView>(); }

// ---- bubbles

void AlertsView::Read(const AddonParts& parts) {
    AlertsContent = parts.Find("AlertsContent");
    AlwaysShow = parts.Values().Flag("AlwaysShow");
}
void AlertsView::AlertsContentSetActive(bool state) {
    SetActive(AlertsContent, state && (AlwaysShow || !Session::OnFriendFarm()));
}
AlertsView& AlertsView::Of(BuildingView& view) {
    AlertsView& alerts = view.Host().GetOrAdd<AlertsView>();
    if (alerts.AlertsContent) return alerts;
    Object& place = Object::Make("alerts", &view.Host());
    place.SetPosition(view.CenterTopObject);
    alerts.AlertsContent = place;
    return alerts;
}

void InfoView::Read(const AddonParts& parts) { InfoContent = parts.Find("InfoContent"); }
void InfoView::AlertsContentSetActive(bool state) { SetActive(InfoContent, state); }

// ---- work

void ProduceView::Read(const AddonParts& parts) { _looks.Read(parts); }
void ProduceView::Start() { _looks.Show(_isProduce); }
void ProduceView::Show(bool produces) {
    if (std::exchange(_isProduce, produces) == produces) return;
    _looks.Show(produces);
}

// ---- fences

void FenceView::Read(const AddonParts& parts) {
    _left = parts.Find("left");
    _right = parts.Find("right");
}
void FenceView::Awake() { EventManager::AddListener<E_GridGenerated, &FenceView::Refresh>(this); }
void FenceView::Refresh() {
    const BuildingView& own = MainView();
    const Ref<Game> game = Game::Here();
    if (!_left || !_right || !game || !game->Map || !own.Owned()) return;
    const Building* moved = game->MovedBuilding.Get();
    const Cell cell = CoordUtils::DataToGrid(own.BuildData()->X, own.BuildData()->Y);
    const auto joins = [&](Cell step) {
        const BuildingView* other = game->Map->ViewAt(cell + step);
        return moved != own.Owned() && other && other->Owned() && other->Owned() != moved &&
               other->BuildData()->Type == own.BuildData()->Type && other->RegionId == own.RegionId;
    };
    _left->SetActive(joins({0, 1}));
    _right->SetActive(joins({1, 0}));
}

template Component& AddNamed<AlertsView>(Object&);
template Component& AddNamed<FenceView>(Object&);
template Component& AddNamed<InfoView>(Object&);
template Component& AddNamed<ProduceView>(Object&);
