#include "game/core/EventManager.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ProgressEvents.h"
#include "game/seasons/Seasons.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"
#include "records/static/Progress.h"

// Asks whether to give the season pass to a friend, before its window opens.
class DialogSeasonPassConfirm final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonCancel", [this] { Close(); });
        OnClick("ButtonOk", [this] {
            if (IsProcessing()) return;
            Close();
            SeasonUtils::DialogSeason_Open(SeasonUtils::DialogSeasonType::Pass);
        });
    }
    void OnEnable() override {
        EventManager::AddListener<E_SeasonTimerFinished, &DialogSeasonPassConfirm::End>(this, WhileShown);
    }
    void Activate(const Net::Static::SeasonData& season, std::int64_t secondsLeft) {
        SetText("Text", [name = "season." + season.Id + ".title", secondsLeft] {
            return LocalizeManager::Get("friends.seasonGift.confirm", {{"season", LocalizeManager::Get(name)},
                                                                       {"time", ProjectUtils::ParseTimeGood(secondsLeft)}});
        });
        SetSprite("Logo", "seasons/" + season.DesignId);
        Open();
    }

 private:
    void End() { Close(); }
};

void OpenSeasonPassConfirm(const Net::Static::SeasonData& season, std::int64_t secondsLeft) {
    if (auto* dialog = DialogSystem::Get<DialogSeasonPassConfirm>()) dialog->Activate(season, secondsLeft);
}

template Component& AddNamed<DialogSeasonPassConfirm>(Object&);
