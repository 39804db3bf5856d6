#include "game/ui/UITooltip.h"

#include "game/core/LocalizeManager.h"
#include "game/ui/PanelProductDescription.h"
#include "game/ui/WindowClass.h"

namespace {
void Tell(RectTransform& beside, std::string_view name, std::string_view description) {
    if (auto* panel = PanelSystem::Get<PanelProductDescription>()) panel->OpenWithDescription(beside, name, description);
}
}  // namespace

// A widget that shows a text while the player holds it: class="UITooltip" tooltip="shop.limit", the text's key.
class UITooltip final : public BaseElement, public IFromTemplate {
 public:
    void Read(const Attributes& attributes) override { _localizationKey = attributes.Text("tooltip"); }
    void OnLongTap() override { Tell(*Host().Rect, LocalizeManager::GetOrEmpty(_localizationKey), ""); }

 private:
    std::string _localizationKey;
};

void UITooltipFull::Read(const Attributes& attributes) { AnimateIconWithTooltipSetActive(attributes.Flag("animate", true)); }

void UITooltipFull::Init(std::string_view keyName, std::string_view keyDesc, const Texts::Values& values) {
    _name = keyName;
    _desc = keyDesc;
    _values = values;
}

void UITooltipFull::OnLongTap() { Tell(*Host().Rect, LocalizeManager::Get(_name, _values), LocalizeManager::GetOrEmpty(_desc)); }
template Component& AddNamed<UITooltip>(Object&);
template Component& AddNamed<UITooltipFull>(Object&);
