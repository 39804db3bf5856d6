#include "engine/ui/Templates.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/events/AppEvents.h"
#include "game/ui/Dialog.h"
#include "game/ui/WindowClass.h"

// The window to choose an avatar. Some are locked.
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
    }
    void Show(Callback<> shown) override {
        const auto* data = DataStoreManager::Instance().Data();
        Select(data ? data->Avatar : "default");
        Dialog::Show(std::move(shown));
    }

 private:
    struct Avatar {
        const char* id;
        bool locked;
    };
    static constexpr Avatar kAvatars[] = {{"default", false}, {"gp", false}, {"fb", false}, {"1", false},
                                          {"2", true},        {"3", true},   {"4", true},   {"5", true}};

    void Select(const std::string& id) {
        _selected = id;
        for (const Avatar& one : kAvatars) Need(one.id).Need("BorderActive").SetActive(_selected == one.id);
    }
    void Apply() {
        DataStoreManager::Remember([this](auto& data) { data.Avatar = _selected; }, true);
        EventManager::TriggerEvent(E_NameChange{});
        Close();
    }
    std::string _selected;
};

template Component& AddNamed<DialogAvatars>(Object&);
