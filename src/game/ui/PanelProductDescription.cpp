#include "game/ui/PanelProductDescription.h"

#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/ui/Placement.h"
#include "game/ui/WindowClass.h"
#include "records/static/Static.h"

void PanelProductDescription::Awake() {
    _group = 255;
    _animationTime = 0.15f;
    OnStartHide.Listen(*this, [this] { _ownerObject = nullptr; });
}

void PanelProductDescription::Show(RectTransform& beside, std::string_view caption, std::string_view text) {
    _ownerObject = &beside.Host();
    SetText("Caption", caption);
    SetText("Text", text);
    SetActive("Caption", !caption.empty());
    SetActive("Text", !text.empty());
    Open();
    PlaceBeside(*Host().Rect, beside);
}

void PanelProductDescription::OpenWithDescription(RectTransform& beside, std::string_view caption, std::string_view description) {
    Show(beside, caption, description);
}

void PanelProductDescription::OpenWithDescription(RectTransform& beside, const Net::Static::ProductData& product) {
    std::string caption = LocalizeManager::Get("products." + product.Id + ".name");
    if (product.Id != "coins" && product.Id != "ruby" && product.Id != "xp")
        caption += " (" + std::to_string(std::max<std::int64_t>(0, ProjectUtils::GetTotalConsumAmount(product.Id))) + ")";
    Show(beside, caption, LocalizeManager::Get("products." + product.Id + ".hint"));
}

void PanelProductDescription::OpenWithDescription(RectTransform& beside, const Net::Static::ProductData& product, std::string_view value) {
    Show(beside, LocalizeManager::Get("products." + product.Id + ".name") + " (" + std::string(value) + ")",
         LocalizeManager::Get("products." + product.Id + ".hint"));
}

void PanelProductDescription::OpenWithDescription(RectTransform& beside, const Net::Static::BuildData& build) {
    Show(beside, LocalizeManager::Get("builds." + build.Id), LocalizeManager::GetOrEmpty("builds." + build.Id + ".hint"));
}

void PanelProductDescription::OpenForTool(RectTransform& beside, std::string_view tool) {
    if (!tool.empty()) Show(beside, LocalizeManager::Get("tools." + std::string(tool)), "");
}

void PanelProductDescription::Reposition(RectTransform& beside) { PlaceBeside(*Host().Rect, beside); }

void PanelProductDescription::Close(Callback<> hidden) {
    Panel::Close(std::move(hidden));
    _ownerObject = nullptr;
}

void PanelProductDescription::Update() {
    if (_ownerObject && !_ownerObject->Active()) Close();
}

template Component& AddNamed<PanelProductDescription>(Object&);
