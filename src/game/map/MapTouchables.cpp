#include "game/map/MapTouchables.h"

#include <charconv>

#include "engine/Play.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Collider.h"
#include "engine/draw/MapPointer.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Pointer.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/map/MapGrid.h"

namespace {

// Reads a whole number from the front of the text.
bool Take(std::string_view& text, std::int64_t& number) {
    const auto read = std::from_chars(text.data(), text.data() + text.size(), number);
    const bool any = read.ptr != text.data();
    text.remove_prefix(std::size_t(read.ptr - text.data()));
    return any;
}

// The building called "mill#17"; null for names without a number.
Building* Numbered(std::string_view name) {
    const std::size_t mark = name.find('#');
    std::int64_t id = 0;
    if (mark == name.npos) return nullptr;
    std::string_view number = name.substr(mark + 1);
    Building* building = Take(number, id) && number.empty() ? BuildingUtils::GetBuildingById(id) : nullptr;
    return building && building->Type() == name.substr(0, mark) ? building : nullptr;
}

bool LookAtBuilding(std::string_view name) {
    const Building* building = Numbered(name);
    if (!building) building = BuildingUtils::GetBuildingByType(name);
    const Ref<Game> game = Game::Here();
    if (!game || !game->CamController) return false;
    for (const Ref<Building>& other : game->NotOpenedBuildings)  // on land that is not bought
        if (!building && other && other->Type() == name) building = other.Get();
    if (!building) return false;
    auto& camera = *game->CamController;
    camera.GoToZoomBySize(building->View.Host().WorldPosition().xy(), camera.Eye().Size);
    return true;
}

bool FindBuilding(const Camera& camera, std::string_view name, Touchable& found) {
    const Building* building = Numbered(name);
    auto* collider = building ? building->View.Get<PolygonCollider>() : nullptr;
    if (collider) found = MapPointer::Touch(*collider, camera);
    return collider;
}

bool FindCell(const MapGrid& map, const Camera& camera, std::string_view name, Touchable& found) {
    DataCell cell;
    if (!name.starts_with("cell ")) return false;
    std::string_view numbers = name.substr(5);
    if (!Take(numbers, cell.x) || !numbers.starts_with(',')) return false;
    numbers.remove_prefix(1);
    const auto at =
        Take(numbers, cell.y) && numbers.empty() ? map.GetCellCoordinates(CoordUtils::DataToGrid(cell)) : std::nullopt;
    if (!at) return false;
    found = {.Name = std::string(name), .Point = camera.ToScreen(at->Map)};
    found.Place = {found.Point.x, found.Point.y, 0, 0};
    found.Reachable = Rect{0, 0, float(Screen::Width()), float(Screen::Height())}.Contains(found.Point) &&
                      !EventSystem::IsOverInterface(found.Point);
    return true;
}

}  // namespace

void ProvideMapTouchables(MapGrid& map) {
    Play::LookAt = LookAtBuilding;
    Touchables::Provide(
        map, [](std::vector<Touchable>&) {},
        [&map](std::string_view name, Touchable& found) {
            const Camera* camera = Camera::Main();
            return camera && (FindBuilding(*camera, name, found) || FindCell(map, *camera, name, found));
        });
}
