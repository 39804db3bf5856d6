#pragma once

#include <optional>

#include "game/map/Building.h"
#include "game/map/MovedElement.h"

class PanelProductDescription;
namespace Net::Static {
struct ProductData;
}

// The kinds of entries of the action panel. A tap uses one on the selected object; dragged over the map it works on everything
// that it fits, one thing after the other.
class APElement : public MovedElement {
 public:
    using ProductData = Net::Static::ProductData;

    virtual void Redraw() = 0;

 protected:
    // What the finger has come to; the nearest first.
    struct Hit {
        Object& thing;
        ::Building* building;  // null for an animal
        Vec2 at;
    };
    // True when it was used there: then the same things are asked again when the finger moves on.
    virtual bool Use(const Hit&) { return false; }
    virtual bool OnlyNearest() const { return true; }

    void Fill(::Building& building, ScrollRect* list, bool anyAnglesDrag, bool moveable, std::string_view icon,
              std::string_view tool = {});
    void SetGrey(bool grey);
    void SetCount(std::string_view text, bool enough = true);
    void SetStock(std::int64_t stock, std::int64_t need);  // "3/1", red when there is none
    void OnMove(Vec3 point) final;
    void OnBeginMove(PointerEvent& event) override;
    // The finger has let go over the panel's own object, and has worked on nothing before.
    bool IsDroppedOnIt(const PointerEvent* event) const;

    Ref<::Building> _building;

 private:
    void Touch(Vec2 world);

    std::int64_t _lastSum = -1;  // of what lay under the finger and was of no use
    std::optional<Vec2> _last;   // where it was on the map
};

// An entry that stands for a product.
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

class ProductAPElement final : public ProductEntry {  // of a workshop; dragged onto its free places, or dropped on itself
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

    bool _hadSeeds = false;  // when the stroke began
};

class FuturedAPElement final : public ProductEntry {  // what a later level brings
 public:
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

class RemoverAPElement final : public ProductEntry {  // what clears an object away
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

class FeedAPElement final : public ProductEntry {  // for the animals it passes; dropped on the yard, for all of them
 public:
    void OnClick() override;
    void Redraw() override;

 private:
    bool Use(const Hit& hit) override;
    void OnEndMove(PointerEvent* event) override;
    bool OnlyNearest() const override { return false; }  // animals stand before each other
};

// ---- something else

class ToolAPElement final : public APElement {
 public:
    bool BlockUnlock = false;  // the guide wants the key to be used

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
    const Tool* _tool = nullptr;  // null: of the yard
    std::string _name;
};

class YardSlotAPElement final : public APElement {  // a place for one more animal
 public:
    void Init(::Building& building, ScrollRect* list, bool anyAnglesDrag, bool moveable);
    void OnClick() override;
    void OnShortTap() override;
    void Redraw() override;

 private:
    void OnBeginMove(PointerEvent& event) override;
    bool Use(const Hit& hit) override;
    void OnEndMove(PointerEvent* event) override;
    void OnHidden() override;

    std::int64_t _agreed = 0;  // the price that it showed when the stroke began
};

class VegetableRatingAPElement final : public APElement {
 public:
    void Init(::Building& building, ScrollRect* list);
    void OnClick() override;
    void Redraw() override {}
};
