#pragma once

#include "engine/base/Name.h"
#include "engine/object/ClassInfo.h"
#include "engine/object/Component.h"
#include "engine/object/Transform.h"

#include <cstddef>
#include <cstdint>
#include <vector>

namespace engine {

// One node of what is on the screen: a name, a place, components that make it look and act, and children in drawing
// order. Belongs to the running scene, or to the template that it is a part of.
class SceneObject final : public Object {
    REGISTERED;

public:
    // An empty object at the top level of the scene, or below a parent.
    static Ref<SceneObject> make(std::string_view name, const Ref<SceneObject> &parent = nullptr);
    // A deep copy, placed below the parent with its own local placement, or with its place on the screen kept. Its
    // name gets the ending "(Clone)". Everything in it is created before this returns.
    static Ref<SceneObject> copy(const Ref<SceneObject> &source, const Ref<SceneObject> &parent = nullptr,
                                 bool keepWorldPlace = false);
    // A tree that never wakes, from which copies are made.
    static Ref<SceneObject> makePrototype(std::string_view name, const Ref<SceneObject> &parent = nullptr);

    std::string_view name() const { return _name.text(); }
    void setName(std::string_view name);

    // Takes effect for all references at once; callbacks and memory follow at the end of the frame.
    void destroy();

    bool isShown() const { return _shown; }   // its own flag
    bool isActive() const { return _active; } // shown, and all above it too
    void setActive(bool shown);

    Transform &transform() { return _transform; }
    const Transform &transform() const { return _transform; }

    // Still known while the object is being destroyed.
    Ref<SceneObject> parent() const { return _parent; }
    // The object becomes the last child. None puts it at the top level.
    void setParent(const Ref<SceneObject> &parent, bool keepWorldPlace = true);
    std::size_t childCount() const { return _children.size(); }
    Ref<SceneObject> child(std::size_t index) const;
    // A child, or one further below, as "name/name"; hidden ones too.
    Ref<SceneObject> child(std::string_view path) const;
    bool isBelow(const SceneObject &other) const; // or the same
    std::size_t siblingIndex() const;
    void setSiblingIndex(std::size_t index);
    void toFront();
    void toBack() { setSiblingIndex(0); }
    void detachChildren();

    // Top-level objects only: survives scene loads.
    void setPersistent();
    bool isPersistent() const { return _persistent; }

    template <class T> Ref<T> add() { return static_cast<T *>(add(ClassInfo::of<T>()).get()); }
    Ref<Component> add(const ClassInfo &kind);
    static void remove(const Ref<Component> &component);
    std::size_t componentCount() const { return _components.size(); }
    Ref<Component> componentAt(std::size_t index) const;

    // Searches by class, base class or interface. On this object, in the order of adding:
    template <class T> Ref<T> component() const;
    template <class T> std::vector<Ref<T>> components() const;
    // Here or above, hidden ones too: the nearest, and the outermost.
    template <class T> Ref<T> componentAbove() const;
    template <class T> Ref<T> outermostComponent() const;
    // Here or below, depth first: the first active one, failing that the first hidden one.
    template <class T> Ref<T> componentBelow() const;
    template <class T> std::vector<Ref<T>> componentsBelow(bool hiddenToo = false) const;

    // Calls a registered method without arguments on every component that has it, here and below, on active objects.
    void send(std::string_view method);

    // Something that the layout of this object and its parent depends on has changed.
    void layoutChanged();

    // For the engine's own walks through the tree, which stay inside one step of a frame.
    const std::vector<SceneObject *> &rawChildren() const { return _children; }
    const std::vector<Component *> &rawComponents() const { return _components; }
    SceneObject *rawParent() const { return _parent; }
    template <class T> T *activeComponent() const; // the first of its kind on this object

private:
    friend class Copying;
    friend class Scene;
    friend class Component;

    explicit SceneObject(Name name) : _name(name), _transform(*this) {}
    ~SceneObject() override;

    static SceneObject *make(Name name, SceneObject *parent, bool prototype);
    SceneObject *copyTree(SceneObject *parent, Name name) const;
    void copyFields(SceneObject &to, const Copying &copying) const;
    void forgetCopies() const;
    void attach(SceneObject *parent);
    void detach();
    void refreshActive();
    void wake(Component &component);
    void sleep(Component &component);
    void retireTree();
    void reopenTree();

