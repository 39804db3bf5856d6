#pragma once

#include <concepts>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/Vector.h"
#include "engine/Component.h"

inline namespace Engine {

class RectTransform;

// A thing in a scene: a name, a place, components and children. A parent owns its children, a scene its topmost objects.
class Object final : public Owner {
 public:
    // Creates an object as the last child of `parent`, or at the top level of the scene.
    static Object& Make(std::string name, Object* parent = nullptr);

    std::string Name;
    std::string Tag;                // the name of the template that it was made from
    RectTransform* Rect = nullptr;  // null unless the object belongs to the interface

    // ---- components
    template <std::derived_from<Component> T, class... Arguments>
    T& Add(Arguments&&... arguments) {
        auto made = std::make_unique<T>(std::forward<Arguments>(arguments)...);
        T& component = *made;
        // If T doesn't override Update, &T::Update has the type of a member of Component.
        Adopt(std::move(made), !std::is_same_v<decltype(&T::Update), void (Component::*)()>,
              !std::is_same_v<decltype(&T::LateUpdate), void (Component::*)()>);
        return component;
    }
    template <class T>
    T* Get() const {
        for (auto& component : _components)
            if (auto* found = dynamic_cast<T*>(component.get()); found && !component->_doomed) return found;
        return nullptr;
    }
    template <class T>
    T& GetOrAdd() {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    template <class T>
    T* GetInChildren(bool alsoInactive = true) const {
        if (T* found = Get<T>()) return found;
        for (Object* child : _children)
            if (!child->_doomed && (alsoInactive || child->_activeSelf))
                if (T* found = child->GetInChildren<T>(alsoInactive)) return found;
        return nullptr;
    }
    template <class T>
    T* GetInParents() const {
        for (const Object* object = this; object; object = object->_parent)
            if (T* found = object->Get<T>()) return found;
        return nullptr;
    }
    template <class T>
    void CollectInChildren(std::vector<T*>& found) const {
        for (auto& component : _components)
            if (auto* one = dynamic_cast<T*>(component.get()); one && !component->_doomed) found.push_back(one);
        for (Object* child : _children)
            if (!child->_doomed) child->CollectInChildren(found);
    }
    template <class T>
    std::vector<T*> AllInChildren() const {
        std::vector<T*> found;
        CollectInChildren(found);
        return found;
    }
    const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }

    // ---- the tree
    Object* Parent() const { return _parent; }
    const std::vector<Object*>& Children() const { return _children; }
    // A null parent moves it to the top level of the scene.
    void SetParent(Object* parent, bool keepWorldPlace = false);
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsLastSibling() { SetSiblingIndex(1 << 30); }
    // The first object of that name below this one, breadth first; null when there is none.
    Object* Find(std::string_view name) const;
    // The same for an object that must exist: throws a Fault with both names if it doesn't.
    Object& Need(std::string_view name) const;
    template <class T>
    T& Need(std::string_view name) const {
        T* found = Need(name).template Get<T>();
        if (!found) LacksComponent(name);
        return *found;
    }
    // Moves it to the top level, where it survives changes of the scene.
    void KeepAcrossScenes();

    // ---- activity
    bool ActiveSelf() const { return _activeSelf; }
    bool Active() const { return _active; }  // itself and all its parents
    void SetActive(bool active);

    // ---- place
    Vec3 Position() const { return _position; }  // relative to the parent
    void SetPosition(Vec3 position);
    float Turn() const { return _turn; }  // degrees, counter-clockwise
    void SetTurn(float degrees);
    Vec2 Scale() const { return _scale; }
    void SetScale(Vec2 scale);
    void SetScale(float scale) { SetScale(Vec2{scale, scale}); }
    Vec3 WorldPosition() const;
    void SetWorldPosition(Vec3 position);
    const Affine& ToWorld() const;
    float WorldZ() const;

    // Both destroy it with its components and children: Destroy at the end of the frame, DestroyNow at once. Searches in its
    // parents no longer find it.
    void Destroy();
    void DestroyNow();
    void DestroyChildren();
    bool Doomed() const { return _doomed; }  // Destroy has been called

    explicit Object(std::string name) : Name(std::move(name)) {}  // use Make
    ~Object() override;

 private:
    friend class Component;
    friend class World;
    friend struct WorldState;
    [[noreturn]] void LacksComponent(std::string_view child) const;
    void Adopt(std::unique_ptr<Component> component, bool updates, bool lateUpdates);
    void Detach();
    void RefreshActive();
    static void NotifyChildrenChanged(Object* parent);
    void MarkMoved();
    void End();

    Object* _parent = nullptr;
    std::vector<Object*> _children;  // owned; deleted by the destructor
    std::vector<std::unique_ptr<Component>> _components;
    Vec3 _position;
    Vec2 _scale{1, 1};
    float _turn = 0;
    mutable Affine _toWorld;
    mutable float _worldZ = 0;
    mutable bool _moved = true;
    bool _activeSelf = true, _active = false, _doomed = false, _kept = false, _ended = false;
};

template <class T>
T* Component::Get() const {
    return Host().Get<T>();
}
template <class T>
T* Component::GetInParents() const {
    return Host().GetInParents<T>();
}
template <class T>
T* Component::GetInChildren() const {
    return Host().GetInChildren<T>();
}

}  // namespace Engine
