#pragma once

#include <optional>

#include "game/map/Building.h"
#include "game/map/MovedElement.h"

class PanelProductDescription;
namespace Net::Static {
struct ProductData;
}

// The entries of the action panel. A tap uses the entry on the selected object. Dragged over the map, it works on every object
// that it fits, one after the other.
class APElement : public MovedElement {
 public:
    using ProductData = Net::Static::ProductData;

    virtual void Redraw() = 0;
    bool MayRepeat() const override { return true; }  // for one animal or field after the other

 protected:
    // An object under the finger.
    struct Hit {
        Object& thing;
        ::Building* building;  // null for an animal
        Vec2 at;
    };
    // Returns true if the entry did something there. Then the objects behind this one aren't tried, and all are tried again
    // when the finger moves on.
    virtual bool Use(const Hit&) { return false; }
    virtual bool OnlyNearest() const { return true; }

    void Fill(::Building& building, ScrollRect* list, bool anyAnglesDrag, bool moveable, std::string_view icon,
              std::string_view tool = {});
    void SetGrey(bool grey);
    void SetCount(std::string_view text, bool enough = true);
    void SetStock(std::int64_t stock, std::int64_t need);  // "3/1", red when there is none
    void OnMove(Vec3 point) final;
    void OnBeginMove(PointerEvent& event) override;
    // True if the finger was lifted over the panel's own object and the entry hasn't been used during the drag.
    bool IsDroppedOnIt(const PointerEvent* event) const;

    Ref<::Building> _building;

 private:
    void Touch(Vec2 world);

    std::int64_t _lastSum = -1;  // identifies the objects that were touched last, if none of them could be used
    std::optional<Vec2> _last;   // the finger's last position on the map
};

// An entry for a product.
class ProductEntry : public APElement {
 public:
    const ProductData* Product() const { return _product; }
    void Init(::Building& building, const ProductData* product, ScrollRect* list, bool anyAnglesDrag, bool moveable);
    void OnShortTap() override;

 protected:
    virtual void Describe(PanelProductDescription& panel);
    std::int64_t Stock() const;
    const ProductData* _product = nullptr;
};

// ---- a product

// A product of a workshop. It can be dragged onto free slots, or dropped on the workshop itself.
class ProductAPElement final : public ProductEntry {
 public:
    void OnClick() override;
    void Redraw() override;

 private:
    void Describe(PanelProductDescription& panel) override;
    void OnDragMove(PointerEvent& event) override;
    void OnEndMove(PointerEvent* event) override;
    Ref<class SlotElement> _lastSlotElement;
    bool _wasPlaced = false;
};

class FieldAPElement final : public ProductEntry {  // a seed
 public:
    void OnClick() override;
    void Redraw() override;

 private:
    void Describe(PanelProductDescription& panel) override;
    void OnBeginMove(PointerEvent& event) override;
    bool Use(const Hit& hit) override;
    bool OnlyNearest() const override { return false; }
    void InitOnCreate() override;
    void OnHidden() override;
    void ShowStock();

    bool _hadSeeds = false;  // when the drag began
};

class FuturedAPElement final : public ProductEntry {  // the next product, which needs a higher level
 public:
    void OnClick() override { TellAWhile(); }
    void Redraw() override;

 private:
    void Describe(PanelProductDescription& panel) override;
};

class FertilizerAPElement final : public ProductEntry {
 public:
    void OnClick() override;
    void Redraw() override;

 private:
    void OnBeginMove(PointerEvent& event) override;
    bool Use(const Hit& hit) override;
    bool OnlyNearest() const override { return false; }
    std::int64_t _beginStock = 0;
};

class RemoverAPElement final : public ProductEntry {  // a tool that clears an object away
 public:
    void OnClick() override;
    void Redraw() override;

 private:
    bool Use(const Hit& hit) override;
};

class UnlockerAPElement final : public ProductEntry {  // a golden key
 public:
    void OnClick() override;
    void Redraw() override;

 private:
    bool Use(const Hit& hit) override;
};

// Feeds the animals over which it is dragged; dropped on the yard, all of them.
class FeedAPElement final : public ProductEntry {
 public:
    void OnClick() override;
    void Redraw() override;

 private:
    bool Use(const Hit& hit) override;
    void OnEndMove(PointerEvent* event) override;
    bool OnlyNearest() const override { return false; }  // animals may overlap
};

// ---- other entries

class ToolAPElement final : public APElement {
 public:
    bool BlockUnlock = false;  // the guide has disabled this tool: taps and drags do nothing

    void Init(::Building& building, std::string_view tool, ScrollRect* list, bool anyAnglesDrag, bool moveable);
    void Block();
    void OnClick() override;
    void OnShortTap() override;
    void Redraw() override;

 private:
    bool Use(const Hit& hit) override;
    bool OnlyNearest() const override { return false; }

    void OnEndMove(PointerEvent* event) override;

    struct Tool;
    static const Tool kTools[];
    const Tool* _tool = nullptr;  // null: the yard's own tool
    std::string _name;
};

class YardSlotAPElement final : public APElement {  // buys a place for one more animal
 public:
    void Init(::Building& building, ScrollRect* list, bool anyAnglesDrag, bool moveable);
    void OnClick() override;
    void OnShortTap() override;
    void Redraw() override;
    bool MayRepeat() const override { return false; }  // the next place costs more

 private:
    void OnBeginMove(PointerEvent& event) override;
    bool Use(const Hit& hit) override;
    void OnEndMove(PointerEvent* event) override;
    void OnHidden() override;

    std::int64_t _agreed = 0;  // the price that was shown when the drag began
};

class VegetableRatingAPElement final : public APElement {
 public:
    void Init(::Building& building, ScrollRect* list);
    void OnClick() override;
    void Redraw() override {}
};