    Name _name;
    SceneObject *_parent = nullptr;
    std::vector<SceneObject *> _children;
    std::vector<Component *> _components;
    Transform _transform;
    mutable SceneObject *_copy = nullptr; // while this tree is being copied
    std::uint32_t _nameIndex = 0;         // in the scene's list of objects with this name
    bool _shown = true;
    bool _active = false;
    bool _prototype = false;
    bool _persistent = false;
    bool _gone = false;
};

// Finds the T in a component. How far into the object it lies is learnt once for each class of components.
class ComponentCast {
public:
    using Cast = void *(*)(Component &);

    constexpr explicit ComponentCast(Cast cast) : _cast(cast) {}

    void *operator()(Component &component) {
        const std::size_t kind = component.classInfo().number();
        const std::ptrdiff_t offset = kind < _count ? _offsets[kind] : unknown;
        if (offset == unknown) [[unlikely]]
            return learn(component);
        return offset == isNot ? nullptr : reinterpret_cast<char *>(&component) + offset;
    }

private:
    static constexpr std::ptrdiff_t unknown = PTRDIFF_MIN;
    static constexpr std::ptrdiff_t isNot = PTRDIFF_MIN + 1;

    void *learn(Component &component);

    Cast _cast;
    std::ptrdiff_t *_offsets = nullptr; // by the class's number; never freed
    std::size_t _count = 0;
};

template <class T>
inline constinit ComponentCast componentCast([](Component &asked) -> void * { return dynamic_cast<T *>(&asked); });

// The component as a T: a base class or interface that the component has, or none. Faster than a dynamic cast, since
// the answer is the same for all components of a class.
template <class T> T *castComponent(Component &component) {
    return static_cast<T *>(componentCast<T>(component));
}

template <class T> Ref<T> refer(Component &component) {
    return Ref<T>(castComponent<T>(component), component.handle());
}

template <class T> T *SceneObject::activeComponent() const {
    for (Component *component : _components)
        if (component->isActive())
            if (T *found = castComponent<T>(*component))
                return found;
    return nullptr;
}

template <class T> Ref<T> SceneObject::component() const {
    for (Component *component : _components)
        if (castComponent<T>(*component))
            return refer<T>(*component);
    return nullptr;
}

template <class T> std::vector<Ref<T>> SceneObject::components() const {
    std::vector<Ref<T>> found;
    for (Component *component : _components)
        if (castComponent<T>(*component))
            found.push_back(refer<T>(*component));
    return found;
}

template <class T> Ref<T> SceneObject::componentAbove() const {
    for (const SceneObject *object = this; object; object = object->_parent)
        if (const Ref<T> found = object->component<T>())
            return found;
    return nullptr;
}

template <class T> Ref<T> SceneObject::outermostComponent() const {
    Ref<T> outermost;
    for (const SceneObject *object = this; object; object = object->_parent)
        if (const Ref<T> found = object->component<T>())
            outermost = found;
    return outermost;
}

template <class T> Ref<T> SceneObject::componentBelow() const {
    Ref<T> hidden;
    const auto search = [&](const auto &self, const SceneObject &object) -> Ref<T> {
        if (const Ref<T> found = object.component<T>()) {
            if (object._active)
                return found;
            if (!hidden)
                hidden = found;
        }
        for (const SceneObject *child : object._children)
            if (const Ref<T> found = self(self, *child))
                return found;
        return nullptr;
    };
    const Ref<T> found = search(search, *this);
    return found ? found : hidden;
}

template <class T> std::vector<Ref<T>> SceneObject::componentsBelow(bool hiddenToo) const {
    std::vector<Ref<T>> found;
    const auto collect = [&](const auto &self, const SceneObject &object) -> void {
        if (!hiddenToo && !object._active)
            return;
        for (Component *component : object._components)
            if (castComponent<T>(*component))
                found.push_back(refer<T>(*component));
        for (const SceneObject *child : object._children)
            self(self, *child);
    };
    collect(collect, *this);
    return found;
}

} // namespace engine
