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
    Signal<> OnApplicationTryExit;  // the back key found nothing to close

    // Shows one after the other while the farm is at rest and nothing else is to be seen (Stage). `activate` fills and opens the
    // dialog when its turn has come; without it the dialog just opens. The order of the window table goes before the one given
    // here; lower ones come first.
    static void ToQueue(std::string_view name, std::function<void(Dialog&)> activate = {}, int order = 0);
    template <class T>
    static void ToQueue(std::function<void(T&)> activate = {}, int order = 0) {
        std::function<void(Dialog&)> call;
        if (activate) call = [activate = std::move(activate)](Dialog& dialog) { activate(static_cast<T&>(dialog)); };
        ToQueue(TypeName<T>(), std::move(call), order);
    }
    static bool IsQueued(std::string_view name);
    static inline std::function<bool()> IsFarmAtRest, IsPlayerLed;  // set by the farm's scene
    void StartUpdateQueue();                                        // counts the head's delay anew
    std::size_t Queued() const { return _dialogQueue.size(); }

    static void BackCloseLast();       // the back key
    static int OpenedCountWoNotify();  // without those that only tell something
    static bool IsTalking();           // somebody speaks to the player: what could peep out behind him steps back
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
    const DialogQueue* Next() const;  // null: all of them wait
    void UpdateQueue();

    std::vector<DialogQueue> _dialogQueue;
    int _lastNumber = 0;
    double _closedAt = -1;  // the last window; below 0: none yet
    double _begun = 0;
};

extern template class Sceneton<DialogSystem>;
