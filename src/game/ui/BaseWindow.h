#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/Callback.h"
#include "game/ui/WindowTable.h"

class WindowAnimator;

// The base class of dialogs and panels. A window is created once, from the template with its name. From then on it is only
// shown and hidden.
class BaseWindow : public Component {
 public:
    Signal<> OnStartShow, OnStartHide, OnShow, OnHide;
    double ShowTime = 0;  // real time of the last opening
    int Openings = 0;     // how often it was asked to open, also while it was open

    const std::string& Name() const { return Host().Tag; }
    const WindowRow& Row() const { return *_row; }
    int Group() const { return _group; }
    bool IsOpenProcessing() const { return _opening; }
    bool IsCloseProcessing() const { return _closing; }
    bool IsProcessing() const { return _opening || _closing; }
    bool IsOpen() const { return !IsProcessing() && Host().ActiveSelf(); }
    bool IsClose() const { return !IsProcessing() && !Host().ActiveSelf(); }
    float AnimationTime();  // seconds

    // The callback is called at the end of the animation.
    virtual void Show(Callback<> shown = {});
    virtual void Hide(Callback<> hidden = {});
    void SilentHide();  // at once, without callback or event

    // ---- its widgets by name
    Object& Need(std::string_view name) const { return Host().Need(name); }
    template <class T>
    T& Need(std::string_view name) const {
        return Host().Need<T>(name);
    }
    void OnClick(std::string_view button, std::function<void()> call);
    void SetText(std::string_view label, std::string_view text) { TextOf(label).SetText(text); }
    void SetText(std::string_view label, std::function<std::string()> tell) { TextOf(label).SetText(std::move(tell)); }
    void SetTextOrKey(std::string_view label, std::string_view textOrKey);  // not for text from players: it might be a key
    void SetKey(std::string_view label, std::string_view key, Texts::Values values = {}) {
        TextOf(label).SetKey(key, std::move(values));
    }
    void SetSprite(std::string_view image, std::string_view id) { Need<Image>(image).SetSprite(id); }
    void SetActive(std::string_view object, bool active) { Need(object).SetActive(active); }
    Label& TextOf(std::string_view name) const;  // the label of this name, or the one in the button of this name

    // A widget that moves under a finger gets a tap that was meant for another one. So AtRest waits with `call` until the
    // player has touched nothing for a second. A new call with the same name replaces the one that waits.
    static bool HandRests();
    void AtRest(std::string_view name, std::function<void()> call);

    // Only for DialogSystem and PanelSystem.
    void Setup(const WindowRow& row);

 protected:
    virtual const char* Kind() const = 0;  // "Dialog", "Panel": for the log
    virtual const char* AnimationTimeConst() const = 0;
    virtual void Opened() = 0;  // raises the event
    virtual void Closed() = 0;
    virtual void SilentlyHidden() = 0;

    int _group = 20;  // Awake may set another one, which counts more than the window table
    float _animationTime = -1;

 private:
    void OnShowInvoke();
    void OnHideInvoke();
    void SetClosing(bool closing);                // disables its buttons while it closes
    void Run(const char* what, Callback<> call);  // by value: the call may replace the stored callback

    const WindowRow* _row = nullptr;
    Ref<WindowAnimator> _animator;
    bool _opening = false, _closing = false;
    Callback<> _onShown, _onHidden;
};

// True while the window is open, and has not been opened again since.
struct SameOpening {
    Ref<BaseWindow> window;
    int opening;
    explicit operator bool() const {
        return window && window->Openings == opening && !window->IsClose() && !window->IsCloseProcessing();
    }
};
// Wraps a callback that closes a window or opens another one after a reply. It is dropped if the player has left this window
// meanwhile, or has opened it again for something else.
//
//     FriendUtils::GetFriends(StillOpen(this, [this] { Close(); }));
template <class F>
CallWhile<SameOpening, F> StillOpen(BaseWindow* window, F call) {
    return {{window, window->Openings}, std::move(call)};
}
