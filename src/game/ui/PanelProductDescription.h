#pragma once

#include "game/ui/Tooltip.h"

class NeedElement;
struct E_ChangeTotalConsum;
namespace Net::AuthResponse {
struct Build;
}
namespace Net::Static {
struct BuildData;
struct ProductData;
}  // namespace Net::Static

// Describes the contents of a cell: a product, a tool, a building, or a slot that can be bought.
class PanelProductDescription final : public Tooltip {
 public:
    using ProductData = Net::Static::ProductData;
    using BuildData = Net::Static::BuildData;

    // Shows how long a building of the kind `maker` works on the product, its ingredients, and who asks for it. If the player's
    // level is too low, it shows only the level needed.
    void OpenForProduct(RectTransform& beside, const ProductData& product, std::string_view maker) {
        ShowProduct(beside, product, maker, true);
    }
    void OpenForFieldProduct(RectTransform& beside, const ProductData& product, std::string_view maker) {
        ShowProduct(beside, product, maker, false);
    }
    void OpenForTool(RectTransform& beside, std::string_view tool);
    // `effect`: the share that the booster adds in this greenhouse; events can change it.
    void OpenForBooster(RectTransform& beside, const ProductData& product, double effect);
    void OpenForRemover(RectTransform& beside, const ProductData& product) { OpenWithDescription(beside, product); }
    void OpenForSlotBuy(RectTransform& beside, const Net::AuthResponse::Build& building,
                        std::size_t slots);  // the price of the next slot

    void OpenWithDescription(RectTransform& beside, std::string_view caption, std::string_view description);
    void OpenWithDescription(RectTransform& beside, const ProductData& product);  // with the amount that the player owns
    void OpenWithDescription(RectTransform& beside, const ProductData& product, std::string_view value);
    void OpenWithDescription(RectTransform& beside, const BuildData& build);
    void Reposition(RectTransform& beside);
    static std::string HintOf(const std::string& product);  // the hint with its numbers filled in

    void Awake() override;

 private:
    void Show(RectTransform& beside, std::string_view caption, std::string_view text);
    void ShowProduct(RectTransform& beside, const ProductData& product, std::string_view maker, bool ingredients);
    void ShowWishes(const std::string& product);
    void OpenBeside(RectTransform& beside);
    void OnChangeTotalConsum(const E_ChangeTotalConsum& change);
    using Panel::Show;

    std::vector<Ref<NeedElement>> _consistElements;  // all that have been created; they are used again
    const ProductData* _counted = nullptr;           // its amount stands behind its name and is kept up to date
};
