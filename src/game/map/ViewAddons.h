#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "engine/Names.h"
#include "engine/Object.h"

class BuildingView;
struct E_GridGenerated;

// The parts that an add-on's element in the kind's template names: <HiveView Bee="bee1"/>.
class AddonParts {
 public:
    AddonParts(const Attributes& attributes, Object& content) : _attributes(attributes), _content(content) {}
    Object* Find(std::string_view attribute) const;                  // null when the attribute or the part is missing
    std::vector<Ref<Object>> All(std::string_view attribute) const;  // several names with blanks between them
    const Attributes& Values() const { return _attributes; }

 private:
    const Attributes& _attributes;
    Object& _content;
};

// Two looks of a building, of which it has one at a time: what the template names in `show` and in `hide`.
class TwoLooks {
 public:
    void Read(const AddonParts& parts);
    void Show(bool first);

 private:
    std::vector<Ref<Object>> _first, _second;
};

// What only some kinds of building have to show. It sits on the view's object.
class ViewAddon : public Component {
 public:
    BuildingView& MainView() const;
    virtual void Read(const AddonParts& parts) {}
    virtual void AfterInit() {}  // the view has its record
    virtual void OnBuildingStartDrag() {}
    virtual void OnBuildingStopDrag() {}
};

// A place for bubbles above the building; not shown on a friend's farm unless AlwaysShow.
class AlertsView final : public ViewAddon {
 public:
    Ref<Object> AlertsContent;
    bool AlwaysShow = false;
    void AlertsContentSetActive(bool state);
    static AlertsView& Of(BuildingView& view);  // makes one above the building when the template has none

    void Read(const AddonParts& parts) override;
    void Start() override { AlertsContentSetActive(true); }
    void OnBuildingStartDrag() override { AlertsContentSetActive(false); }
    void OnBuildingStopDrag() override { AlertsContentSetActive(true); }
};

class InfoView final : public ViewAddon {
 public:
    Ref<Object> InfoContent;
    void AlertsContentSetActive(bool state);
    static InfoView& Of(BuildingView& view);

    void Read(const AddonParts& parts) override;
    void Start() override { AlertsContentSetActive(true); }
    void OnBuildingStartDrag() override { AlertsContentSetActive(false); }
    void OnBuildingStopDrag() override { AlertsContentSetActive(true); }
};

// Fertilised or not.
class FertilizedView : public ViewAddon {
 public:
    void SetFertilized(bool fertilized);
    void Read(const AddonParts& parts) override;
    void AfterInit() override { SetFertilized(false); }

 private:
    TwoLooks _looks;
};
class FruitTreeView final : public FertilizedView {};
class FieldView final : public FertilizedView {};

// At work or idle.
class ProduceView final : public ViewAddon {
 public:
    void ProduceStart() { Show(true); }
    void ProduceStop() { Show(false); }
    void Read(const AddonParts& parts) override;
    void Start() override;

 private:
    void Show(bool produces);
    TwoLooks _looks;
    bool _isProduce = false;
};

class SiteView final : public ViewAddon {
 public:
    void BuildsiteSetProcessing();
    void BuildsiteSetReady(bool baloon);
    void Read(const AddonParts& parts) override;

 private:
    TwoLooks _looks;
    Ref<Object> _baloons;
};

class GreenhouseView final : public ViewAddon {
 public:
    void SetVegetableState(bool active);
    void SetParam(std::string_view skin, std::string_view anim, float scale, float weight);
    void SetWeight(float weight);                                           // grams
    static inline std::string (*WeightText)(std::int64_t grams) = nullptr;  // as the contest writes weights
    void Read(const AddonParts& parts) override;
    void Awake() override;

 private:
    void ShowWeight();
    Ref<Object> _vegetable;
    Ref<WorldText> _weight;
    float _weightCount = 0;
};

// Joins with fences of its kind beside it.
class FenceView final : public ViewAddon {
 public:
    void Refresh();
    void Read(const AddonParts& parts) override;
    void Awake() override;

 private:
    Ref<Object> _left, _right;
};

// One of several looks, at random.
class GrassView final : public ViewAddon {
 public:
    void SetRandomGrass();
    void Read(const AddonParts& parts) override;
    void Start() override { SetRandomGrass(); }

 private:
    std::vector<Ref<Object>> _grasses;
};

// A yard and its animals. What they eat and give stands in the kind's product.
class YardView final : public ViewAddon {
 public:
    Ref<Object> YardContent;  // the animals live here: its children, hidden until they have a place
    float Spread = 1;         // how far apart the places lie where they stand, for this picture
    std::string Cells;  // the ground, a word a row from the back to the front: "." can be walked on, "#" is the house or a fence
    float CellHeight = 1;  // the edge of a cell, before it is seen at an angle
    Vec2 FirstCell;
    float Reach = 0.5f;               // how far from an animal's middle a finger touches it
    bool Rests = false;               // while it eats it also looks around
    std::string Tool, Sound, Animal;  // what gathers the product, how that sounds, and the animal's picture
    void Read(const AddonParts& parts) override;
};

class BillboardView final : public ViewAddon {
 public:
    void BillboardSetHeader(std::string_view text);
    void BillboardSetTop(std::string_view top1, std::string_view top2, std::string_view top3);
    void Read(const AddonParts& parts) override;

 private:
    Ref<WorldText> _header, _top1, _top2, _top3;
};

class SprinkleView final : public ViewAddon {
 public:
    void AreaSetVisible(bool visible);  // what it waters

 private:
    Ref<Object> _area;
};

// ---- those that only name parts
class CaveView final : public ViewAddon {
 public:
    Ref<Object> Rubys;
    void Read(const AddonParts& parts) override;
};
class ChestView final : public ViewAddon {
 public:
    Ref<Animator> ChestAnimator;
    void Read(const AddonParts& parts) override;
};
class GuestHouseView final : public ViewAddon {
 public:
    Ref<Object> Chair, ChairAnimation;
    void Read(const AddonParts& parts) override;
};
class HiveView final : public ViewAddon {
 public:
    Ref<Object> Bee;  // the one that sits there while others are at home
    void Read(const AddonParts& parts) override;
};
class HoneyBushView final : public ViewAddon {
 public:
    Ref<Object> Point1, Point2, Point3;  // where bees land
    void Read(const AddonParts& parts) override;
};
class LighthouseView final : public ViewAddon {
 public:
    Ref<Object> AxelerateAnchor;
    void Read(const AddonParts& parts) override;
};
class PaddlerView final : public ViewAddon {
 public:
    Ref<Object> MoveHidePoint, MovedObject;
    void Read(const AddonParts& parts) override;
};
class PierView final : public ViewAddon {
 public:
    Ref<Object> LoadingPoint;
    std::vector<Ref<Object>> Orders;  // the places on its board
    void Read(const AddonParts& parts) override;
};
class TheaterView final : public ViewAddon {
 public:
    Ref<Object> Theater, AxelerateAnchor, RewardPoint;
    void Read(const AddonParts& parts) override;
};
class TunnelView final : public ViewAddon {
 public:
    Ref<Object> Car, Furgon, AxelerateAnchor, HidePosition, RewardPoint;
    void Read(const AddonParts& parts) override;
};
