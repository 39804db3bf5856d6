#include "base/StringUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ProgressEvents.h"
#include "game/seasons/Seasons.h"
#include "game/shop/DialogBuyItem.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "rules/Tickets.h"

// Finishes a task of the season at once, for rubies or a ticket.
class DialogBuyTask final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonBuy", [this] { ButtonBuy_Click(); });
        OnClick("ButtonTicket", [this] {
            if (ProjectUtils::IsEnough(TicketUtils::TicketSeasonTask, 1)) Skip(true);
        });
    }

    void OnEnable() override { EventManager::AddListener<E_SeasonTimerFinished, &DialogBuyTask::End>(this, WhileShown); }

    void Activate(std::int64_t tid, std::int64_t rubies) {
        const auto& season = MyFarm().player.Season;
        const auto* task = season && !_waitResponse ? SeasonUtils::FindTask(*season, tid) : nullptr;
        const bool ticket = ProjectUtils::GetTotalConsumAmount(TicketUtils::TicketSeasonTask) > 0;
        if (!task || (!ticket && rubies <= 0) || !ProjectUtils::GetConstBool("seasonTaskSkipEnable")) return;
        _tid = tid;
        _price = {"ruby", rubies};
        SetKey("Text", "task." + task->TaskId, {{"need", StringUtils::PrettyBigNumber(task->Amount)}});
        SetActive("ButtonTicket", ticket);
        SetActive("ButtonBuy", rubies > 0);
        UIUtils::ShowPrice(Need("ButtonBuy"), _price);
        Open();
    }

 private:
    void End() { Close(); }
    void Skip(bool useTicket) {
        // Not while the window opens: after a double tap the player must see the price first.
        if (_waitResponse || IsProcessing()) return;
        _waitResponse = true;
        SeasonUtils::SkipTask(_tid, useTicket, Need("ButtonBuy").WorldPosition(), Alive(this, [this] {
                                  _waitResponse = false;
                                  Close();
                              }));
    }

    void ButtonBuy_Click() {
        if (_waitResponse || IsProcessing()) return;
        if (ProjectUtils::IsEnough(_price.Type, _price.Amount)) return Skip(false);
        using enum DialogBuyItem::ConfirmResult;
        DialogBuyItem::Ask(ProjectUtils::NeededConsumsArray({_price}),
                           Alive(this,
                                 [this](DialogBuyItem::ConfirmResult result, std::int64_t) {
                                     if (result == CANCEL_WITH_CLOSE) Close();
                                 }),
                           {}, this);
    }

    std::int64_t _tid = 0;
    Consum _price;
    bool _waitResponse = false;
};

void OpenBuyTask(std::int64_t tid, std::int64_t rubies) {
    if (auto* dialog = DialogSystem::Get<DialogBuyTask>()) dialog->Activate(tid, rubies);
}

template Component& AddNamed<DialogBuyTask>(Object&);
