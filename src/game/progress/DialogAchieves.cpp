#include <algorithm>

#include "base/Format.h"
#include "base/StringUtils.h"
#include "engine/Tween.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Pointer.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Stage.h"
#include "game/core/events/ProgressEvents.h"
#include "game/map/Act.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingUtils.h"
#include "game/progress/Achieves.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/Scrollers.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/requests/Progress.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Achievements.h"

namespace {

using Net::AuthResponse::Achiev;
using Net::Static::AchievData;

constexpr std::int64_t kStars = 3;

// The icon of the cup for a reached level.
std::string CupOf(std::int64_t level) {
    return level >= 2 ? "icons/cup_gold" : level == 1 ? "icons/cup_silver" : "icons/cup_copper";
}
void ShowStars(const Object& where, std::int64_t level) {
    for (std::int64_t star = 1; star <= kStars; ++star)
        where.Need<Image>("Star" + std::to_string(star)).SetSprite(level >= star ? "ui/star" : "ui/star_empty");
}

}  // namespace

// The card of an achievement: its cup, its stars, the player's progress, and the rewards of the next level.
class AchieveElement final : public Component {
 public:
    std::string Id;

    void Show(const AchievData& data) {
        const Farm farm = FarmOnScreen();
        const Achiev* achiev = AchievementUtils::Find(farm, data.Id);
        const auto* level = AchievementUtils::LevelOf(data, achiev);
        if (!level) return Host().SetActive(false);
        Id = Host().Name = data.Id;
        const std::int64_t reached = achiev ? achiev->Level : 0;
        const bool finished = reached >= std::ssize(data.Levels), waits = AchievementUtils::IsRewardAvailable(farm, data.Id);
        const std::int64_t count = finished ? level->Need : achiev ? achiev->Count : 0;

        Host().Need<Image>("Cup").SetSprite(CupOf(reached));
        Host().Need<UIEffect>("Cup").Factor = count >= level->Need ? 0 : 0.75f;
        ShowStars(Host(), reached);
        Host().Need<Label>("Caption").SetKey("achiev.name." + data.Id);
        const std::string need = StringUtils::PrettyBigNumber(level->Need);
        Host().Need<Label>("Info").SetKey("achiev.task." + data.Id, {{"need", need}});
        Host().Need<Image>("Fill").Fill.amount = level->Need <= 0 ? 1 : std::min(1.f, float(count) / float(level->Need));
        Host().Need<Label>("Progress").SetText(StringUtils::PrettyBigNumber(count) + "/" + need);
        for (const auto& [label, type] : {std::pair{"Experience", "xp"}, {"Currency", "ruby"}}) {
            const auto reward = std::ranges::find(level->Rewards, type, &Net::AuthResponse::Consum::Type);
            Host().Need<Label>(label).SetText(reward == level->Rewards.end() ? 0 : reward->Amount);
        }
        Host().Need("NotCompleteContent").SetActive(!finished && !waits);
        Host().Need("CompleteContent").SetActive(finished);
        Host().Need("Take").SetActive(waits);
        Host().Need("Shine").SetActive(waits);
    }
};

class DialogAchieves final : public Dialog {
 public:
    void OnEnable() override {
        EventManager::AddListener<E_AchievsUpdate, &DialogAchieves::UpdateAchieves>(this, WhileShown);
        UpdateAchieves();
    }

    void GoToAchieve(std::string id) {
        const Farm farm = FarmOnScreen();
        const auto& all = farm.player.Achievs;
        const auto waits =
            std::ranges::find_if(all, [&](const auto& one) { return AchievementUtils::IsRewardAvailable(farm, one.Id); });
        if (id.empty() && waits != all.end()) id = waits->Id;
        for (auto* row : Content().AllInChildren<AchieveElement>())
            if (row->Id == id) Need<HorizontalScroller>("Achieves").ScrollToObject(*row->Host().Rect);
    }

 private:
    Object& Content() const { return Need("Achieves").Need("Content"); }

