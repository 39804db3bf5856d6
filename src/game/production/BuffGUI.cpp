#include "engine/ui/Image.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TickTimer.h"
#include "game/core/events/ProductionEvents.h"
#include "game/production/BuffUtils.h"
#include "game/ui/GetterController.h"
#include "game/ui/Placement.h"
#include "game/ui/TellingSign.h"
#include "game/ui/Tooltip.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"

// A buff in the tooltip: what it does and how long it lasts.
class BuffDescriptionElement final : public Component {
 public:
    void Init(const BuffUtils::BuffPtr& buff) {
        _buff = buff;
        const auto* data = MyFarm().config.FindBuff(buff->BuffInfoId);
        Host().SetActive(data);
        if (!data) return;
        Host().Need<Image>("Icon").SetSprite(ProjectUtils::GetProductIconById(buff->BuffInfoId));
        Host().Need<Label>("Description").SetKey("products." + buff->BuffInfoId + ".hint");
        _isTimer = data->ExpirationType == "timer";
        Host().Need("Timer").SetActive(_isTimer);
        Redraw();
    }
    void Redraw() {
        if (!_isTimer || !Host().ActiveSelf()) return;
        if (!ProjectUtils::IsExpired(_buff->ExpirationTimer))
            return Host().Need<Label>("Timer").SetText(
                ProjectUtils::ParseTimeGood(ProjectUtils::Remaining(_buff->ExpirationTimer), true));
        BuffUtils::BuffExpire(_buff);
        Host().SetActive(false);
    }

 private:
    BuffUtils::BuffPtr _buff;
    bool _isTimer = false;
};

// A tooltip with all buffs of the player, beside the widget that was tapped.
class PanelBuffDescription final : public Tooltip {
 public:
    void Activate(RectTransform& beside) {
        Object& content = Need("Rows");
        content.DestroyChildren();
        std::vector<Label*> texts;
        for (const auto& buff : MyFarm().player.Buffs) {
            Object& row = *Templates::Make("BuffRow", &content);
            row.Get<BuffDescriptionElement>()->Init(buff);
            texts.push_back(&row.Need<Label>("Description"));
        }
        OpenFor(beside.Host());
        UIUtils::EvenOutFonts(texts);
        PlaceBeside(*Host().Rect, beside, LastPlace::BelowRight);
    }
    void Awake() override {
        Tooltip::Awake();
        _timer.Add<&PanelBuffDescription::Redraw>(this);
    }
    void OnEnable() override { _timer.Start(); }
    void Update() override {
        _timer.Tick();
        Tooltip::Update();
    }

 private:
    void Redraw() {
        for (auto* row : Host().AllInChildren<BuffDescriptionElement>()) row->Redraw();
    }
    TickTimer _timer{1000};
};

// Shows on the main screen that buffs are active. It also ends those that have expired, so this component stays enabled; only
// its "Content" is hidden.
class BuffGUI final : public Component {
 public:
    void Start() override {
        _timer.Add<&BuffGUI::OneSecondUpdate>(this);
        _timer.Start();
        EventManager::AddListener<E_BuffUpdate, &BuffGUI::Redraw>(this);
        GetterController::AddDroppedItemGetter("buffs", &Host().Need("Content"));
        Redraw();
    }
    void Update() override { _timer.Tick(); }

 private:
    void Redraw() { UIUtils::ShowSign(Host(), BuffUtils::ExistPlayerBuffs()); }
    void OneSecondUpdate() {
        for (const auto& buff : SharedList<Net::AuthResponse::Buff>(MyFarm().player.Buffs))
            if (buff->IsActive && ProjectUtils::IsExpired(buff->ExpirationTimer)) BuffUtils::BuffExpire(buff);
    }
    TickTimer _timer{1000};
};

class BuffGUIElement final : public TellingSign {
 public:
    void OnShortTap() override {
        if (auto* panel = BuffUtils::ExistPlayerBuffs() ? PanelSystem::Get<PanelBuffDescription>() : nullptr)
            panel->Activate(*Host().Rect);
    }
};

template Component& AddNamed<BuffDescriptionElement>(Object&);
template Component& AddNamed<PanelBuffDescription>(Object&);
template Component& AddNamed<BuffGUI>(Object&);
template Component& AddNamed<BuffGUIElement>(Object&);
