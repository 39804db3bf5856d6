#include "game/ui/ProductCells.h"

#include "base/Log.h"
#include "base/StringUtils.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/Factory.h"
#include "game/core/GoTo.h"
#include "game/core/Inventory.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelProductDescription.h"
#include "game/ui/WindowClass.h"
#include "records/static/Farm.h"

bool ProductCell::Take(std::string_view productId, const char* who) {
    _static = Session::Config();
    _product = ProjectUtils::GetProductDataById(productId);
    if (!_product) {
        LogLine(LogLevel::Warning, std::string(who) + " error: product not fond (" + std::string(productId) + ")");
        return false;
    }
    if (Icon) Icon->SetSprite(ProjectUtils::GetIcon(*_product));
    Host().SetActive(true);
    return true;
}

bool ProductCell::IsMoney() const { return _product && (_product->Id == "coins" || _product->Id == "ruby"); }

void ProductCell::OnClick() {
    if (IsMoney()) return TellAWhile();
    if (_product) GoTo::ProduceProduct(*_product);
}

void ProductCell::OnShortTap() {
    auto* panel = _product ? PanelSystem::Get<PanelProductDescription>() : nullptr;
    if (panel) panel->OpenWithDescription(*Host().Rect, *_product);
}

void NeedElement::Init(const Consum& consum, bool buyItem) {
    _consum = consum;
    _buyItem = buyItem;
    if (!Take(consum.Type, "NeedElement")) return;
    UpdateCounter();
}

void NeedElement::ReInit() {
    if (_product) UpdateCounter();
}

void NeedElement::UpdateCounter() {
    if (!TextCount) return;
    std::int64_t have = std::max<std::int64_t>(0, ProjectUtils::GetTotalConsumAmount(_consum.Type));
    std::string need = StringUtils::PrettyBigNumber(_consum.Amount);
    // The main screen shows how much money the player has.
    TextCount->SetText(_buyItem || IsMoney() ? need : StringUtils::PrettyBigNumber(have) + "/" + need);
    _lacks = _buyItem || have <= 0 || have < _consum.Amount;
    TextCount->SetColors(_lacks ? "amountBad" : "amount");
}

void NeedElement::OnClick() {
    if (_product && !IsMoney()) DialogSystem::Close("DialogBuyItem");
    ProductCell::OnClick();
}

void OrderElement::Init(const Consum& consum) {
    if (!Take(consum.Type, "OrderElement") || !TextCount) return;
    std::int64_t have = std::max<std::int64_t>(0, ProjectUtils::GetTotalConsumAmount(consum.Type));
    TextCount->SetText(StringUtils::PrettyBigNumber(have) + "/" + StringUtils::PrettyBigNumber(consum.Amount));
    _lacks = have <= 0 || have < consum.Amount;
    TextCount->SetColors(_lacks ? "amountBad" : "amount");
}

void LastElement::Init(std::string_view productId) { Take(productId, "LastElement"); }

template Component& AddNamed<LastElement>(Object&);
template Component& AddNamed<NeedElement>(Object&);
template Component& AddNamed<OrderElement>(Object&);
