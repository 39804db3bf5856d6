#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/Names.h"
#include "game/map/Building.h"
#include "game/ui/Panel.h"

class ActionPanelElement;
struct E_ProduceComplete;
namespace Net::Static {
struct BuffData;
struct ProductData;
}  // namespace Net::Static

// What can be done to the selected object: the goods it makes, seeds, tools. A strip above the object that follows it; up to five
// entries stand side by side, more of them scroll. Its cells are made once and filled anew for each object.
class PanelActions final : public Panel {
 public:
    // One entry, a product or a tool, may be pointed out.
    void Activate(Building& building, std::string_view selectProductId = {});
    Building* ActiveBuilding() const { return _activeBuilding.Get(); }
    void Redraw();
    void ActionsHide();  // out of the way of a tool; it stays open

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;

 private:
    using ProductData = Net::Static::ProductData;
    using Fill = void (PanelActions::*)();
    struct Offer {
        std::string_view group = {}, kind = {};  // "": any
        Fill fill;
    };
    static const Offer kOffers[];

    void FillElementsForNothing() {}
    void FillElementsForProducts();
    void FillElementsForRepair();
    void FillElementsForStorable();
    void FillElementsForField();
    void FillElementsForFruitTree();
    void FillElementsForHoneyBush();
    void FillElementsForChests();
    void FillElementsForYards();

    template <class T>
    void List();  // all products of the building, and the next one to come
    template <class T, class... Values>
    void Add(std::string_view id, Values&&... values);  // an entry; its id is that by which it may be pointed out
    void AddFertilizer();
    void AddRemover();
    ActionPanelElement& NextCell();
    std::vector<const ProductData*> Products(bool reached) const;

    void CollectBuffs(const ProductData& product);
    void SetBuffIcon();
    void ShowLeaves(std::int64_t lit);
    void SaveLeft();
    void GotoProduct();
    void Place();
    void OnProduceComplete(const E_ProduceComplete& event);

    std::vector<Ref<ActionPanelElement>> _actionElements;
    std::size_t _used = 0;
    bool _scrolls = false;  // the present entries are more than five
    Ref<Building> _activeBuilding;
    std::string _selectProductId;
    Ref<RectTransform> _selected;
    std::map<std::string, float, std::less<>> _scrolledTo;  // how far the strip was scrolled, by kind
    std::vector<const Net::Static::BuffData*> _buffs;
};