    void UpdateAchieves() {
        constexpr std::int64_t kLastListed = 100;
        const Farm farm = FarmOnScreen();
        std::int64_t stars = 0;
        for (const auto& achiev : farm.player.Achievs) stars += achiev.Level;
        const std::int64_t all = kStars * std::ssize(farm.config.AchievDatas);
        SetText("Stars", Format("{0}/{1}", stars, all));
        Need<Image>("StarsFill").Fill.amount = all ? float(stars) / float(all) : 0;

        auto rows = Content().AllInChildren<AchieveElement>();
        std::size_t listed = 0;
        for (const AchievData& data : farm.config.AchievDatas) {
            if (data.Order > kLastListed) continue;
            if (listed == rows.size()) rows.push_back(Make());
            rows[listed++]->Show(data);
        }
        for (std::size_t i = listed; i < rows.size(); ++i) rows[i]->Host().SetActive(false);
    }
    AchieveElement* Make() {
        auto* row = Templates::Make("AchieveCell", &Content())->Get<AchieveElement>();
        row->Host().Need<Button>("Take").OnClick.Listen(*this, [this, row] { Take(*row); });
        return row;
    }
    void Take(const AchieveElement& row) {
        Act(Requests::AchievsComplete{row.Id}, {.From = row.Host().Need("Take").WorldPosition(), .IsUI = true},
            Alive(this, [this](const Outcome* outcome) {
                if (!outcome) return;
                UIUtils::PlayOneShot("reward");
                EventManager::TriggerEvent(E_AchievsUpdate{});
                GoToAchieve({});
            }));
    }
};

// The notice that a level of an achievement was just reached. A tap leads to its reward.
class DialogNewAchieves final : public Dialog {
 public:
    void Awake() override {
        OnClick("Achieve", [this] {
            OpenAchieves(_id);
            Building* house = BuildingUtils::GetBuildingByType("guest_house");
            if (house && house->Behavior) house->Behavior->CenterCamOnMe();
            Close();
        });
    }
    void OnEnable() override {
        constexpr float kStays = 5;  // seconds
        CancelInvoke("Close");
        Invoke("Close", kStays, [this] { Close(); });
    }

    // Closes as soon as another window or panel opens.
    void Update() override {
        if (DialogSystem::OpenedCountWoNotify() > 0 || PanelSystem::OpenedCount() > _panels) Close();
    }

    void Initialize(const std::string& id) {
        const Farm farm = FarmOnScreen();
        const Achiev* achiev = AchievementUtils::Find(farm, id);
        const AchievData* data = farm.config.FindAchiev(id);
        const auto* level = achiev && data ? AchievementUtils::LevelOf(*data, achiev) : nullptr;
        if (!level) return;
        _id = id;
        _panels = PanelSystem::OpenedCount();
        SetSprite("Cup", CupOf(achiev->Level));
        SetKey("Name", "achiev.name." + id);
        const std::int64_t star = std::min(achiev->Level + 1, kStars);
        ShowStars(Host(), star);
        Open();
        UIUtils::PlayOneShot("reward");

        // The bar fills its last tenth, and the new star pops up.
        const double tenth = double(achiev->Count) * 0.1;
        Tweens::Kill(*this);
        ValueTo(*this, 0, 1,
                tenth <= 5    ? 1
                : tenth <= 20 ? 2
                : tenth <= 50 ? 3
                              : 4,
                [this, star, count = achiev->Count, need = level->Need](float t) {
                    Need<Image>("Fill").Fill.amount = 0.9f + 0.1f * t;
                    const auto counted = std::int64_t((0.9 + 0.1 * double(t)) * double(count) + 0.5);
                    SetText("Progress", StringUtils::PrettyBigNumber(counted) + "/" + StringUtils::PrettyBigNumber(need));
                    const float scale = t <= 0.3f ? 0.3f + 0.9f * t / 0.3f : std::max(1.f, 1.2f - 0.2f * (t - 0.3f) / 0.3f);
                    Need("Star" + std::to_string(star)).SetScale(scale);
                })
            .SetEase(Ease::Linear);
    }

 private:
    std::string _id;
    int _panels = 0;  // the number of panels that were open before it
};

void OpenAchieves(const std::string& id) {
    auto* dialog = DialogSystem::Get<DialogAchieves>();
    if (!dialog) return;
    dialog->Open();
    dialog->GoToAchieve(id);
}
bool TellNewAchieve(const std::string& id) {
    if (DialogSystem::OpenedCount() > 0 || !DialogSystem::IsFarmAtRest() || !Stage::IsQuiet()) return false;
    for (const float x : {0.32f, 0.5f, 0.68f})  // shares of the screen, in the area that the notice would cover
        for (const float y : {0.06f, 0.16f, 0.26f})
            if (EventSystem::IsOverInterface({x * float(Screen::Width()), y * float(Screen::Height())})) return false;
    if (auto* notice = DialogSystem::Get<DialogNewAchieves>()) notice->Initialize(id);
    return true;
}
bool AreAchievesOpen() { return DialogSystem::IsOpen("DialogAchieves") || DialogSystem::IsOpen("DialogNewAchieves"); }

template Component& AddNamed<AchieveElement>(Object&);
template Component& AddNamed<DialogAchieves>(Object&);
template Component& AddNamed<DialogNewAchieves>(Object&);
