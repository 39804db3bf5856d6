#include "game/core/Inventory.h"
#include "game/map/ActionPanel.h"
#include "game/map/MovedElement.h"
#include "game/production/PanelActions.h"
#include "game/production/Production.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/ProductCells.h"
#include "game/ui/WindowClass.h"

// Asks before the last seeds of a crop are spent.
class DialogWarning final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonOK", [this] { Answer(true); });
        OnClick("ButtonCancel", [this] { Answer(false); });
    }
    void Activate(const std::vector<std::string>& crops, Callback<bool> answered) {
        _callbackResult = std::move(answered);
        SetKey("Text", crops.size() > 1 ? "confirm.lastSeeds" : "confirm.lastSeed");
        Object& content = Need("ViewContent");
        content.DestroyChildren();
        for (const std::string& crop : crops) {
            Object* cell = Templates::Make("CropCell", &content);
            cell->Name = crop;
            cell->Get<LastElement>()->Init(crop);
        }
        Open();
    }
    bool CanBackClose() override { return Answer(false), false; }

 private:
    void Answer(bool yes) {
        if (IsProcessing()) return;
        Close();
        _callbackResult(yes);
    }
    Callback<bool> _callbackResult;
};

void StartProduction() {
    Inventory::Windows::LastCrop = [](const std::vector<std::string>& crops, std::function<void(bool)> answer) {
        if (auto* dialog = DialogSystem::Get<DialogWarning>())
            dialog->Activate(crops, std::move(answer));
        else if (answer)
            answer(true);
    };
    ActionPanel::Open = [](Building& building, std::string_view selected) {
        if (auto* panel = PanelSystem::Get<PanelActions>()) panel->Activate(building, selected);
    };
    MovedElement::HideActions = [] {
        if (PanelSystem::Has<PanelActions>()) PanelSystem::Get<PanelActions>()->ActionsHide();
    };
}

template Component& AddNamed<DialogWarning>(Object&);
