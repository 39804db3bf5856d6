#include "game/ui/DefaultElement.h"

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/Factory.h"
#include "game/core/GoTo.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/ui/PanelProductDescription.h"
#include "game/ui/WindowClass.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"

void DefaultElement::Clear() {
    _product = nullptr;
    _building = nullptr;
}

void DefaultElement::Init(const Consum& consum, std::string_view replaceTextCount) {
    const auto& config = Session::Config();
    if (!config) return;
    if (config->FindProduct(consum.Type))
        InitProduct(consum, replaceTextCount);
    else if (config->FindBuild(consum.Type))
        InitBuild(consum, replaceTextCount);
}

void DefaultElement::InitProduct(const Consum& consum, std::string_view replaceTextCount) {
    const ProductData* product = ProjectUtils::GetProductDataById(consum.Type);
    if (!product) return;
    if (TextCount) {
        if (product->HideAmount)
            TextCount->SetText("");
        else if (!replaceTextCount.empty())
            TextCount->SetText(replaceTextCount);
        else
            TextCount->SetText(consum.Amount);
    }
    InitProduct(*product);
}

void DefaultElement::InitBuild(const Consum& consum, std::string_view replaceTextCount) {
    const auto& config = Session::Config();
    const BuildData* building = config ? config->FindBuild(consum.Type) : nullptr;
    if (!building) return;
    if (TextCount) {
        if (replaceTextCount.empty())
            TextCount->SetText(consum.Amount);
        else
            TextCount->SetText(replaceTextCount);
    }
    InitBuild(*building);
}

void DefaultElement::InitProduct(const ProductData& product) {
    Clear();
    _static = Session::Config();
    _product = &product;
    if (Icon) Icon->SetSprite(ProjectUtils::GetIcon(product));
    Host().SetActive(true);
}

void DefaultElement::InitBuild(const BuildData& building) {
    Clear();
    _static = Session::Config();
    _building = &building;
    if (Icon) Icon->SetSprite(Objects::Factory::Instance().GetShopIcon(building.Id));
    Host().SetActive(true);
}

// Coins, tickets and the like are not made anywhere on the farm, so a click only describes them.
void DefaultElement::OnClick() {
    const bool goes = _goToProduceProduct && _product &&
                      (!_product->CamRules.empty() || ProjectUtils::IsProductForDisplayAvailability(_product->Id));
    if (!_product || (!goes && !Click)) return TellAWhile();
    if (goes) GoTo::ProduceProduct(*_product);
    Click(*_product);
}

void DefaultElement::OnShortTap() {
    auto* panel = PanelSystem::Get<PanelProductDescription>();
    if (!panel) return;
    if (_product)
        panel->OpenWithDescription(*Host().Rect, *_product);
    else if (_building)
        panel->OpenWithDescription(*Host().Rect, *_building);
}

template Component& AddNamed<DefaultElement>(Object&);
