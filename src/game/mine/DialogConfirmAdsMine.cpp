#include "engine/ui/Templates.h"
#include "game/core/GameFarm.h"
#include "game/core/ProjectUtils.h"
#include "game/mine/Mine.h"
#include "game/ui/DefaultElement.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"
#include "rules/Buffs.h"
#include "rules/Mine.h"

class DialogConfirmAdsMine final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonOK", [this] { Answer(true); });
        OnClick("ButtonCancel", [this] { Answer(false); });
    }
    bool CanBackClose() override { return Answer(false), false; }

    void Activate(Callback<bool> answer) {
        _answer = std::move(answer);
        SetKey("Strikes", "mine.attempts", {{"count", "+" + std::to_string(ProjectUtils::GetConstLong("advMineAttemptsInc"))}});
        SetKey("ButtonOK", BuffUtils::ExistPlayerAdsBuff(MyFarm()) ? "ui.take" : "ui.watch");
        const auto best = MineUtils::GetBestHidden(MyFarm());
        Object& row = Need("ViewContent");
        row.SetActive(!best.empty());
        SetActive("Hidden", !best.empty());
        row.DestroyChildren();
        for (const auto& reward : best) {
            auto* cell = Templates::Make("HiddenReward", &row)->Get<DefaultElement>();
            cell->SetGoToProduceProduct(false);
            cell->Init(reward);
        }
        Open();
    }

 private:
    void Answer(bool wanted) {
        if (IsProcessing()) return;
        Close();
        std::exchange(_answer, {})(wanted);
    }
    Callback<bool> _answer;
};

void ConfirmAdsMine(Callback<bool> answer) {
    if (auto* dialog = DialogSystem::Get<DialogConfirmAdsMine>())
        dialog->Activate(std::move(answer));
    else
        answer(false);
}

template Component& AddNamed<DialogConfirmAdsMine>(Object&);
