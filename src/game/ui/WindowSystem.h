#pragma once

#include <initializer_list>
#include <string_view>
#include <vector>

#include "game/core/Singleton.h"
#include "game/ui/BaseWindow.h"

// The order of the canvases of the farm scene.
struct CanvasOrder {
    static constexpr int kMain = 100, kPanels = 200, kDialogs = 300, kDialogsTop = 400, kPanelsTop = 500, kCursor = 600;
};

// The base class of DialogSystem and PanelSystem. Windows are created once; the open ones are kept in their order.
class WindowSystem {
 public:
    using Keep = std::initializer_list<std::string_view>;

    virtual ~WindowSystem() = default;
    // Creates the window, hidden, when it doesn't exist yet. Returns null and logs a warning when there is no such window.
    BaseWindow* GetWindow(std::string_view name);
    BaseWindow* FindMade(std::string_view name) const;
    void OpenWindow(std::string_view name, Callback<> shown);
    void CloseWindow(std::string_view name, Callback<> hidden, bool silent);
    void CloseWindows(bool silent, Keep keep);
    void CloseLastWindow(bool silent);
    const std::vector<Ref<BaseWindow>>& Made() const { return _made; }
    const std::vector<Ref<BaseWindow>>& Showed() const { return _showed; }

    void Sort();  // by group, then by time of opening: the order in which they are drawn
    void AddToShowed(BaseWindow& window);
    virtual int CountOpened() const = 0;
    virtual void Raise(BaseWindow& window, bool opened) = 0;  // raises the event

 protected:
    virtual const char* Kind() const = 0;
    virtual bool SortsOnOpen() const = 0;
    virtual bool Takes(const BaseWindow& window) const = 0;  // whether it is a dialog, or a panel
    void MakeContainers(const char* name, int order, int topOrder);
    void ShadeOnce();  // keeps one dark background, however many windows are open
    void Purge();      // forgets those that are closed or closing
    void CloseOne(BaseWindow& window, Callback<> hidden, bool silent);

    std::vector<Ref<BaseWindow>> _made, _showed;

 private:
    BaseWindow* FindOrMake(std::string_view name, bool& fresh);
    Ref<Object> _container, _containerMax;
};

// The same calls by class or by name. Outside the farm scene they find nothing and do nothing.
template <class Self, class Kind_>
class WindowSystemOf : public Sceneton<Self>, public WindowSystem {
 public:
    static Self* Here() { return Scenes::ActiveName() == "Main" ? Sceneton<Self>::Instance() : Sceneton<Self>::Existing(); }

    template <class T>
    static T* Get() {
        return dynamic_cast<T*>(Get(TypeName<T>()));
    }
    template <class T>
    static bool Has() {
        return Has(TypeName<T>());
    }
    template <class T>
    static void Open(Callback<> shown = {}) {
        Open(TypeName<T>(), std::move(shown));
    }
    template <class T>
    static void Close(Callback<> hidden = {}, bool silent = false) {
        Close(TypeName<T>(), std::move(hidden), silent);
    }

    static Kind_* Get(std::string_view name) { return Here() ? static_cast<Kind_*>(Here()->GetWindow(name)) : nullptr; }
    static bool Has(std::string_view name) { return Here() && Here()->FindMade(name); }
    static bool IsOpen(std::string_view name) {
        BaseWindow* window = Here() ? Here()->FindMade(name) : nullptr;
        return window && window->IsOpen();
    }
    static void Open(std::string_view name, Callback<> shown = {}) {
        if (Here()) Here()->OpenWindow(name, std::move(shown));
    }
    static void Close(std::string_view name, Callback<> hidden = {}, bool silent = false) {
        if (Here()) Here()->CloseWindow(name, std::move(hidden), silent);
    }
    static void CloseAll(bool silent = false, WindowSystem::Keep keep = {}) {
        if (Here()) Here()->CloseWindows(silent, keep);
    }
    static void CloseLast(bool silent = false) {
        if (Here()) Here()->CloseLastWindow(silent);
    }
    static int OpenedCount() { return Here() ? Here()->CountOpened() : 0; }

 protected:
    WindowSystemOf() { this->OwnerSceneName = "Main"; }
    bool Takes(const BaseWindow& window) const override { return dynamic_cast<const Kind_*>(&window); }
    void AwakeSceneton() override { _made.clear(), _showed.clear(); }
};

// For dialogs and panels alike.
bool OpenWindow(std::string_view name);  // false when there is no such window, or no farm scene
bool IsWindowOpen(std::string_view name);
Object* FindWidget(std::string_view window, std::string_view widget);
