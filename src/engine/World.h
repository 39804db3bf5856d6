#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

inline namespace Engine {

class Object;

// All objects of the running program, and what happens to them in each frame. Main thread only.
class World {
 public:
    // Runs one frame: starts, updates, routines, delayed calls, tweens, late updates, `draw`, routines that wait for the end of
    // the frame. Then deletes everything that was destroyed during the frame, and changes the scene if one has been loaded.
    static void Frame(float seconds, const std::function<void()>& draw = {});

    static const std::vector<Object*>& Roots();
    template <class T>
    static T* FindComponent();
    // Destroys everything at once, kept objects included. At quit and between tests.
    static void Clear();

    // Destroys what belongs to the scene; kept objects stay.
    static void ClearScene();
};

// While an Assembly exists, new components don't get their Awake. When the last Assembly ends, all get it in the order in which
// they were added. So the components of a template can rely on each other in Awake.
class Assembly {
 public:
    Assembly();
    ~Assembly();
    Assembly(const Assembly&) = delete;
};

// Keeps returned objects for reuse instead of destroying them.
class ObjectPool {
 public:
    ObjectPool(std::function<Object*()> make, int prefill = 0);
    ~ObjectPool();
    Object& Take(Object* parent = nullptr);  // active, below the parent
    void Return(Object& object);
    bool IsValid() const;  // false once the scene has changed, which has destroyed the objects in the pool

 private:
    std::function<Object*()> _make;
    std::vector<Object*> _free;
    struct Store;
    std::unique_ptr<Store> _store;
};

// A change of the scene that is under way.
class SceneLoad {
 public:
    float Progress = 0;           // 0 to 0.9 while loading, 1 once the scene is there
    bool AllowActivation = true;  // the scene changes at the end of the frame in which this is set and all is loaded
    bool IsDone = false;
};

struct SceneType {
    std::string Name;
    std::function<void()> Build;                                       // makes the objects, on the main thread
    std::function<void(std::function<void(float)> progress)> Prepare;  // optional: loads files in advance, on a worker thread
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
