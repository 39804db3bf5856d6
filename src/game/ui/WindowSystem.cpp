#include "game/ui/WindowSystem.h"

#include <utility>

#include "base/Lookup.h"
#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Templates.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"

const WindowRow* FindWindowRow(std::string_view name) {
    for (const WindowRow& row : WindowRows())
        if (row.Name == name) return &row;
    return nullptr;
}

void WindowSystem::MakeContainers(const char* name, int order, int topOrder) {
    _container = &Canvas::Make(name, order).Host();
    _containerMax = &Canvas::Make(std::string(name) + "Top", topOrder).Host();
}

BaseWindow* WindowSystem::FindMade(std::string_view name) const {
    for (auto& window : _made)
        if (window && window->Name() == name) return window.Get();
    return nullptr;
}

BaseWindow* WindowSystem::FindOrMake(std::string_view name, bool& fresh) {
    if (BaseWindow* made = FindMade(name)) return made;
    const WindowRow* row = FindWindowRow(name);
    Object* object = row && Templates::Has(name) ? Templates::Make(name, _container.Get()) : nullptr;
    if (object) object->SetActive(false);  // OnEnable is called by Show, not when the window is created
    BaseWindow* window = object ? dynamic_cast<BaseWindow*>(&row->Add(*object)) : nullptr;
    if (!window || !Takes(*window)) {
        LogLine(LogLevel::Warning, std::string(Kind()) + " component \"" + std::string(name) + "\" not found on its template");
        if (object) object->Destroy();
        return nullptr;
    }
    window->Setup(*row);
    window->OnStartShow.Listen(*window, [this] { ShadeOnce(); });
    window->OnStartHide.Listen(*window, [this] { ShadeOnce(); });
    if (window->Group() == 255) object->SetParent(_containerMax.Get());
    _made.emplace_back(window);
    fresh = true;
    return window;
}

BaseWindow* WindowSystem::GetWindow(std::string_view name) {
    bool fresh = false;
    BaseWindow* window = FindOrMake(name, fresh);
    if (window && fresh) window->SilentHide();
    return window;
}

void WindowSystem::Purge() {
    std::erase_if(_showed, [](auto& window) { return !window || window->IsClose() || window->IsCloseProcessing(); });
}

void WindowSystem::AddToShowed(BaseWindow& window) {
    if (!Contains(_showed, &window)) _showed.emplace_back(window);
}

void WindowSystem::Sort() {
    std::erase_if(_showed, [](auto& window) { return !window; });
    std::stable_sort(_showed.begin(), _showed.end(), [](auto& a, auto& b) {
        return a->Group() != b->Group() ? a->Group() < b->Group() : a->ShowTime < b->ShowTime;
    });
    for (auto& window : _showed)
        if (window->Group() != 255) window->Host().SetAsLastSibling();
}

// Only the topmost window has a dark background ("Bg"). That of the window below fades out when another one opens above it, and
// in again when that one closes.
void WindowSystem::ShadeOnce() {
    float wanted = 1;
    for (auto window = _showed.rbegin(); window != _showed.rend(); ++window) {
        if (!*window || (*window)->IsClose() || (*window)->IsCloseProcessing()) continue;
        for (const Object* part : (*window)->Host().Children()) {
            Image* shade = part->Name == "Bg" ? part->Get<Image>() : nullptr;
            if (!shade) continue;
            const float alpha = std::exchange(wanted, 0.f);
            Tweens::Kill(*shade);
            if ((*window)->IsOpenProcessing())
                shade->SetAlpha(alpha);
            else if (shade->Tint.a != alpha)
                ValueTo(*shade, shade->Tint.a, alpha, (*window)->AnimationTime(), [shade](float now) { shade->SetAlpha(now); });
        }
    }
}

void WindowSystem::OpenWindow(std::string_view name, Callback<> shown) {
    bool fresh = false;
    BaseWindow* window = FindOrMake(name, fresh);
    if (!window) return;
    ++window->Openings;
    Purge();
    if (window->Group() == 255) window->Host().SetAsLastSibling();
    if (Contains(_showed, window)) return;
    _showed.emplace_back(window);
    window->ShowTime = Time::RealNow();
    if (SortsOnOpen()) Sort();
    bool news = !window->IsOpen() && !window->IsOpenProcessing();
    window->Show([this, window = Ref(window), news, shown = std::move(shown)] {
        if (news && window) Raise(*window, true);
        shown();
    });
}

void WindowSystem::CloseOne(BaseWindow& window, Callback<> hidden, bool silent) {
    bool news = !window.IsClose() && !window.IsCloseProcessing();
    if (silent) {
        window.SilentHide();
        ShadeOnce();
        if (news) Raise(window, false);
        return;
    }
    window.Hide([this, window = Ref(window), news, hidden = std::move(hidden)] {
        if (news && window) Raise(*window, false);
        hidden();
    });
}

void WindowSystem::CloseWindow(std::string_view name, Callback<> hidden, bool silent) {
    if (BaseWindow* window = FindMade(name)) CloseOne(*window, std::move(hidden), silent);
}

void WindowSystem::CloseWindows(bool silent, Keep keep) {
    if (CountOpened() == 0) return;
    for (auto& window : std::vector(_made))
        if (window && !window->Row().Spared && !Contains(keep, window->Name())) CloseOne(*window, {}, silent);
}

void WindowSystem::CloseLastWindow(bool silent) {
    if (!_showed.empty() && _showed.back()) CloseOne(*_showed.back(), {}, silent);
}

bool OpenWindow(std::string_view name) {
    if (!FindWindowRow(name) || !DialogSystem::Here() || !PanelSystem::Here()) return false;
    name.starts_with("Panel") ? PanelSystem::Open(name) : DialogSystem::Open(name);
    return DialogSystem::Has(name) || PanelSystem::Has(name);
}

bool IsWindowOpen(std::string_view name) { return DialogSystem::IsOpen(name) || PanelSystem::IsOpen(name); }

Object* FindWidget(std::string_view window, std::string_view widget) {
    BaseWindow* found = DialogSystem::Here() ? DialogSystem::Here()->FindMade(window) : nullptr;
    if (!found && PanelSystem::Here()) found = PanelSystem::Here()->FindMade(window);
    return found ? found->Host().Find(widget) : nullptr;
}
