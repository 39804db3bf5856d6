#include "game/farm/Strollers.h"

#include "base/EnumerableEx.h"
#include "engine/Time.h"
#include "engine/draw/Animator.h"
#include "game/map/ArrowAlert.h"
#include "game/map/Building.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/MapGrid.h"
#include "game/orders/BoatPierBehaviour.h"
#include "game/sea/SubmarinePierBoxesBoard.h"

namespace {

// Whether Alfred is on his boat or at the submarine's pier. Then he can't be on the farm as well.
bool IsAlfredAtSea() {
    const auto* pier = BoatPierBehaviour::Here();
    return (pier && pier->Owner() == "alfred") || SubmarinePierBoxesBoard::HasButler();
}

struct Resident {
    const char *Figure, *Home;
    bool (*IsOut)() = [] { return false; };
};
constexpr Resident kResidents[] = {{"person_alfred", "guest_house", IsAlfredAtSea}, {"person_lara", "market"}};

float Between(float low, float high) { return low + float(EnumerableEx::SharedDice().Share()) * (high - low); }

class Stroller final : public Component {
 public:
    void Init(MapGrid& map, const Resident& who) {
        _map = map;
        _who = &who;
        _figure = Host().Add<SkeletonAnimator>();
        _figure->Load(who.Figure);
        _figure->SetEnabled(false);
        _all.push_back(this);
    }
    void OnDestroy() override { std::erase(_all, this); }

    void Update() override {
        if (_walks) return Walk();
        _rest -= Time::Delta();
        if (!_map || !_map->VisibilityEnded || (_rest > 0 && !IsBuiltOver() && !IsInTheWay())) return;
        // People leave only while they are out of sight.
        if (_who->IsOut() && !(_figure->Enabled() && _figure->IsInSight())) {
            _figure->SetEnabled(false);
            return Rest();
        }
        _stepsLeft = EnumerableEx::SharedDice().Below(2, 6);
        if (!_figure->Enabled() || !Step(Ways())) Appear();
    }

 private:
    static constexpr int kReach = 8;  // cells from home
    static constexpr float kSize = 1.3f;

    // Whether a person may stand there: near home, in front of the house and not behind it, and where nobody else stands.
    bool IsFree(Cell cell) const {
        return std::abs(cell.x - _home.x) <= kReach && std::abs(cell.y - _home.y) <= kReach &&
               _map->PlaceOf(cell).y <= _map->PlaceOf(_home).y && _map->IsVisible(cell) &&
               std::ranges::none_of(_all, [&](const Stroller* other) {
                   return other != this && other->_figure->Enabled() && other->_cell == cell;
               });
    }

    // Whether the person covers what the guide's arrow points at, or might be taken for its target.
    bool IsInTheWay() const {
        constexpr Rect kFigure{-0.7f, -0.3f, 1.4f, 2.2f};
        const ArrowAlert* arrow = ArrowAlert::Leading();
        return arrow && _figure->Enabled() && kFigure.Contains(arrow->Tip() - Host().WorldPosition().xy());
    }
    bool IsBuiltOver() const { return _figure->Enabled() && !_map->CheckTileAvailability(_cell, nullptr); }

    std::vector<Cell> Ways() const { return EnumerableEx::Shuffle(std::vector<Cell>{{1, 0}, {-1, 0}, {0, 1}, {0, -1}}); }

    // Puts the person on a free cell near home, if that house exists.
    void Appear() {
        Rest();
        const Building* home = BuildingUtils::GetBuildingByType(_who->Home);
        const auto at = home ? _map->GetCellCoordinates(home->View.Host().WorldPosition().xy()) : std::nullopt;
        std::vector<Cell> free;
        if (at) _home = at->Iso;
        for (int x = -kReach; at && x <= kReach; ++x)
            for (int y = -kReach; y <= kReach; ++y)
                if (const Cell cell{_home.x + x, _home.y + y}; IsFree(cell)) free.push_back(cell);
        _figure->SetEnabled(!free.empty());
        if (free.empty()) return;
        _cell = EnumerableEx::PickRandom(free);
        _map->Put(Host(), _cell);
    }

    void Rest() {
        _walks = false;
        _rest = Between(2, 7);
        Host().SetScale(kSize);
        _figure->Play("idle");
    }

    // Starts to walk to the first free one of these neighbouring cells. Returns false when there is none.
    bool Step(const std::vector<Cell>& ways) {
        for (const Cell way : ways) {
            const Cell next{_cell.x + way.x, _cell.y + way.y};
            if (!IsFree(next)) continue;
            _from = _map->PlaceOf(_cell), _to = _map->PlaceOf(next);
            const bool up = _to.y > _from.y, right = _to.x > _from.x;
            // The figure faces right in "walk_up" and left in "walk_down"; for the other directions it is mirrored.
            Host().SetScale(Vec2{right == up ? kSize : -kSize, kSize});
            if (!_walks || !(way == _way)) _figure->Play(up ? "walk_up" : "walk_down");
            _way = way, _cell = next, _walked = 0, _walks = true;
            return true;
        }
        return false;
    }

    void Walk() {
        constexpr float kSecondsACell = 1.3f;
        _walked = std::min(1.0f, _walked + Time::Delta() / kSecondsACell);
        if (_walked < 1 && !Time::IsHalfRateFrame()) return;
        Host().SetPosition(_from + (_to - _from) * _walked);
        if (_walked < 1) return;
        if (--_stepsLeft <= 0 || !Step({_way})) Rest();
    }

    static inline std::vector<const Stroller*> _all;
    Ref<MapGrid> _map;
    const Resident* _who = nullptr;
    Ref<SkeletonAnimator> _figure;
    Cell _home, _cell, _way;
    Vec3 _from, _to;
    int _stepsLeft = 0;
    float _rest = 1, _walked = 0;
    bool _walks = false;
};

}  // namespace

void LetPeopleStroll(MapGrid& map) {
    for (const Resident& who : kResidents) Object::Make(who.Figure, &map.Host()).Add<Stroller>().Init(map, who);
}
