#include "game/core/DeveloperOverlays.h"

#include <algorithm>
#include <cmath>
#include <mutex>

#include "base/Format.h"
#include "base/Log.h"
#include "base/MathUtils.h"
#include "engine/App.h"
#include "engine/Time.h"
#include "engine/draw/TextLayout.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/Global.h"
#include "game/core/events/AppEvents.h"
#include "records/Player.h"

namespace {

constexpr std::size_t kConsoleLines = 14, kLineLetters = 140;
std::mutex consoleLock;  // lines come from any thread

// Creates a text in a corner of the screen, on a canvas above all others.
Object& MakeCorner(const char* name, Vec2 anchor, Vec2 size, float font) {
    Canvas& canvas = Canvas::Make(name, 1000);
    canvas.Host().KeepAcrossScenes();
    RectTransform& rect = RectTransform::Make("Text", &canvas.Host());
    rect.Set(anchor, anchor, anchor, {0, 0}, size);
    Label& label = rect.Host().Add<Label>();
    TextStyle style;
    style.Size = font;
    style.AlignX = anchor.x;
    style.AlignY = anchor.y;
    style.Colors.Outline = {0, 0, 0, 1};
    label.SetStyle(style);
    return canvas.Host();
}

}  // namespace

void DeveloperOverlay::InitAll() {
    Global& global = *Global::Instance();
    if (!global.FpsMonitor) global.FpsMonitor = MakeCorner("FpsMonitor", {0, 1}, {260, 40}, 18).Add<FpsMonitorInit>();
    if (!global.DebugConsole) global.DebugConsole = MakeCorner("DebugConsole", {0, 0}, {1000, 330}, 14).Add<DebugConsoleInit>();
    for (DeveloperOverlay* overlay :
         {static_cast<DeveloperOverlay*>(global.FpsMonitor.Get()), static_cast<DeveloperOverlay*>(global.DebugConsole.Get())}) {
        EventManager::AddListener<E_ServerAuthOK, &DeveloperOverlay::UpdateVisibility>(overlay);
        overlay->UpdateVisibility();
    }
}

void DeveloperOverlay::UpdateVisibility() {
    const auto player = Session::Mine();
    Host().SetActive((player && player->IsDeveloper) || IsSwitchedOn());
}

// ---- frames ----------------------------------------------------------------------------------------

void FpsMonitorInit::Awake() {
    _timer.Add<&FpsMonitorInit::Write>(this);
    _timer.Start();
}
bool FpsMonitorInit::IsSwitchedOn() const { return DataStoreManager::Instance().Options().ShowFpsMonitor; }

void FpsMonitorInit::Update() {
    ++_frames;
    _longest = std::max(_longest, Time::UnscaledDelta());
    _timer.Tick();
}

void FpsMonitorInit::Write() {
    GetInChildren<Label>()->SetText(Format("{0} fps  {1} ms", _frames, int(_longest * 1000)));
    _frames = 0;
    _longest = 0;
}

// ---- log ----------------------------------------------------------------------------------------------

bool DebugConsoleInit::IsSwitchedOn() const { return DataStoreManager::Instance().Options().ShowDebugConsole; }

void DebugConsoleInit::Awake() {
    _sink = AddLogSink([this](LogLevel, std::string_view line) {
        // A cut tag would show as text, and a tag without its end would colour all lines below. So long lines lose their tags.
        const bool fits = line.size() <= kLineLetters;
        std::string shown = fits ? std::string(line) : WithoutTags(line.substr(0, 2 * kLineLetters)).substr(0, kLineLetters);
        std::lock_guard guard(consoleLock);
        _lines.push_back(std::move(shown));
        if (_lines.size() > kConsoleLines) _lines.pop_front();
        _changed = true;
    });
}

void DebugConsoleInit::OnDestroy() { RemoveLogSink(_sink); }

void DebugConsoleInit::Update() {
    std::string text;
    {
        std::lock_guard guard(consoleLock);
        if (!_changed) return;
        _changed = false;
        for (const std::string& line : _lines) text += line + "\n";
    }
    GetInChildren<Label>()->SetText(text);
}

// ---- screen ---------------------------------------------------------------------------------------------

void CameraScreenInfo::Start() {
    auto later = [this] {
        CancelInvoke("print");
        Invoke("print", 0.5f, [this] { InitAndPrint(); });
    };
    App::Resized.Listen(*this, later);
    later();
}

void CameraScreenInfo::InitAndPrint() {
    const double width = App::Width(), height = App::Height(), dpi = App::Dpi();
    DebugX::Log(
        Format("<b><color=green>(Screen info)</color> Resolution (<color=lightblue>{0}x{1}</color>)  Dpi: "
               "<color=lightblue>{2}</color>  Aspect: "
               "<color=lightblue>{3}</color>  Screen physical: <color=lightblue>{4}</color> inches</b>",
               App::Width(), App::Height(), dpi, MathUtils::TrueMathRound(width / height, 3),
               dpi > 0 ? MathUtils::TrueMathRound(std::hypot(width, height) / dpi, 1) : 0));
    EventManager::TriggerEvent(E_CameraScreenResolutionUpdate{});
}
