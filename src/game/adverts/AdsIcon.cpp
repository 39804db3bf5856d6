#include "engine/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Templates.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/events/ProductionEvents.h"
#include "game/ui/WindowClass.h"
#include "rules/Buffs.h"

// The icon on a button that shows an advert. Players who have bought the removal of adverts see a gift instead. With the
// attribute `swings` it swings to attract attention.
class AdsIcon final : public Component, public IFromTemplate {
 public:
    void Read(const Attributes& attributes) override { _swings = attributes.Flag("swings"); }
    void OnEnable() override {
        EventManager::AddListener<E_BuffUpdate, &AdsIcon::UpdateAdsBg>(this, WhileShown);
        UpdateAdsBg();
        if (!_swings) return;
        Tweens::Kill(Host());
        Host().SetTurn(0);
        TurnTo(Host(), 10, 1).SetLoops(-1, LoopType::Yoyo).AtHalfRate();
    }

 private:
    void UpdateAdsBg() {
        Host().Get<Image>()->SetSprite(BuffUtils::ExistPlayerAdsBuff(MyFarm()) ? "icons/gift" : "icons/advert");
    }
    bool _swings = false;
};

template Component& AddNamed<AdsIcon>(Object&);
