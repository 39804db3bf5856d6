#include <algorithm>

#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/greenhouse/GreenhouseRatingElement.h"
#include "game/greenhouse/GreenhouseTexts.h"
#include "game/greenhouse/GreenhouseWindow.h"
#include "game/map/Windows.h"
#include "game/net/Operation.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/requests/Greenhouse.h"

using Places = GreenhouseBehaviour::Places;

namespace {

std::string SeasonInWords() { return LocalizeManager::Get("greenhouse.weather.seasonType." + GreenhouseUtils::SeasonHere()); }

// Corrects the places for the current weight of the player's own vegetable, which has grown since they were received.
void BringUpToDate(Places& places, double weight) {
    const std::string& uid = MyFarm().player.Uid;
    const auto own = std::find_if(places.begin(), places.end(), [&](const auto& place) { return place.Uid == uid; });
    if (own == places.end() || own->Score == std::int64_t(weight)) return;
    own->Score = std::int64_t(weight);
    std::int64_t first = places.front().Place;
    for (const auto& place : places) first = std::min(first, place.Place);
    first = std::max<std::int64_t>(1, first);
    std::vector<Consums> rewards;  // rewards belong to the places, not to the players
    for (auto& place : places) rewards.push_back(std::move(place.Rewards));
    std::stable_sort(places.begin(), places.end(), [](const auto& one, const auto& other) { return one.Score > other.Score; });
    for (std::size_t i = 0; i < places.size(); ++i) {
        places[i].Place = first++;
        places[i].Rewards = std::move(rewards[i]);
    }
}

}  // namespace

// The local rating of this vegetable, and the heaviest ones of its kind in this season.
class DialogGreenhouseRating final : public GreenhouseWindow {
 public:
    void Activate(GreenhouseBehaviour& greenhouse) {
        const auto* vegetable = greenhouse.Vegetable();
        if (!vegetable) return;
        _greenhouseBehaviour = greenhouse;
        BringUpToDate(greenhouse.LocalPlaces, vegetable->Weight);
        EventManager::TriggerEvent(E_VegetablesUpdateLocalRating{});  // the greenhouse's own window shows the nearest rivals
        const auto own = [&](const auto& place) { return place.Uid == MyFarm().player.Uid; };
        const bool local = std::any_of(greenhouse.LocalPlaces.begin(), greenhouse.LocalPlaces.end(), own);
        Fill("Local", local ? greenhouse.LocalPlaces : Places());
        Fill("Season", greenhouse.SeasonPlaces);
        const auto named = [this](const char* label, const char* key, const std::string& kind) {
            SetText(label, [=] { return LocalizeManager::Get(key, {{"name", LocalizeManager::Get(kind)}}); });
        };
        named("LocalText", "greenhouse.rating.\u0441ompetitions.description", vegetable->Type);  // the key has a Cyrillic letter
        named("SeasonText", "greenhouse.rating.season.description", vegetable->Type);
        SetText("SeasonTitle", [] { return LocalizeManager::Get("greenhouse.rating.season", {{"season", SeasonInWords()}}); });
        Open();
    }

 private:
    void Fill(const char* table, const Places& places) {
        ShowPlaces(Need(table).Need("Places").Need("Content"), places);
        Need(table).Need("NoPlaces").SetActive(places.empty());
    }
};

// The season's heaviest vegetables of a kind. Opened from the stand with the player's own heaviest one.
class DialogGreenhouseDecorRating final : public Dialog {
 public:
    void Activate(const std::string& vegetable) {
        SendOperation(Requests::GreenhouseGetSeasonPlaces{vegetable}, Alive(this, [this, vegetable](const Places& places) {
                          if (!places.empty() && Windows::MayOpenLate()) Fill(vegetable, places);
                      }));
    }

 private:
    void Fill(const std::string& vegetable, const Places& places) {
        SetText("Title", [] { return SeasonInWords(); });
        SetText("Description", [vegetable] {
            return LocalizeManager::Get("greenhouse.decorRating." + vegetable + ".description", {{"season", SeasonInWords()}});
        });
        ShowPlaces(Need("Places").Need("Content"), places);
        Open();
    }
};

void OpenRating(GreenhouseBehaviour& greenhouse) {
    if (auto* dialog = DialogSystem::Get<DialogGreenhouseRating>()) dialog->Activate(greenhouse);
}
void OpenDecorRating(const std::string& vegetable) {
    if (vegetable.empty() || Session::OnFriendFarm()) return;
    if (auto* dialog = DialogSystem::Get<DialogGreenhouseDecorRating>()) dialog->Activate(vegetable);
}

template Component& AddNamed<DialogGreenhouseRating>(Object&);
template Component& AddNamed<DialogGreenhouseDecorRating>(Object&);
