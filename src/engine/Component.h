#pragma once

#include <functional>
#include <string_view>

#include "base/Owner.h"

inline namespace Engine {

class Object;

// A part of an object. Order of calls: Awake inside the call that adds it; OnEnable when it and its object are active;
// Start before its first frame; Update every frame; OnDisable; OnDestroy at the end of the frame in which it was destroyed.
// Only classes that override Update or LateUpdate cost anything per frame.
class Component : public Owner {
 public:
    ~Component() override;
    virtual void Awake() {}
    virtual void OnEnable() {}
    virtual void Start() {}
    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}
    // The object or one of its parents was moved, turned or scaled. Not called again until Object::ToWorld has been read.
    virtual void OnMoved() {}
    // A child of the object was added, removed or moved to another index.
    virtual void OnChildrenChanged() {}

    Object& Host() const { return *_host; }
    bool Enabled() const { return _enabled; }
    void SetEnabled(bool enabled);
    bool IsActiveAndEnabled() const { return _running; }

    template <class T>
    T* Get() const;
    template <class T>
    T* GetInParents() const;
    template <class T>
    T* GetInChildren() const;

    // Runs `call` after that many seconds of game time, also while the object is inactive, but not once the component is
    // destroyed. The name serves to cancel it.
    void Invoke(std::string_view name, float seconds, std::function<void()> call);
    void CancelInvoke(std::string_view name);
    void CancelInvokes();

    // Destroys this component at the end of the frame.
    void Destroy();

 private:
    friend class Object;
    friend class World;
    friend class Assembly;
    friend struct WorldState;
    void SetRunning(bool running);

    Object* _host = nullptr;
    bool _enabled = true, _running = false, _awake = false, _started = false, _doomed = false;
    bool _updates = false, _lateUpdates = false;
    int _startIndex = -1, _updateIndex = -1, _lateIndex = -1;
};

}  // namespace Engine
