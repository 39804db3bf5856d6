#include "game/greenhouse/GreenhouseRatingElement.h"

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Templates.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/greenhouse/GreenhouseTexts.h"
#include "game/ui/PanelProductDescription.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/static/Farm.h"

void GreenhouseRatingElement::Init(const Net::AuthResponse::VegetablesRatingPlace& place) {
    constexpr std::string_view kCups[] = {"icons/cup_gold", "icons/cup_silver", "icons/cup_copper"};
    const bool own = !place.Uid.empty() && place.Uid == MyFarm().player.Uid, top = place.Place >= 1 && place.Place <= 3;
    const std::string colors = GreenhouseUtils::LookHere(own ? "TextMat" : "WeatherDescriptionMat");
    auto& name = Host().Need<Label>("Name");
    if (own && place.Name.empty())
        name.SetKey("greenhouse.rating.you");
    else if (own)
        name.SetText([who = EscapeTags(place.Name)] { return LocalizeManager::Get("rating.you") + " " + who; });
    else
        name.SetText(EscapeTags(place.Name));
    name.SetColors(colors);
    Host().Need("Cup").SetActive(top);
    if (top) Host().Need<Image>("Cup").SetSprite(kCups[place.Place - 1]);
    auto& number = Host().Need<Label>("Place");
    number.SetText(top ? "" : std::to_string(place.Place));
    number.SetColors(colors);
    Host().Need<Label>("Score").SetText([score = double(place.Score)] { return GreenhouseUtils::ParseWeight(score); });
    const auto* product = place.Rewards.empty() ? nullptr : ProjectUtils::GetProductDataById(place.Rewards.front().Type);
    Host().Need("Reward").SetActive(product);
    _product = product ? product->Id : "";
    if (!product) return;
    Icon->SetSprite(ProjectUtils::GetIcon(*product));
    _amount = place.Rewards.front().Amount;
    TextCount->SetText(_amount);
}

void GreenhouseRatingElement::OnShortTap() {
    const auto* product = ProjectUtils::GetProductDataById(_product);
    auto* panel = product ? PanelSystem::Get<PanelProductDescription>() : nullptr;
    if (panel) panel->OpenWithDescription(*Host().Rect, *product, std::to_string(_amount));
}

void ShowPlaces(Object& content, const std::vector<Net::AuthResponse::VegetablesRatingPlace>& places) {
    auto rows = content.AllInChildren<GreenhouseRatingElement>();
    while (rows.size() < places.size()) rows.push_back(Templates::Make("RatingPlace", &content)->Get<GreenhouseRatingElement>());
    for (std::size_t i = 0; i < rows.size(); ++i) {
        rows[i]->Host().SetActive(i < places.size());
        if (i < places.size()) rows[i]->Init(places[i]);
    }
}

template Component& AddNamed<GreenhouseRatingElement>(Object&);
