#include "engine/Tween.h"
#include "engine/ui/Figure.h"
#include "engine/ui/Templates.h"
#include "game/adverts/AdTheaterBehaviour.h"
#include "game/core/EventManager.h"
#include "game/core/FlyingGoods.h"
#include "game/core/GameFarm.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/AppEvents.h"
#include "game/core/events/ProductionEvents.h"
#include "game/map/BuildingUtils.h"
#include "game/map/GameUI.h"
#include "game/ui/DefaultElement.h"
#include "game/ui/Dialog.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/static/Orders.h"
#include "rules/Buffs.h"
#include "rules/Rewards.h"

namespace {

constexpr float kCurtain = 2;  // seconds until the advert begins

}  // namespace

// The theatre's window: today's performer and reward, and after the advert the reward itself.
class DialogAdTheater final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonStartAdv", [this] { ButtonStartAdv_OnClick(); });
        OnClick("ButtonGetReward", [this] { Close(); });
    }
    void OnEnable() override {
        EventManager::AddListener<E_BuffUpdate, &DialogAdTheater::ShowButton>(this, WhileShown);
        EventManager::AddListener<E_StartNewDayOnline, &DialogAdTheater::OnNewDay>(this, WhileShown);
    }
    void OnDisable() override {
        // However the window closes, the player gets the reward. If the farm closes too, it is there after the next login.
        if (GameUI::Here()) TakeReward();
    }
    bool CanBackClose() override { return Need("ButtonClose").ActiveSelf(); }

    void Activate() {
        if (!Theater()) return;
        Reset(true);
        const Farm farm = MyFarm();
        const std::string day = std::to_string(ProjectUtils::GetPlayerCustomLong(farm.player, Custom::TheaterGiftSlot));
        auto& performer = Need<Figure>("Performer");
        performer.Load(std::string("talk_") + AdTheaterBehaviour::Performer());
        performer.Play("talk");
        SetKey("Show", "theater.show." + std::to_string(AdTheaterBehaviour::Show()));
        Object& rewards = Need("Rewards");
        rewards.DestroyChildren();
        if (const auto* gift = Rewards::FindGift(farm, "adv_theater_" + day))
            for (const auto& one : gift->Gifts)
                Templates::Make("RewardCell", &rewards)->Get<DefaultElement>()->Init({one.Type, one.Min});
        ShowButton();
        Open();
    }
    void Activate(const Consum& reward) {
        Reset(false);
        _reward = reward;
        Need<DefaultElement>("RewardItem").Init(reward);
        Open();
    }

 private:
    static AdTheaterBehaviour* Theater() { return BuildingUtils::GetBehaviourByBuildingType<AdTheaterBehaviour>("ad_theater"); }
    void Reset(bool work) {
        CancelInvoke("Darkness");
        _isStarted = false;
        SetActive("WorkContent", work);
        SetActive("Star", work);
        SetActive("RewardContent", !work);
        SetActive("ButtonClose", work);
        Need<CanvasGroup>("WorkContent").Alpha = 1;
        constexpr std::pair<const char*, float> kPlaces[] = {{"Left", -430}, {"Center", 0}, {"Right", 430}, {"Star", 0}};
        for (const auto& [curtain, x] : kPlaces) {
            Tweens::Kill(Need(curtain));
            Need(curtain).SetPosition({x, 0});
        }
    }
    void ShowButton() {
        Need("ButtonStartAdv")
            .Need<Image>("Icon")
            .SetSprite(BuffUtils::ExistPlayerAdsBuff(MyFarm()) ? "icons/buff_no_ads" : "icons/advert");
    }

    void OnNewDay() {
        if (!_isStarted && !_reward) Activate();  // with today's performer and reward
    }

    void ButtonStartAdv_OnClick() {
        auto* theater = Theater();
        if (_isStarted || !theater) return;
        _isStarted = true;
        SetActive("ButtonClose", false);
        theater->ShowAdv(kCurtain, Alive(this, [this](bool starts) { starts ? OpenCurtain() : Refused(); }));
    }
    void Refused() {
        _isStarted = false;
        SetActive("ButtonClose", true);
    }
    // Opens the curtain, moves the performer to the middle, and closes the window when the advert begins.
    void OpenCurtain() {
        auto& group = Need<CanvasGroup>("WorkContent");
        ValueTo(*this, 1, 0, 0.5f, [&group](float alpha) { group.Alpha = alpha; });
        MoveTo(Need("Left"), {-1080, 0}, 1).SetEase(Ease::InQuad).SetDelay(0.4f);
        MoveTo(Need("Center"), {0, 740}, 1).SetEase(Ease::InQuad).SetDelay(0.4f);
        MoveTo(Need("Right"), {1080, 0}, 1).SetEase(Ease::InQuad).SetDelay(0.4f);
        Need<Figure>("Performer").Play("talk");
        MoveTo(Need("Star"), {295, 0}, 0.9f).SetEase(Ease::InOutQuad).SetDelay(0.3f);
        Invoke("Darkness", kCurtain, [this] { Close(); });
    }

    void TakeReward() {
        if (!_reward) return;
        const Consums reward{*std::exchange(_reward, std::nullopt)};
        const Vec3 middle = Need("RewardItem").WorldPosition();
        AnimateReward(reward, middle, true);
    }

    bool _isStarted = false;
    std::optional<Consum> _reward;
};

void OpenAdTheater() {
    if (auto* dialog = DialogSystem::Get<DialogAdTheater>()) dialog->Activate();
}
void OpenAdTheater(const Net::AuthResponse::Consum& reward) {
    if (auto* dialog = DialogSystem::Get<DialogAdTheater>()) dialog->Activate(reward);
}

template Component& AddNamed<DialogAdTheater>(Object&);
