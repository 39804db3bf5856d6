#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

inline namespace Engine {

class Object;

// All objects of the running program and the steps of their frame. Main thread only.
class World {
 public:
    // One frame: starts, updates, routines, delayed calls, tweens, late updates, then `draw`, then the routines that
    // wait for the end of the frame, then everything destroyed during the frame goes.
    static void Frame(float seconds, const std::function<void()>& draw = {});

    static const std::vector<Object*>& Roots();
    template <class T>
    static T* FindComponent();
    // Destroys everything at once, kept objects included. At quit and between tests.
    static void Clear();

    // Destroys what belongs to the scene; kept objects stay.
    static void ClearScene();
};

// While one exists, new components are not woken; they wake together, parents first, when the last one ends. So the parts
// of a template find each other complete.
class Assembly {
 public:
    Assembly();
    ~Assembly();
    Assembly(const Assembly&) = delete;
};

// Objects that come back instead of being destroyed.
class ObjectPool {
 public:
    ObjectPool(std::function<Object*()> make, int prefill = 0);
    ~ObjectPool();
    Object& Take(Object* parent = nullptr);  // active, below the parent
    void Return(Object& object);
    bool IsValid() const;

 private:
    std::function<Object*()> _make;
    std::vector<Object*> _free;
    struct Store;
    std::unique_ptr<Store> _store;
};

// The scenes by name. A scene is a function that fills it with objects, and what to load before.
class SceneLoad {
 public:
    float Progress = 0;           // 0 to 0.9 while loading, 1 once the scene is there
    bool AllowActivation = true;  // the scene changes at the end of the frame in which this is set and all is loaded
    bool IsDone = false;
};

struct SceneType {
    std::string Name;
    std::function<void()> Build;                                       // makes the objects, on the main thread
    std::function<void(std::function<void(float)> progress)> Prepare;  // loads ahead, on a worker; may be empty
};

class Scenes {
 public:
    static void Define(SceneType type);
    static const std::string& ActiveName();
    // Changes the scene at the end of the frame.
    static void Load(const std::string& name);
    static std::shared_ptr<SceneLoad> LoadInBackground(const std::string& name, bool allowActivation = true);
    static void Step();   // called by World::Frame
    static void Clear();  // between tests
};

}  // namespace Engine

#include "engine/Object.h"

inline namespace Engine {

template <class T>
T* World::FindComponent() {
    for (Object* root : Roots())
        if (T* found = root->GetInChildren<T>()) return found;
    return nullptr;
}

}  // namespace Engine
