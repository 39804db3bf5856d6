#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/Callback.h"
#include "game/ui/WindowTable.h"

class WindowAnimator;

// What dialogs and panels have in common. A window is made once from the template of its name and from then on shown and hidden.
class BaseWindow : public Component {
 public:
    Signal<> OnStartShow, OnStartHide, OnShow, OnHide;
    double ShowTime = 0;  // real time of the last opening
    int Openings = 0;     // counts how often the player was led here, also while it was open

    const std::string& Name() const { return Host().Tag; }
    const WindowRow& Row() const { return *_row; }
    int Group() const { return _group; }
    bool IsOpenProcessing() const { return _opening; }
    bool IsCloseProcessing() const { return _closing; }
    bool IsProcessing() const { return _opening || _closing; }
    bool IsOpen() const { return !IsProcessing() && Host().ActiveSelf(); }
    bool IsClose() const { return !IsProcessing() && !Host().ActiveSelf(); }
    float AnimationTime();  // seconds

    // The callback comes at the end of the animation.
    virtual void Show(Callback<> shown = {});
    virtual void Hide(Callback<> hidden = {});
    void SilentHide();  // at once; no callback, no event

    // ---- its widgets by name
    Object& Need(std::string_view name) const { return Host().Need(name); }
    template <class T>
    T& Need(std::string_view name) const {
        return Host().Need<T>(name);
    }
    void OnClick(std::string_view button, std::function<void()> call);
    void SetText(std::string_view label, std::string_view text) { TextOf(label).SetText(text); }
    void SetText(std::string_view label, std::function<std::string()> tell) { TextOf(label).SetText(std::move(tell)); }
    void SetTextOrKey(std::string_view label, std::string_view textOrKey);  // never for what players wrote
    void SetKey(std::string_view label, std::string_view key, Texts::Values values = {}) {
        TextOf(label).SetKey(key, std::move(values));
    }
    void SetSprite(std::string_view image, std::string_view id) { Need<Image>(image).SetSprite(id); }
    void SetActive(std::string_view object, bool active) { Need(object).SetActive(active); }
    Label& TextOf(std::string_view name) const;  // of the label, or of the button's label

    // What moves under a finger gets the tap that was meant for something else, so it waits until the hand rests. Of the calls by
    // one name the last one counts.
    static bool HandRests();
    void AtRest(std::string_view name, std::function<void()> call);

    // For the systems only.
    void Setup(const WindowRow& row);

 protected:
    virtual const char* Kind() const = 0;  // "Dialog", "Panel": for the log
    virtual const char* AnimationTimeConst() const = 0;
    virtual void Opened() = 0;  // tells the game
    virtual void Closed() = 0;
    virtual void SilentlyHidden() = 0;

    int _group = 20;  // a class may set another one when it wakes
    float _animationTime = -1;

 private:
    void OnShowInvoke();
    void OnHideInvoke();
    void SetClosing(bool closing);                // its buttons then do nothing any more
    void Run(const char* what, Callback<> call);  // its own copy: the call may ask for the next one

    const WindowRow* _row = nullptr;
    Ref<WindowAnimator> _animator;
    bool _opening = false, _closing = false;
    Callback<> _onShown, _onHidden;
};

// The call, but only while the player has neither left the window nor come back to it for something else: for what closes a
// window or opens another one when an answer has come.
//
//     Tend(request, {}, StillOpen(this, [this] { Close(); }));
struct SameOpening {
    Ref<BaseWindow> window;
    int opening;
    explicit operator bool() const {
        return window && window->Openings == opening && !window->IsClose() && !window->IsCloseProcessing();
    }
};
template <class F>
CallWhile<SameOpening, F> StillOpen(BaseWindow* window, F call) {
    return {{window, window->Openings}, std::move(call)};
}
