#include "engine/Routine.h"
#include "engine/Tween.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/ui/ScrollRect.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Stage.h"
#include "game/core/events/ResourceEvents.h"
#include "game/map/Act.h"
#include "game/map/Game.h"
#include "game/shop/InfoShortcut.h"
#include "game/ui/DefaultElement.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelProductDescription.h"
#include "game/ui/Scrollers.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/requests/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Kinds.h"
#include "rules/LevelUp.h"

// A kind of building or a product that the new level brings.
class NewLevelElement final : public DefaultElement {
 public:
    void Show(const BuildData& kind, std::int64_t level) {
        InitBuild(kind);
        std::int64_t before = 0, now = 0;  // how many of them the player may have
        for (const auto& price : kind.Prices) {
            if (price.Level < level) before = price.Limit;
            if (price.Level == level) now = price.Limit;
        }
        const bool owned = Buildings::CountStanding(MyFarm().player, kind.Id) > 0;
        TextCount->SetText(now >= 2 ? "+" + std::to_string(now - before) : "");
        Host().Need("Mark").SetActive(!owned);
    }
    void Show(const ProductData& product) {
        InitProduct(product);
        TextCount->SetText("");
        Host().Need("Mark").SetActive(true);
    }
    void OnClick() override { TellAWhile(); }
};

// Announces the next level. Taking its rewards is what raises the level.
class DialogNewLevel final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonTake", [this] { GetReward(); });
        OnShow.Listen(*this, [this] {
            UIUtils::PlayOneShot("levelup");
            Need<HorizontalScroller>("NewLevelItemsMore5").ScrollToStart(false);
        });
    }
    void OnEnable() override {
        if (Game* game = Game::Here()) {
            game->ResetToolMode();
            game->SetGMNormal();
        }
        Fill();
        TurnTo(Need("Rays"), -360, 24).From(0).SetEase(Ease::Linear).SetLoops(-1);
    }
    void OnDisable() override { Tweens::Kill(Need("Rays")); }
    bool CanBackClose() override {
        GetReward();
        return false;
    }

 private:
    void Fill();
    void GetReward();
    void CheckRating(std::int64_t level);
    static Routine ShowDialogRating();

    std::int64_t _newLevel = 0;
    bool _waitResponse = false;
};

namespace {

// Whether the level brings this kind of building, and players may be told about it.
bool Opens(const Net::Static::BuildData& kind, std::int64_t level) {
    return Kinds::Of(kind).IsAnnounced &&
           std::any_of(kind.Prices.begin(), kind.Prices.end(), [&](const auto& price) { return price.Level == level; }) &&
           ProjectUtils::IsBuildingForDisplayAvailability(kind.Id);
}

}  // namespace

void DialogNewLevel::Fill() {
    constexpr std::size_t kShownRewards = 3, kPlainItems = 5;
    const Farm farm = MyFarm();
    _newLevel = farm.player.Level + 1;
    const bool capped = _newLevel > ProjectUtils::GetConstLong("capLevel");
    SetText("Level", std::to_string(capped ? farm.player.Level : _newLevel));
    SetKey("Caption", capped ? "level.cap" : "level.up", {{"level", std::to_string(_newLevel)}});

    Object& rewards = Need("Rewards");
    rewards.DestroyChildren();
    const Consums brings = PlayerUtils::GetLevelRewards(farm);
    rewards.SetActive(!brings.empty());
    for (std::size_t i = 0; i < std::min(kShownRewards, brings.size()); ++i) {
        auto& cell = *Templates::Make("RewardCell", &rewards)->Get<DefaultElement>();
        cell.SetGoToProduceProduct(false);
        cell.Init(brings[i]);
    }

    std::vector<const Net::Static::BuildData*> kinds;
    std::vector<const Net::Static::ProductData*> products;
    if (!capped) {
        for (const auto& kind : farm.config.BuildDatas)
            if (Opens(kind, _newLevel)) kinds.push_back(&kind);
        for (const auto& product : farm.config.ProductDatas)
            if (product.NeedLevel == _newLevel && ProjectUtils::IsProductForDisplayAvailability(product.Id))
                products.push_back(&product);
    }
    const bool many = kinds.size() + products.size() > kPlainItems;
    SetActive("NewLevelItemsMore5", many);
    SetActive("NewLevelItems", !many);
    SetActive("Opens", !kinds.empty() || !products.empty());
    Object& items = many ? Need("NewLevelItemsMore5").Need("Content") : Need("NewLevelItems");
    items.DestroyChildren();
    const auto cell = [&]() -> NewLevelElement& { return *Templates::Make("NewLevelCell", &items)->Get<NewLevelElement>(); };
    for (const auto* kind : kinds) cell().Show(*kind, _newLevel);
    for (const auto* product : products) cell().Show(*product);
}

void DialogNewLevel::GetReward() {
    if (_waitResponse || IsProcessing()) return;
    _waitResponse = true;
    ProjectUtils::AnimatedConsumAllToConsum();
    const Vec2 middle{float(Screen::Width()) / 2, float(Screen::Height()) / 2};
    const Callback<bool> close = Alive(this, [this](bool reached) {
        Close();
        _waitResponse = false;
        if (reached) CheckRating(_newLevel);
    });
    const auto ended = [close](const Outcome* outcome) {
        if (outcome) {
            // Delays other windows that this level brings, so that the player sees the farm first. For beginners the tutorial
            // goes on at once.
            constexpr float kLook = 4;
            constexpr std::int64_t kBeginner = 2;
            if (MyFarm().player.Level > kBeginner) Stage::Hold(kLook);
            EventManager::TriggerEvent(E_ChangeLevel{std::int32_t(MyFarm().player.Level)});
            UpdateInfoShortcut();
        }
        close(outcome != nullptr);
    };
    if (!Act(Requests::PlayerLevelUp{}, {.From = Camera::Main() ? Camera::Main()->ToWorld(middle) : middle}, ended)) close(false);
}

// Asks players from level 7 on now and then to rate the game, until they have done it.
void DialogNewLevel::CheckRating(std::int64_t level) {
    const auto* data = DataStoreManager::Instance().Data();
    const bool asks = level == 7 || level == 9 || level == 11 || level == 14 || level == 17 ||
                      (level >= 20 && level < 40 && level % 2 == 0) || level >= 40;
    Game* game = Game::Here();
    if (asks && game && data && !data->ApplicationRating) StartRoutine(*game, ShowDialogRating());
}

Routine DialogNewLevel::ShowDialogRating() {
    co_await Seconds(2);
    // An earlier level may have asked already, when the player has reached several in a row.
    if (!DialogSystem::IsQueued("DialogRating")) DialogSystem::ToQueue("DialogRating");
}

template Component& AddNamed<DialogNewLevel>(Object&);
template Component& AddNamed<NewLevelElement>(Object&);
