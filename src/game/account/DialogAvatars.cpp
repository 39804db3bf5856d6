#include "engine/ui/Templates.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/Global.h"
#include "game/core/events/AppEvents.h"
#include "game/ui/Dialog.h"
#include "game/ui/WindowClass.h"

// Portraits to choose from; the choice holds until the game ends. Some are locked.
class DialogAvatars final : public Dialog {
 public:
    void Awake() override {
        for (const Avatar& one : kAvatars) {
            Object* cell = Templates::Make("AvatarElement", &Need("Elements"));
            cell->Name = one.id;
            cell->Need<Image>("Icon").SetSprite(Objects::Factory::Instance().GetStiker(one.id));
            cell->Get<UIEffect>()->Factor = one.locked ? 1 : 0;
            cell->Need("Lock").SetActive(one.locked);
            cell->Get<Button>()->Interactable = !one.locked;
            OnClick(one.id, [this, id = one.id] { Select(id); });
        }
        OnClick("ButtonApply", [this] { Apply(); });
        Select("default");
    }

 private:
    struct Avatar {
        const char* id;
        bool locked;
    };
    static constexpr Avatar kAvatars[] = {{"default", false}, {"gp", false}, {"fb", false}, {"1", false},
                                          {"2", true},        {"3", true},   {"4", true},   {"5", true}};

    void Select(const char* id) {
        _selected = id;
        for (const Avatar& one : kAvatars) Need(one.id).Need("BorderActive").SetActive(_selected == one.id);
    }
    void Apply() {
        Global::Instance()->localUser.avatar = "stickers/" + _selected;
        EventManager::TriggerEvent(E_NameChange{});
        Close();
    }
    std::string _selected;
};

template Component& AddNamed<DialogAvatars>(Object&);
