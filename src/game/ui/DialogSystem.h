#pragma once

#include "game/ui/Dialog.h"
#include "game/ui/WindowSystem.h"

// All dialogs of the farm scene:
//
//     DialogSystem::Open("DialogShop");
//     DialogSystem::Get<DialogConfirm>()->Activate(...);
//     DialogSystem::ToQueue<DialogSale>([sale](DialogSale& dialog) { dialog.Activate(sale); });
class DialogSystem final : public WindowSystemOf<DialogSystem, Dialog> {
 public:
    Signal<Dialog&> OnDialogOpen, OnDialogClose;
    Signal<> OnApplicationTryExit;  // the back key was pressed, but there was nothing to close

    // Opens one dialog after the other, when the farm is at rest and nothing else is to be seen (Stage). `activate` fills and
    // opens the dialog when its turn has come; without it the dialog just opens. Lower orders come first. An order in the
    // window table counts more than the one given here.
    static void ToQueue(std::string_view name, std::function<void(Dialog&)> activate = {}, int order = 0);
    template <class T>
    static void ToQueue(std::function<void(T&)> activate = {}, int order = 0) {
        std::function<void(Dialog&)> call;
        if (activate) call = [activate = std::move(activate)](Dialog& dialog) { activate(static_cast<T&>(dialog)); };
        ToQueue(TypeName<T>(), std::move(call), order);
    }
    static bool IsQueued(std::string_view name);
    static inline std::function<bool()> IsFarmAtRest, IsPlayerLed;  // set by the farm's scene
    void StartUpdateQueue();                                        // restarts the delay of the first window in the queue
    std::size_t Queued() const { return _dialogQueue.size(); }

    static void BackCloseLast();       // called for the back key
    static int OpenedCountWoNotify();  // without those that only notify (WindowRow::Notifies)
    static bool IsTalking();           // a person talks to the player; signs of the main screen behind them are hidden
    int CountOpened() const override;
    void Raise(BaseWindow& window, bool opened) override;

    void Awake() override;

 protected:
    const char* Kind() const override { return "Dialog"; }
    bool SortsOnOpen() const override { return true; }

 private:
    struct DialogQueue {
        Ref<::Dialog> Dialog;
        std::function<void(::Dialog&)> Activate;
        std::int64_t Order;
        float Delay;  // seconds from the restart of the queue
        int Number;
    };
    int Count(bool alsoNotifying) const;
    const DialogQueue* Next() const;  // null: all of them have to wait
    void UpdateQueue();

    std::vector<DialogQueue> _dialogQueue;
    int _lastNumber = 0;
    double _closedAt = -1;  // when the last window has closed; below 0: none yet
    double _begun = 0;
};

extern template class Sceneton<DialogSystem>;
