#include <utility>

#include "engine/Routine.h"
#include "engine/Tween.h"
#include "game/core/DataStoreManager.h"
#include "game/ui/Dialog.h"
#include "game/ui/WindowClass.h"
#include "platform/AppReview.h"

// Asks the player to rate the game in the store. After a tap on the button it doesn't ask again.
class DialogRating final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonApply", [this] {
            if (_isWaiting) return;
            DataStoreManager::Remember([](auto& data) { data.ApplicationRating = true; });
            StartRoutine(*this, RequestReviewFlow());
        });
        OnClick("ButtonCancel", [this] { Close(); });
    }

    void Show(Callback<> shown) override {
        float delay = 0.25f;
        for (Object* star : Need("Stars").Children()) {
            ScaleTo(*star, 1, 0.15f).From({}).SetDelay(std::exchange(delay, delay + 0.1f));
        }
        Dialog::Show(std::move(shown));
    }

 private:
    Routine RequestReviewFlow() {
        SetWaiting(true);
        const auto requested = AppReview::Request();
        co_await Done(requested);
        if (requested->Success) {
            const auto shown = AppReview::Launch(*requested);
            co_await Done(shown);
            if (shown->Success) Close();
        }
        SetWaiting(false);
    }
    void SetWaiting(bool isWaiting) {
        _isWaiting = isWaiting;
        Need<Button>("ButtonApply").Interactable = !isWaiting;
        Need<UIEffect>("ButtonApply").Factor = isWaiting ? 1 : 0;
    }
    bool _isWaiting = false;
};

template Component& AddNamed<DialogRating>(Object&);
