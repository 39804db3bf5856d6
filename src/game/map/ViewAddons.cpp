#include "game/map/ViewAddons.h"

#include <cmath>

#include "base/EnumerableEx.h"
#include "engine/draw/Animator.h"
#include "engine/draw/Collider.h"
#include "engine/draw/Renderer.h"
#include "engine/ui/Templates.h"
#include "game/core/EventManager.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Session.h"
#include "game/core/events/MapEvents.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/Game.h"
#include "game/map/MapGrid.h"
#include "game/map/SelectorBuild.h"
#include "game/map/SignPlace.h"

namespace {

void SetActive(const Ref<Object>& object, bool active) {
    if (object) object->SetActive(active);
}
void SetActive(const std::vector<Ref<Object>>& objects, bool active) {
    for (const Ref<Object>& object : objects) SetActive(object, active);
}
void SetText(const Ref<WorldText>& label, std::string_view text) {
    if (label) label->SetText(text);
}
Ref<WorldText> TextIn(Object* object) { return object ? object->Get<WorldText>() : nullptr; }

// Where bubbles hang when the template names no place of its own.
Object& PlaceAbove(BuildingView& view, const char* name) {
    Object& place = Object::Make(name, &view.Host());
    place.SetPosition(view.CenterTopObject);
    return place;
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
    if (!alerts.AlertsContent) alerts.AlertsContent = PlaceAbove(view, "alerts");
    return alerts;
}

void InfoView::Read(const AddonParts& parts) { InfoContent = parts.Find("InfoContent"); }
void InfoView::AlertsContentSetActive(bool state) { SetActive(InfoContent, state); }
InfoView& InfoView::Of(BuildingView& view) {
    InfoView& info = view.Host().GetOrAdd<InfoView>();
    if (!info.InfoContent) info.InfoContent = PlaceAbove(view, "info");
    return info;
}

// ---- fields and trees

void FertilizedView::Read(const AddonParts& parts) { _looks.Read(parts); }
void FertilizedView::SetFertilized(bool fertilized) { _looks.Show(fertilized); }

// ---- work

void ProduceView::Read(const AddonParts& parts) { _looks.Read(parts); }
void ProduceView::Start() {
    _isProduce = !_isProduce;
    Show(!_isProduce);
}
void ProduceView::Show(bool produces) {
    if (std::exchange(_isProduce, produces) == produces) return;
    _looks.Show(produces);
}

void SiteView::Read(const AddonParts& parts) {
    _looks.Read(parts);
    _baloons = parts.Find("baloons");
}
void SiteView::BuildsiteSetProcessing() { _looks.Show(true); }
void SiteView::BuildsiteSetReady(bool baloon) {
    _looks.Show(false);
    if (!baloon) SetActive(_baloons, false);
}

// ---- greenhouse

void GreenhouseView::Read(const AddonParts& parts) {
    _vegetable = parts.Find("vegetable");
    _weight = TextIn(parts.Find("weight"));
}
void GreenhouseView::Awake() {
    if (_weight) {
        SignPlace& place = _weight->Host().Add<SignPlace>();
        place.Fixed = true;
        place.Size = [this] { return _weight->Layout().UsedSize() / kSpritePixels; };
    }
    SetText(_weight, "");
    SetVegetableState(false);
    LocalizeManager::Instance().OnLanguageChange.Listen(*this, [this](ELanguage) { ShowWeight(); });
}
void GreenhouseView::SetVegetableState(bool active) {
    SetActive(_vegetable, active);
    if (!active && std::exchange(_weightCount, 0) != 0) SetText(_weight, "");
}
void GreenhouseView::SetParam(std::string_view skin, std::string_view anim, float scale, float weight) {
    MainView().SetSkeletonSkin(skin);
    MainView().SetSkeletonPlayAnimation(anim, true);
    if (_vegetable) _vegetable->SetScale(scale);
    SetWeight(weight);
}
void GreenhouseView::SetWeight(float weight) {
    if (std::exchange(_weightCount, std::floor(weight)) != std::floor(weight)) ShowWeight();
}
void GreenhouseView::ShowWeight() {
    SetText(_weight, WeightText ? WeightText(std::int64_t(_weightCount)) : std::to_string(std::int64_t(_weightCount)));
}

// ---- fences and grass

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

void GrassView::Read(const AddonParts& parts) { _grasses = parts.All("grasses"); }
void GrassView::SetRandomGrass() {
    if (_grasses.empty()) return;
    SetActive(_grasses, false);
    SetActive(EnumerableEx::PickRandom(_grasses), true);
}

// ---- signs

void YardView::Read(const AddonParts& parts) {
    YardContent = parts.Find("YardContent");
    const Attributes& values = parts.Values();
    Spread = values.Number("spread", 1);
    Cells = values.Text("cells");
    CellHeight = values.Number("cell", 1);
    FirstCell = values.Pair("first");
    Reach = values.Number("reach", 0.5f);
    Rests = values.Flag("rests");
    Tool = values.Text("tool");
    Sound = values.Text("sound");
    Animal = values.Text("animal");
}

void BillboardView::Read(const AddonParts& parts) {
    _header = TextIn(parts.Find("header"));
    _top1 = TextIn(parts.Find("top1"));
    _top2 = TextIn(parts.Find("top2"));
    _top3 = TextIn(parts.Find("top3"));
}
void BillboardView::BillboardSetHeader(std::string_view text) { SetText(_header, text); }
void BillboardView::BillboardSetTop(std::string_view top1, std::string_view top2, std::string_view top3) {
    SetText(_top1, top1);
    SetText(_top2, top2);
    SetText(_top3, top3);
}

// The square in which its grass grows.
void SprinkleView::AreaSetVisible(bool visible) {
    if (!_area && visible) {
        const int radius = ProjectUtils::GetConstInt("sprinkleGrassRadius");
        SelectorBuild& area = SelectorBuild::Make(&Host());
        area.Init(2 * radius, 2 * radius);
        const float reach = IsometricUtils::kTileHeight * float(radius);
        area.Host().SetPosition(IsometricUtils::CartesianToIsometric(-reach, reach));
        _area = area.Host();
    }
    SetActive(_area, visible);
}

// ---- those that only name parts

void CaveView::Read(const AddonParts& parts) { Rubys = parts.Find("Rubys"); }
void ChestView::Read(const AddonParts& parts) {
    if (const Object* chest = parts.Find("ChestAnimator")) ChestAnimator = chest->Get<Animator>();
}
void GuestHouseView::Read(const AddonParts& parts) { Chair = parts.Find("Chair"), ChairAnimation = parts.Find("ChairAnimation"); }
void HiveView::Read(const AddonParts& parts) { Bee = parts.Find("Bee"); }
void HoneyBushView::Read(const AddonParts& parts) {
    Point1 = parts.Find("Point1"), Point2 = parts.Find("Point2"), Point3 = parts.Find("Point3");
}
void LighthouseView::Read(const AddonParts& parts) { AxelerateAnchor = parts.Find("AxelerateAnchor"); }
void PaddlerView::Read(const AddonParts& parts) {
    MoveHidePoint = parts.Find("MoveHidePoint"), MovedObject = parts.Find("MovedObject");
}
void PierView::Read(const AddonParts& parts) { LoadingPoint = parts.Find("LoadingPoint"), Orders = parts.All("Orders"); }
void TheaterView::Read(const AddonParts& parts) {
    Theater = parts.Find("Theater"), AxelerateAnchor = parts.Find("AxelerateAnchor"), RewardPoint = parts.Find("RewardPoint");
}
void TunnelView::Read(const AddonParts& parts) {
    Car = parts.Find("Car"), Furgon = parts.Find("Furgon"), AxelerateAnchor = parts.Find("AxelerateAnchor");
    HidePosition = parts.Find("HidePosition"), RewardPoint = parts.Find("RewardPoint");
}
