#include "game/production/CatalystCells.h"

#include <cmath>

#include "base/EnumerableEx.h"
#include "engine/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ProductionEvents.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/static/Farm.h"

namespace {
constexpr int kPictures = 9;
constexpr float kStep = 200;  // distance between two pictures

// The time that the catalyst saves for one piece.
std::string Saved(const Net::Static::ProductData& product) {
    const double seconds = double(product.Duration) * (1 - ProjectUtils::GetConstDouble("produceDurAxelFactor"));
    return LocalizeManager::Get("axel.axel", {{"time", ProjectUtils::ParseTimeGood(std::int64_t(std::floor(seconds + 0.5)))}});
}
}  // namespace

void AcceleratedElement::InitOnCreate() {
    DefaultElement::InitOnCreate();
    SetGoToProduceProduct(false);
    for (int i = 0; i < kPictures; ++i) {
        Object* picture = Templates::Make("ReelPicture", &Host().Need("Strip"));
        picture->Rect->SetAnchoredPosition({0, kStep * float(i)});
        _pictures.push_back(picture->Get<Image>());
    }
}

void AcceleratedElement::Accelerate(int index, const ProductData* product, std::vector<const ProductData*> candidates,
                                    bool skipAnimation) {
    Tweens::Kill(*this);
    Clear();
    _interactable = false;
    Host().Need("Covered").SetActive(!product);
    Host().Need("Window").SetActive(product != nullptr);
    Icon->Host().SetActive(false);
    Host().Need("About").SetActive(false);
    if (!product) return;
    InitProduct(*product);
    Host().Need<Label>("Name").SetKey("products." + product->Id + ".name");
    Host().Need<Label>("Saved").SetText([product] { return Saved(*product); });
    if (skipAnimation) return Stop();

    candidates = EnumerableEx::Shuffle(std::move(candidates));
    if (candidates.empty()) candidates = {product};
    for (std::size_t i = 0; i < _pictures.size(); ++i)
        _pictures[i]->SetSprite(ProjectUtils::GetIcon(i + 1 < _pictures.size() ? *candidates[i % candidates.size()] : *product));
    const auto roll = [strip = Host().Need("Strip").Rect](float way) { strip->SetAnchoredPosition({0, -way}); };
    const float way = kStep * float(kPictures - 1);
    roll(0);
    Tweens::NewSequence(*this)
        .Append(ValueTo(*this, 0, 0.6f * way, 1, roll).SetEase(Ease::Linear))
        .Append(ValueTo(*this, 0.6f * way, way, float(index) * 0.5f + 2, roll).SetEase(Ease::OutQuart))
        .OnComplete([this] { Stop(); });
}

void AcceleratedElement::Stop() {
    _interactable = true;
    Icon->Host().SetActive(true);
    Host().Need("About").SetActive(true);
    Host().Need("Window").SetActive(false);
}

void AcceleratedElement::OnHidden() {
    DefaultElement::OnHidden();
    Tweens::Kill(*this);
    if (_product) Stop();
}

void AcceleratedElement::OnClick() {
    if (_interactable) DefaultElement::OnClick();
}
void AcceleratedElement::OnShortTap() {
    if (_interactable) DefaultElement::OnShortTap();
}

void CatalystElement::Init(const Net::Static::ProductData& product) {
    _product = product.Id;
    Host().Need<DefaultElement>("Product").InitProduct(product);
    Host().Need<Label>("AccelerationBonus").SetText([&product] { return Saved(product); });
    Host().SetActive(true);
    UpdateTime();
}

void CatalystElement::UpdateTime() {
    if (!Host().ActiveSelf()) return;
    const auto& axels = MyFarm().player.Axels;
    const auto until = axels.find(_product);
    const std::int64_t left = until == axels.end() ? 0 : until->second - MyFarm().now;
    if (left <= 0) {
        Host().SetActive(false);
        EventManager::TriggerEvent(E_CatalistElementExpire{});
        return;
    }
    Host().Need<Label>("AccelerationRemainingTime").SetText([left] {
        return LocalizeManager::Get("axel.timer", {{"time", ProjectUtils::ParseTimeGood(left, true)}});
    });
}

template Component& AddNamed<AcceleratedElement>(Object&);
template Component& AddNamed<CatalystElement>(Object&);
