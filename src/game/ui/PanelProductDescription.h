#pragma once

#include "game/ui/Panel.h"
#include "game/ui/PanelSystem.h"

namespace Net::Static {
struct BuildData;
struct ProductData;
}  // namespace Net::Static

// Tells beside a cell what it is. Goes when the cell is no longer shown.
class PanelProductDescription final : public Panel {
 public:
    void OpenWithDescription(RectTransform& beside, std::string_view caption, std::string_view description);
    void OpenWithDescription(RectTransform& beside, const Net::Static::ProductData& product);                          // with what is owned
    void OpenWithDescription(RectTransform& beside, const Net::Static::ProductData& product, std::string_view value);
    void OpenWithDescription(RectTransform& beside, const Net::Static::BuildData& build);
    void OpenForTool(RectTransform& beside, std::string_view tool);
    void Reposition(RectTransform& beside);

    void Close(Callback<> hidden) override;
    using Panel::Close;
    void Awake() override;
    void Update() override;

 private:
    void Show(RectTransform& beside, std::string_view caption, std::string_view text);
    using Panel::Show;
    Ref<Object> _ownerObject;
};
