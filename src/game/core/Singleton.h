#pragma once

#include <memory>
#include <string>
#include <type_traits>

#include "base/Log.h"
#include "base/TypeName.h"
#include "engine/World.h"

// The number of this run of the program. A service that was destroyed at quit stays null until the next run.
struct ProgramRun {
    static inline int Number = 1;
    static void BeginAnew() { ++Number; }  // for tests, which run the game several times
};

// A service that exists for the whole run, on an object of its own. Its first use creates it:
//
//     class NotificationsManager : public Singleton<NotificationsManager> { ... };
//     NotificationsManager::Instance()->Init();
//
// Instance returns null after the service has been destroyed at quit, so code that may run then has to test for null. For a
// service that many files use, write `extern template` after its class: then only its own .cpp instantiates the template.
template <class T>
class Singleton : public Component {
 public:
    static T* Instance() {
        if (_instance) [[likely]]
            return _instance;
        return FindOrMake();
    }
    // Returns null before the first use, without creating the service.
    static T* Existing() { return _instance; }

 protected:
    // Called after Instance has created the service, but not when it was found in a scene.
    virtual void AwakeSingleton() {}
    virtual void KeepOnCreate() {
        Host().Name = "(singleton) " + std::string(TypeName<T>());
        Host().KeepAcrossScenes();
    }
    // An override has to call this as well.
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

// A service that belongs to one scene. Its first use there creates it, and it ends with the scene. In another scene Instance
// logs a warning and returns null.
template <class T>
class Sceneton : public Component {
 public:
    static T* Instance() {
        if (_instance) [[likely]]
            return _instance;
        return FindOrMake();
    }
    // Returns null instead of creating one or logging a warning: for clean-up code.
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

// A service that is a plain object. Its constructor is private, with this class as a friend, so that nobody creates another.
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
