#pragma once

#include <memory>
#include <string>
#include <type_traits>

#include "base/Log.h"
#include "base/TypeName.h"
#include "engine/World.h"

// One run of the program. After a service is destroyed at quit it returns null for the rest of the run.
struct ProgramRun {
    static inline int Number = 1;
    static void BeginAnew() { ++Number; }  // for tests, which run the game several times
};

// A service that lives on an object of its own for the whole run, made on first use:
//
//     class NotificationsManager : public Singleton<NotificationsManager> { ... };
//     NotificationsManager::Instance()->Init();
//
// Instance returns null once it has been destroyed at quit; code that may run then tests it. A service that many files ask for
// says `extern template` after its class, so that only its own .cpp compiles how it is made.
template <class T>
class Singleton : public Component {
 public:
    static T* Instance() {
        if (_instance) [[likely]]
            return _instance;
        return FindOrMake();
    }
    // Null before the first use, without making it.
    static T* Existing() { return _instance; }

 protected:
    // Right after Instance has made it; not when it was found in a scene.
    virtual void AwakeSingleton() {}
    virtual void KeepOnCreate() {
        Host().Name = "(singleton) " + std::string(TypeName<T>());
        Host().KeepAcrossScenes();
    }
    // Whoever overrides it calls it as well.
    virtual void ReleaseOnDestroy() {
        _endedRun = ProgramRun::Number;
        if (_instance == this) _instance = nullptr;
    }

    void Awake() override { KeepOnCreate(); }
    void OnDestroy() override { ReleaseOnDestroy(); }

 private:
    static T* FindOrMake();

    static inline T* _instance = nullptr;
    static inline int _endedRun = 0;
};

template <class T>
T* Singleton<T>::FindOrMake() {
    if (_endedRun == ProgramRun::Number) return nullptr;
    if (T* found = World::FindComponent<T>()) return _instance = found;
    T& made = Object::Make("(singleton) " + std::string(TypeName<T>())).template Add<T>();
    _instance = &made;
    static_cast<Singleton&>(made).AwakeSingleton();
    return _instance;
}

// A service of one scene, made on first use in it and gone with it. Elsewhere Instance warns and returns null.
template <class T>
class Sceneton : public Component {
 public:
    static T* Instance() {
        if (_instance) [[likely]]
            return _instance;
        return FindOrMake();
    }
    // Without a warning or a new one: for code that only cleans up after it.
    static T* Existing() { return _instance; }

    std::string OwnerSceneName;  // set by the constructor

 protected:
    virtual void AwakeSceneton() {}
    virtual void NameOnCreate() { Host().Name = "(sceneton) " + std::string(TypeName<T>()); }

    void Awake() override { NameOnCreate(); }
    void OnDestroy() override {
        if (_instance == this) _instance = nullptr;
    }

 private:
    static T* FindOrMake();

    static inline T* _instance = nullptr;
};

template <class T>
T* Sceneton<T>::FindOrMake() {
    T* bound = World::FindComponent<T>();
    if (!bound) {
        Object& object = Object::Make("(sceneton) " + std::string(TypeName<T>()));
        bound = &object.template Add<T>();
        if (bound->OwnerSceneName != Scenes::ActiveName()) {
            LogLine(LogLevel::Warning, "You can't get access to \"" + object.Name + "\" in the current scene (" +
                                           Scenes::ActiveName() + "). His linked to other owner scene (" + bound->OwnerSceneName +
                                           "). Setup correct \"OwnerSceneName\" property if you need.");
            object.DestroyNow();
            return nullptr;
        }
    }
    _instance = bound;
    static_cast<Sceneton*>(bound)->AwakeSceneton();
    return _instance;
}

// A service that is a plain object. Its constructor is private, with this class as a friend, so that nobody makes another.
template <class T>
class SingletonNET {
 public:
    static T& Instance() {
        static_assert(!std::is_default_constructible_v<T>, "A private or protected constructor is missing.");
        if (_run != ProgramRun::Number) [[unlikely]] {
            _instance.reset(new T);
            _run = ProgramRun::Number;
        }
        return *_instance;
    }

 private:
    static inline std::unique_ptr<T> _instance;
    static inline int _run = 0;
};
