#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/Names.h"
#include "game/map/Building.h"
#include "game/ui/Panel.h"

class ActionPanelElement;
struct E_ProduceComplete;
namespace Net::Static {
struct ProductData;
}

// Offers what the player can do with the selected object: the products it makes, seeds or tools. The panel stays above the
// object. Up to five entries stand side by side, more can be scrolled. Its cells are used again for each object.
class PanelActions final : public Panel {
 public:
    // `selectProductId` is the entry to highlight, a product or a tool.
    void Activate(Building& building, std::string_view selectProductId = {});
    Building* ActiveBuilding() const { return _activeBuilding.Get(); }
    void Redraw();
    void ActionsHide();  // hides the entries while a tool is in use; the panel stays open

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
    void List();  // adds all products of the building, and the next one that needs a higher level
    template <class T, class... Values>
    void Add(std::string_view id, Values&&... values);  // adds an entry; Activate highlights it by this id
    void AddFertilizer();
    void AddRemover();
    ActionPanelElement& NextCell();
    std::vector<const ProductData*> Products(bool reached) const;

    void SetBuffIcon();
    std::int64_t CountAccelerated() const;  // products that the catalyst speeds up
    void UpdateBonuses();
    void ShowLeaves(std::int64_t lit);
    void SaveLeft();
    void GotoProduct();
    void Place();
    void OnProduceComplete(const E_ProduceComplete& event);

    std::vector<Ref<ActionPanelElement>> _actionElements;
    std::size_t _used = 0;
    bool _scrolls = false;  // there are more than five entries
    Ref<Building> _activeBuilding;
    std::string _selectProductId;
    Ref<RectTransform> _selected;
    std::map<std::string, float, std::less<>> _scrolledTo;  // scroll position by kind of building
    std::vector<const ProductData*> _made;                  // the panel shows the buffs that speed these up
    std::int64_t _accelerated = 0, _second = 0;
};
