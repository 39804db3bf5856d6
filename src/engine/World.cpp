#include "engine/World.h"

#include <algorithm>
#include <atomic>
#include <thread>

#include "base/Clock.h"
#include "base/Fault.h"
#include "base/Log.h"
#include "engine/Moments.h"
#include "engine/Routine.h"
#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/WorldState.h"

inline namespace Engine {

float Time::Scale = 1;

namespace {
struct FrameTime {
    double now = 0, unscaledNow = 0;
    float delta = 0, unscaledDelta = 0;
    int frame = 0;
    float sinceHalfRate = 0;
    bool isHalfRate = false;
} frameTime;
}  // namespace

double Time::Now() { return frameTime.now; }
float Time::Delta() { return frameTime.delta; }
double Time::UnscaledNow() { return frameTime.unscaledNow; }
float Time::UnscaledDelta() { return frameTime.unscaledDelta; }
double Time::RealNow() { return ClockSeconds(); }
int Time::FrameCount() { return frameTime.frame; }
bool Time::IsHalfRateFrame() { return frameTime.isHalfRate; }

WorldState& WorldState::The() {
    static WorldState* state = new WorldState;
    return *state;
}

// ---- the frame -----------------------------------------------------------------------------

void WorldState::RunStarts() {
    // Start may add components. They start in the same frame.
    for (std::size_t i = 0; i < starts.size(); ++i) {
        Component* component = starts[i];
        if (!component) continue;
        component->_startIndex = -1;
        if (component->_started || !component->_running) continue;
        component->_started = true;
        Guarded(component->Host().Name, [&] { component->Start(); });
    }
    starts.clear();
}

void WorldState::RunUpdates(std::vector<Component*>& list, void (Component::*step)()) {
    for (std::size_t i = 0, count = list.size(); i < count; ++i) {
        Component* component = list[i];
        if (!component || !component->_started) continue;
        try {
            (component->*step)();
        } catch (const std::exception& error) {
            LogCaught(component->Host().Name, error);
        }
    }
}

void WorldState::CloseGaps(std::vector<Component*>& list, int Component::* index) {
    if (!gaps) return;
    std::size_t kept = 0;
    for (Component* component : list)
        if (component) list[kept] = component, component->*index = int(kept++);
    list.resize(kept);
}

void WorldState::RunCalls() {
    if (calls.empty()) return;
    std::vector<Delayed*> due;
    for (auto& call : calls)
        if (!call->over && call->due <= frameTime.now) due.push_back(call.get());
    std::stable_sort(due.begin(), due.end(), [](auto* a, auto* b) { return a->due < b->due; });
    for (Delayed* call : due) {
        if (call->over) continue;
        call->over = true;
        Guarded(call->name, call->call);
    }
    std::erase_if(calls, [](auto& call) { return call->over; });
}

void WorldState::DestroyDoomed() {
    while (!doomedObjects.empty() || !doomedComponents.empty()) {
        auto components = std::move(doomedComponents);
        auto objects = std::move(doomedObjects);
        doomedComponents.clear();
        doomedObjects.clear();
        for (auto& component : components)
            if (component) EndComponent(*component);
        for (auto& object : objects)
            if (object) object->DestroyNow();
    }
}

void WorldState::EndComponent(Component& component) {
    component.SetRunning(false);
    Guarded("OnDestroy", [&] { component.OnDestroy(); });
    component.EndBonds();
    auto& all = component.Host()._components;
    auto at = std::find_if(all.begin(), all.end(), [&](auto& other) { return other.get() == &component; });
    auto last = std::move(*at);
    all.erase(at);
}

void World::Frame(float seconds, const std::function<void()>& draw) {
    auto& state = WorldState::The();
    ++frameTime.frame;
    frameTime.unscaledDelta = seconds;
    frameTime.delta = seconds * Time::Scale;
    frameTime.unscaledNow += frameTime.unscaledDelta;
    frameTime.now += frameTime.delta;
    frameTime.sinceHalfRate += frameTime.delta;
    frameTime.isHalfRate = frameTime.sinceHalfRate >= Time::kHalfRateSeconds;
    if (frameTime.isHalfRate) frameTime.sinceHalfRate = 0;

    state.RunStarts();
    state.RunUpdates(state.updates, &Component::Update);
    Routines::Step(false);
    state.RunCalls();
    Tweens::Step(frameTime.delta);
    state.RunUpdates(state.lateUpdates, &Component::LateUpdate);
    if (draw) Guarded("draw", draw);
    Routines::Step(true);
    state.DestroyDoomed();
    Scenes::Step();
    state.CloseGaps(state.updates, &Component::_updateIndex);
    state.CloseGaps(state.lateUpdates, &Component::_lateIndex);
    state.gaps = false;
}

const std::vector<Object*>& World::Roots() { return WorldState::The().roots; }

void World::ClearScene() {
    auto& state = WorldState::The();
    for (std::size_t i = state.roots.size(); i-- > 0;)
        if (i < state.roots.size() && !state.roots[i]->_kept) state.roots[i]->DestroyNow();
    state.DestroyDoomed();
}

void World::Clear() {
    auto& state = WorldState::The();
    ClearScene();
    while (!state.roots.empty()) state.roots.back()->DestroyNow();
    state.DestroyDoomed();
    state.starts.clear();
    state.calls.clear();
    state.updates.clear();
    state.lateUpdates.clear();
    Routines::Clear();
    Tweens::KillAll();
    Scenes::Clear();
    Time::Scale = 1;
}

// ---- templates and pools ---------------------------------------------------------------------

Assembly::Assembly() { ++WorldState::The().assemblies; }

Assembly::~Assembly() {
    auto& state = WorldState::The();
    if (--state.assemblies > 0) return;
    auto asleep = std::move(state.asleep);
    state.asleep.clear();
    for (auto& component : asleep)
        if (component && !component->_awake) {
            component->_awake = true;
            Guarded(component->Host().Name, [&] { component->Awake(); });
        }
    for (auto& component : asleep)
        if (component && component->_enabled && component->Host().Active()) component->SetRunning(true);
}

struct ObjectPool::Store {
    Ref<Object> home;
};

ObjectPool::ObjectPool(std::function<Object*()> make, int prefill) : _make(std::move(make)), _store(new Store) {
    Object& home = Object::Make("pool");
    home.SetActive(false);
    _store->home = home;
    for (int i = 0; i < prefill; ++i)
        if (Object* made = _make()) Return(*made);
}

ObjectPool::~ObjectPool() {
    if (_store->home) _store->home->Destroy();
}

bool ObjectPool::IsValid() const { return bool(_store->home); }

Object& ObjectPool::Take(Object* parent) {
    Object* object = nullptr;
    if (IsValid() && !_free.empty()) {
        object = _free.back();
        _free.pop_back();
    } else {
        object = _make();
        Assert(object, "the function of a pool returns an object");
    }
    object->SetParent(parent);
    object->SetActive(true);
    return *object;
}

void ObjectPool::Return(Object& object) {
    if (!IsValid()) return object.Destroy();
    object.SetActive(false);
    object.SetParent(_store->home.Get());
    _free.push_back(&object);
}

// ---- scenes ------------------------------------------------------------------------------------

namespace {
struct Loading {
    std::string name;
    std::shared_ptr<SceneLoad> load;
    std::shared_ptr<std::atomic<float>> share = std::make_shared<std::atomic<float>>(0.f);
    std::shared_ptr<std::atomic<bool>> ready = std::make_shared<std::atomic<bool>>(false);
    std::thread worker;
    RealWork work;
};
struct SceneState {
    std::vector<SceneType> types;
    std::string active;
    std::vector<std::unique_ptr<Loading>> loading;
} scenes;

const SceneType& Type(const std::string& name) {
    for (auto& type : scenes.types)
        if (type.Name == name) return type;
    ThrowFault("no scene is called '" + name + "'");
}
}  // namespace

void Scenes::Define(SceneType type) {
    std::erase_if(scenes.types, [&](auto& old) { return old.Name == type.Name; });
    scenes.types.push_back(std::move(type));
}

const std::string& Scenes::ActiveName() { return scenes.active; }
void Scenes::Load(const std::string& name) { LoadInBackground(name); }

std::shared_ptr<SceneLoad> Scenes::LoadInBackground(const std::string& name, bool allowActivation) {
    const SceneType& type = Type(name);
    auto loading = std::make_unique<Loading>();
    loading->name = name;
    loading->load = std::make_shared<SceneLoad>();
    loading->load->AllowActivation = allowActivation;
    if (type.Prepare) {
        loading->worker = std::thread([prepare = type.Prepare, share = loading->share, ready = loading->ready] {
            Guarded("scene load", [&] { prepare([share](float done) { *share = done; }); });
            *ready = true;
        });
    } else {
        *loading->ready = true;
    }
    auto load = loading->load;
    scenes.loading.push_back(std::move(loading));
    return load;
}

void Scenes::Step() {
    for (std::size_t i = 0; i < scenes.loading.size(); ++i) {
        Loading& loading = *scenes.loading[i];
        loading.load->Progress = *loading.ready ? 0.9f : std::min(0.9f, *loading.share * 0.9f);
        if (!*loading.ready || !loading.load->AllowActivation) continue;
        auto done = std::move(scenes.loading[i]);
        scenes.loading.erase(scenes.loading.begin() + long(i));
        if (done->worker.joinable()) done->worker.join();
        World::ClearScene();
        scenes.active = done->name;
        Guarded("scene " + done->name, [&] { Type(done->name).Build(); });
        done->load->Progress = 1;
        done->load->IsDone = true;
        std::string moment = done->name;
        for (char& letter : moment) letter = char(std::tolower(letter));
        Moments::Reached(moment);
        return;  // only one change of the scene in a frame
    }
}

void Scenes::Clear() {
    for (auto& loading : scenes.loading)
        if (loading->worker.joinable()) loading->worker.join();
    scenes = {};
}

}  // namespace Engine
