#include "engine/Object.h"

#include <algorithm>

#include "base/Fault.h"
#include "base/Log.h"
#include "engine/Time.h"
#include "engine/WorldState.h"

inline namespace Engine {

// ---- components ------------------------------------------------------------------------------

Component::~Component() {
    if (_startIndex >= 0) WorldState::The().starts[std::size_t(_startIndex)] = nullptr;
}

void Component::SetRunning(bool running) {
    if (_running == running) return;
    _running = running;
    auto& state = WorldState::The();
    if (running) {
        if (!_started && _startIndex < 0) _startIndex = int(state.starts.size()), state.starts.push_back(this);
        if (_updates) _updateIndex = int(state.updates.size()), state.updates.push_back(this);
        if (_lateUpdates) _lateIndex = int(state.lateUpdates.size()), state.lateUpdates.push_back(this);
        Guarded(Host().Name, [&] { OnEnable(); });
    } else {
        if (_updateIndex >= 0) state.updates[std::size_t(_updateIndex)] = nullptr, _updateIndex = -1, state.gaps = true;
        if (_lateIndex >= 0) state.lateUpdates[std::size_t(_lateIndex)] = nullptr, _lateIndex = -1, state.gaps = true;
        Guarded(Host().Name, [&] { OnDisable(); });
    }
}

void Component::SetEnabled(bool enabled) {
    _enabled = enabled;
    if (_awake) SetRunning(enabled && Host().Active());
}

void Component::Destroy() {
    if (_doomed) return;
    _doomed = true;
    WorldState::The().doomedComponents.push_back(this);
}

void Component::Invoke(std::string_view name, float seconds, std::function<void()> call) {
    auto delayed = std::make_unique<Delayed>();
    delayed->name = name;
    delayed->due = Time::Now() + seconds;
    delayed->call = std::move(call);
    delayed->BindTo(*this);
    WorldState::The().calls.push_back(std::move(delayed));
}

void Component::CancelInvoke(std::string_view name) {
    for (auto& call : WorldState::The().calls)
        if (call->BoundTo() == this && call->name == name) call->over = true;
}

void Component::CancelInvokes() {
    for (auto& call : WorldState::The().calls)
        if (call->BoundTo() == this) call->over = true;
}

// ---- the object --------------------------------------------------------------------------------

Object& Object::Make(std::string name, Object* parent) {
    auto* object = new Object(std::move(name));
    object->_parent = parent;
    (parent ? parent->_children : WorldState::The().roots).push_back(object);
    object->_active = !parent || parent->_active;
    NotifyChildrenChanged(parent);
    return *object;
}

void Object::NotifyChildrenChanged(Object* parent) {
    if (!parent || parent->_ended) return;
    for (auto& component : parent->_components) component->OnChildrenChanged();
}

Object::~Object() {
    EndBonds();
    _components.clear();
    for (Object* child : _children) delete child;
}

void Object::Adopt(std::unique_ptr<Component> made, bool updates, bool lateUpdates) {
    Component& component = *made;
    component._host = this;
    component._updates = updates;
    component._lateUpdates = lateUpdates;
    _components.push_back(std::move(made));
    auto& state = WorldState::The();
    if (state.assemblies > 0) {
        state.asleep.push_back(&component);
        return;
    }
    component._awake = true;
    Guarded(Name, [&] { component.Awake(); });
    if (_active && component._enabled) component.SetRunning(true);
}

void Object::Detach() {
    auto& siblings = _parent ? _parent->_children : WorldState::The().roots;
    siblings.erase(std::find(siblings.begin(), siblings.end(), this));
    NotifyChildrenChanged(_parent);
}

void Object::SetParent(Object* parent, bool keepWorldPlace) {
    if (parent == _parent) return;
    for (Object* above = parent; above; above = above->_parent) Assert(above != this, "an object cannot stand below itself");
    Vec3 place = WorldPosition();
    Detach();
    _parent = parent;
    (parent ? parent->_children : WorldState::The().roots).push_back(this);
    if (parent) _kept = false;
    NotifyChildrenChanged(parent);
    MarkMoved();
    if (keepWorldPlace) SetWorldPosition(place);
    RefreshActive();
}

int Object::SiblingIndex() const {
    auto& siblings = _parent ? _parent->_children : WorldState::The().roots;
    return int(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Object::SetSiblingIndex(int index) {
    auto& siblings = _parent ? _parent->_children : WorldState::The().roots;
    int now = SiblingIndex(), then = std::clamp(index, 0, int(siblings.size()) - 1);
    if (now == then) return;
    auto first = siblings.begin();
    if (now < then)
        std::rotate(first + now, first + now + 1, first + then + 1);
    else
        std::rotate(first + then, first + now, first + now + 1);
    NotifyChildrenChanged(_parent);
    MarkMoved();
}

Object* Object::Find(std::string_view name) const {
    std::vector<const Object*> level{this}, next;
    while (!level.empty()) {
        for (const Object* object : level)
            for (Object* child : object->_children) {
                if (child->_doomed) continue;  // another one may have its name by now
                if (child->Name == name) return child;
                next.push_back(child);
            }
        level = std::move(next);
        next.clear();
    }
    return nullptr;
}

Object& Object::Need(std::string_view name) const {
    Object* found = Find(name);
    if (!found) ThrowFault("'" + Name + "' lacks '" + std::string(name) + "'");
    return *found;
}

void Object::LacksComponent(std::string_view child) const {
    ThrowFault("'" + std::string(child) + "' in '" + Name + "' lacks the component that is asked for");
}

void Object::KeepAcrossScenes() {
    SetParent(nullptr, true);
    _kept = true;
}

void Object::SetActive(bool active) {
    if (_activeSelf == active) return;
    _activeSelf = active;
    RefreshActive();
}

void Object::RefreshActive() {
    bool active = _activeSelf && (!_parent || _parent->_active);
    if (active == _active) return;
    _active = active;
    for (std::size_t i = 0; i < _components.size(); ++i) {
        Component& component = *_components[i];
        if (component._awake && component._enabled) component.SetRunning(active);
        if (_active != active) return;  // a callback has changed it back
    }
    for (std::size_t i = 0; i < _children.size();) {
        Object* child = _children[i];
        child->RefreshActive();
        if (i < _children.size() && _children[i] == child) ++i;
    }
}

// ---- place -----------------------------------------------------------------------------------------

void Object::MarkMoved() {
    if (_moved) return;
    _moved = true;
    for (auto& component : _components) component->OnMoved();
    for (Object* child : _children) child->MarkMoved();
}

void Object::SetPosition(Vec3 position) {
    if (position == _position) return;
    _position = position;
    MarkMoved();
}

void Object::SetTurn(float degrees) {
    if (degrees == _turn) return;
    _turn = degrees;
    MarkMoved();
}

void Object::SetScale(Vec2 scale) {
    if (scale == _scale) return;
    _scale = scale;
    MarkMoved();
}

const Affine& Object::ToWorld() const {
    if (_moved) {
        Affine own = Affine::Of(_position.xy(), _turn, _scale);
        _toWorld = _parent ? _parent->ToWorld() * own : own;
        _worldZ = (_parent ? _parent->_worldZ : 0) + _position.z;
        _moved = false;
    }
    return _toWorld;
}

float Object::WorldZ() const {
    ToWorld();
    return _worldZ;
}

Vec3 Object::WorldPosition() const {
    const Affine& world = ToWorld();
    return {world.x, world.y, _worldZ};
}

void Object::SetWorldPosition(Vec3 position) {
    if (!_parent) return SetPosition(position);
    Vec2 local = _parent->ToWorld().Inverse()(position.xy());
    SetPosition({local.x, local.y, position.z - _parent->WorldZ()});
}

// ---- the end -----------------------------------------------------------------------------------------

void Object::Destroy() {
    if (_doomed) return;
    _doomed = true;
    WorldState::The().doomedObjects.push_back(this);
}

void Object::End() {
    if (_ended) return;
    _ended = true;
    for (std::size_t i = 0; i < _components.size(); ++i) {
        Guarded(Name, [&] { _components[i]->OnDestroy(); });
        _components[i]->EndBonds();
    }
    for (std::size_t i = 0; i < _children.size(); ++i) _children[i]->End();
}

void Object::DestroyNow() {
    _doomed = true;
    SetActive(false);
    End();
    Detach();
    delete this;
}

void Object::DestroyChildren() {
    for (Object* child : _children) child->Destroy();
}

}  // namespace Engine
