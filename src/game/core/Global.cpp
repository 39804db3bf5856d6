#include "game/core/Global.h"

#include "base/Format.h"
#include "engine/App.h"
#include "engine/Input.h"
#include "engine/Tween.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/LocalServer.h"
#include "game/core/ProjectData.h"
#include "game/core/events/AppEvents.h"
#include "records/Player.h"

template class Singleton<Global>;

Global::Global()
    : GameClock(static_cast<Session&>(*this)),
      Purse(static_cast<Session&>(*this)),
      KindLists(static_cast<Session&>(*this)),
      CodeMeter(_logger) {}
Global::~Global() = default;

void Global::Init() {
    ProjectData::Instance().Init();
    EventManager::Instance()->Init();
    InpPlatform = Input::HasTouch() ? InputPlatform::Multitouch : InputPlatform::Mouse;
    if (_initialize)
        ReInit();
    else
        FirstInit();
}

void Global::FirstInit() {
    if (!LocalServer::Starting) DebugX::Log("Connect URI: " + ServerAPIURL());
    App::Focused.Listen(*this, [](bool focused) {
        if (focused) EventManager::TriggerEvent(E_ApplicationOnFocus{});
    });
    App::Paused.Listen(*this, [this](bool paused) {
        if (!paused && IsLoggedIn && IsAuth) EventManager::TriggerEvent(E_ApplicationOnFocus{});
    });
    App::FrameBegins.Listen(*this, [this] { UpdateInputPlatform(); });
    App::SetFrameRate(50);
    Host().Name = "Global";
    _initialize = true;
}

void Global::ReInit() {
    ClearSession();
    IsNeedReset = IsFriendFarm = false;
    if (FullData && MyProfile) FullData->Player = MyProfile;  // ends a visit
    MyProfile = FriendProfile = nullptr;
    LeftHomeAt.reset();
    Tweens::KillAll();
    EventManager::RemoveAll();
    Empty();
    DataStoreManager::Instance().DataCleared = false;
}

// While fingers are on the screen, movements of the mouse don't count. Fingers on a touchpad count as a mouse.
void Global::UpdateInputPlatform() {
    if (!Input::Touches().empty() && Input::HasTouch())
        InpPlatform = InputPlatform::Multitouch;
    else if (const Pointer* mouse = Input::Find(Pointer::kMouse); mouse && (mouse->Pressed || !(mouse->Delta == Vec2{})))
        InpPlatform = InputPlatform::Mouse;
}

void Global::Update() { DataStoreManager::Instance().Tick(); }

void Global::LogInpPlatform() const {
    constexpr const char* kNames[] = {"Mouse", "Touch", "Multitouch", "WebMultitouch"};
    DebugX::Log(Format("<b><color=green>Input method</color>: {0}</b>", kNames[int(InpPlatform)]));
}

void Global::ReleaseOnDestroy() {
    DataStoreManager::Instance().DataSave(true);
    DataStoreManager::Instance().OptionsSave();
    Singleton::ReleaseOnDestroy();
}
