#include "game/production/Production.h"
#include "game/ui/DialogSystem.h"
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

void OpenWarning(const std::vector<std::string>& crops, Callback<bool> answered) {
    if (auto* dialog = DialogSystem::Get<DialogWarning>())
        dialog->Activate(crops, std::move(answered));
    else if (answered)
        answered(true);
}

template Component& AddNamed<DialogWarning>(Object&);
