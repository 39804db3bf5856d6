#include "game/building/StorageElement.h"

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/Inventory.h"
#include "game/ui/PanelProductDescription.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/WindowClass.h"
#include "records/static/Farm.h"

void StorageElement::Init(const Net::Static::ProductData& product) {
    _product = &product;
    Host().Name = product.Id;
    if (TextCount) TextCount->SetText(ProjectUtils::GetTotalConsumAmount(product.Id));
    if (Icon) Icon->SetSprite(ProjectUtils::GetIcon(product));
    SetSelected(false);
    Host().SetActive(true);
}

void StorageElement::SetSelected(bool selected) {
    Object* mark = Host().Find("Selected");
    if (!mark) return;
    mark->SetSiblingIndex(0);  // behind the product
    mark->SetActive(selected);
}

void StorageElement::OnClick() {
    if (!Click) return TellAWhile();
    PanelSystem::Close<PanelProductDescription>();
    if (_product) Click(*_product, *this);
}

void StorageElement::OnShortTap() {
    auto* panel = _product ? PanelSystem::Get<PanelProductDescription>() : nullptr;
    if (panel) panel->OpenWithDescription(*Host().Rect, *_product);
}
template Component& AddNamed<StorageElement>(Object&);
