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

// Tells what a cell shows. What there is nothing to tell of opens nothing.
class PanelProductDescription final : public Tooltip {
 public:
    using ProductData = Net::Static::ProductData;
    using BuildData = Net::Static::BuildData;

    // How long a building of the kind works on it, what it takes, and who wants it; or the level that it needs.
    void OpenForProduct(RectTransform& beside, const ProductData& product, std::string_view maker) {
        ShowProduct(beside, product, maker, true);
    }
    void OpenForFieldProduct(RectTransform& beside, const ProductData& product, std::string_view maker) {
        ShowProduct(beside, product, maker, false);
    }
    void OpenForTool(RectTransform& beside, std::string_view tool);
    void OpenForRemover(RectTransform& beside, const ProductData& product) { OpenWithDescription(beside, product); }
    void OpenForSlotBuy(RectTransform& beside, const Net::AuthResponse::Build& building,
                        std::size_t slots);  // the next one's price

    void OpenWithDescription(RectTransform& beside, std::string_view caption, std::string_view description);
    void OpenWithDescription(RectTransform& beside, const ProductData& product);  // with what is owned
    void OpenWithDescription(RectTransform& beside, const ProductData& product, std::string_view value);
    void OpenWithDescription(RectTransform& beside, const BuildData& build);
    void Reposition(RectTransform& beside);
    static std::string HintOf(const std::string& product);  // with the numbers that are in it

    void Awake() override;

 private:
    void Show(RectTransform& beside, std::string_view caption, std::string_view text);
    void ShowProduct(RectTransform& beside, const ProductData& product, std::string_view maker, bool ingredients);
    void ShowWishes(const std::string& product);
    void OpenBeside(RectTransform& beside);
    void OnChangeTotalConsum(const E_ChangeTotalConsum& change);
    using Panel::Show;

    std::vector<Ref<NeedElement>> _consistElements;  // made so far
    const ProductData* _counted = nullptr;           // how many there are of it stands behind its name
};
