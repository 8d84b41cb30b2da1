/*
 * Builds, copies, rearranges and ends the tree of objects, and tells their components when they
 * wake and sleep. Changes to visibility or parent end in `refreshActive`, which compares the state
 * an object should have with the one it has and walks down where they differ. Prototypes are trees
 * that stay out of the scene's lists and never wake; a copy of one is a living object. Callbacks
 * may change the tree at any moment, so the walks check again after each of them. Destroyed
 * objects leave the tree at once but are freed later by Scene.
 */
#include "engine/object/SceneObject.h"

#include "engine/layout/ILayoutElement.h"
#include "engine/layout/Layout.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"

#include <stdexcept>

namespace engine {

REGISTER(SceneObject, Object) {
    method("setActive", &SceneObject::setActive);
}

// Doesn't wake the object; that is left to the caller's `refreshActive`.
SceneObject *SceneObject::make(Name name, SceneObject *parent, bool prototype) {
    auto *object = new SceneObject(name);
    object->_prototype = prototype;
    if (!prototype)
        Scene::enter(*object);
    object->attach(parent);
    return object;
}

Ref<SceneObject> SceneObject::make(std::string_view name, const Ref<SceneObject> &parent) {
    // A child of a prototype becomes a prototype too, so a tree is never half alive.
    SceneObject *object = make(Name(name), parent.get(), parent && parent->_prototype);
    object->refreshActive();
    return object;
}

Ref<SceneObject> SceneObject::makePrototype(std::string_view name, const Ref<SceneObject> &parent) {
    return make(Name(name), parent.get(), true);
}

SceneObject::~SceneObject() {
    // Children aren't deleted here; `Scene::free` goes through them first.
    for (Component *component : _components)
        delete component;
}

void SceneObject::setName(std::string_view name) {
    const Name old = std::exchange(_name, Name(name));
    // Prototypes and destroyed objects aren't in the index by name, so for them the new name is
    // enough.
    if (!_prototype && !_gone)
        Scene::renamed(*this, old);
}

// Remembers for the component's class how far the cast result lies from the component. Objects of
// one class share their layout, so one cast answers for the class, and `isNot` records a refusal.
void *ComponentCast::learn(Component &component) {
    const std::size_t kind = component.classInfo().number();
    if (kind >= _count) {
        // Class number 20 in a table of 16 makes 36 entries: the 16 old ones are copied and the
        // other 20 start as `unknown`.
        const std::size_t count = kind + 16;
        auto *const offsets = new std::ptrdiff_t[count];
        std::fill_n(std::copy_n(_offsets, _count, offsets), count - _count, unknown);
        delete[] std::exchange(_offsets, offsets);
        _count = count;
    }
    void *const found = _cast(component);
    _offsets[kind] = found ? static_cast<char *>(found) - reinterpret_cast<char *>(&component) : isNot;
    return found;
}

// --- Copying ---

Ref<SceneObject> SceneObject::copy(const Ref<SceneObject> &source, const Ref<SceneObject> &parent,
                                   bool keepWorldPlace) {
    // The joined name is made once for each source name: "Card" gives "Card(Clone)", and a copy of
    // that copy "Card(Clone)(Clone)".
    static std::unordered_map<std::uint32_t, Name> cloneNames;
    Name &name = cloneNames[source->_name.number()];
    if (name.empty())
        name = Name(std::string(source->name()) + "(Clone)");

    // No callback runs until the copy is complete: the tree is built, its fields are filled, and
    // waking comes last. `created` therefore finds the copied fields in place.
    SceneObject *copy = source->copyTree(nullptr, name);
    source->copyFields(*copy, Copying());
    source->forgetCopies();
    // To keep its world place the copy first stands at the top level, where its local values count
    // as world values, and `setParent` then converts them.
    copy->attach(keepWorldPlace ? nullptr : parent.get());
    if (keepWorldPlace)
        copy->setParent(parent);
    // Does nothing if `setParent` has already woken the copy, but is needed where that call
    // returned early or wasn't made.
    copy->refreshActive();
    return copy;
}

// First the whole tree, then its fields: by then every object that a field may refer to has its copy.
SceneObject *SceneObject::copyTree(SceneObject *parent, Name name) const {
    auto *copy = new SceneObject(name);
    // Links the original to its copy until `forgetCopies`, so that `copyOf` can redirect
    // references within the tree.
    _copy = copy;
    copy->_shown = _shown;
    copy->_transform.copyFrom(_transform);
    // Done for copies of prototypes as well, since the copy itself is a living object.
    Scene::enter(*copy);
    if (parent) {
        copy->_parent = parent;
        parent->_children.push_back(copy);
    }
    copy->_components.reserve(_components.size());
    for (const Component *component : _components) {
        // Twins are added in the order of the originals. `copyFields` and `copyOf` pair components
        // by index and depend on it.
        auto *twin = static_cast<Component *>(component->_class->make());
        twin->_class = component->_class;
        twin->_object = copy;
        twin->_enabled = component->_enabled;
        copy->_components.push_back(twin);
    }
    copy->_children.reserve(_children.size());
    for (const SceneObject *child : _children)
        child->copyTree(copy, child->_name);
    return copy;
}

void SceneObject::copyFields(SceneObject &to, const Copying &copying) const {
    for (std::size_t i = 0; i < _components.size(); ++i)
        _components[i]->_class->copyFields(*_components[i], *to._components[i], copying);
    for (std::size_t i = 0; i < _children.size(); ++i)
        _children[i]->copyFields(*to._children[i], copying);
}

void SceneObject::forgetCopies() const {
    // A link left behind would lead a later copy of another tree, with a field that refers to this
    // object, to the old copy.
    _copy = nullptr;
    for (const SceneObject *child : _children)
        child->forgetCopies();
}

// Null means that the object isn't part of the tree being copied.
Object *Copying::copyOf(const Object &object) {
    if (const auto *sceneObject = dynamic_cast<const SceneObject *>(&object))
        return sceneObject->_copy;
    const auto *component = dynamic_cast<const Component *>(&object);
    if (!component || !component->_object || !component->_object->_copy)
        return nullptr;
    const auto &siblings = component->_object->_components;
    const auto index = std::find(siblings.begin(), siblings.end(), component) - siblings.begin();
    return component->_object->_copy->_components[std::size_t(index)];
}

// --- The tree ---

void SceneObject::attach(SceneObject *parent) {
    _parent = parent;
    if (parent) {
        parent->_children.push_back(this);
        Layout::childrenChanged(*parent);
    } else if (!_prototype) {
        // Prototypes without a parent stand in no list at all.
        Scene::enterTop(*this);
    }
    _transform.resized();
}

// A destroyed object still knows its parent, but has left its list.
void SceneObject::detach() {
    if (_parent) {
        std::erase(_parent->_children, this);
        Layout::childrenChanged(*_parent);
    } else if (!_prototype) {
        Scene::leaveTop(*this);
    }
}

void SceneObject::setParent(const Ref<SceneObject> &parent, bool keepWorldPlace) {
    SceneObject *const next = parent.get();
    // Covers an object that is already at the top level and is sent there again.
    if (_gone || next == _parent)
        return;
    // `isBelow` counts the object itself, so it can't become its own parent either. A loop would
    // keep the walks up and down the tree from ending.
    if (next && next->isBelow(*this))
        throw std::logic_error("an object can't be put below itself: " + std::string(name()));

    // Read before `detach`, because world values depend on the parent that is about to change.
    const glm::vec3 position = keepWorldPlace ? _transform.worldPosition() : glm::vec3();
    const glm::vec3 angles = keepWorldPlace ? _transform.worldAngles() : glm::vec3();
    const glm::vec3 scale = keepWorldPlace ? _transform.worldScale() : glm::vec3();
    const glm::vec2 size = keepWorldPlace && _transform.isRect() ? _transform.rect().size() : glm::vec2();

    detach();
    attach(next);

    if (keepWorldPlace) {
        // A world scale of 2 below a parent scaled by 4 needs a local scale of 0.5. A parent's
        // zero counts as 1, so (0, 2, 1) divides as (1, 2, 1).
        glm::vec3 around = next ? next->_transform.worldScale() : glm::vec3(1);
        around += glm::vec3(glm::equal(around, glm::vec3(0))); // scaled to nothing, it will grow later
        _transform.setLocalScale(scale / around);
        _transform.setWorldAngles(angles);
        // Where a layout places the object, just its size is handed over and the old position is
        // dropped.
        if (Layout::places(*this)) {
            _transform.layOut({0, 1}, {0, 1}, {0, 0}, size);
        } else {
            if (_transform.isRect())
                _transform.setSize(size);
            _transform.setWorldPosition(position);
        }
    }
    // The new parent may be hidden where the old one wasn't, or the other way round.
    refreshActive();
}

Ref<SceneObject> SceneObject::child(std::size_t index) const {
    return index < _children.size() ? _children[index] : nullptr;
}

Ref<SceneObject> SceneObject::child(std::string_view path) const {
    // Goes on to the next child of the same name when the rest of the path isn't found. Hidden
    // children count, unlike in `Scene::find`.
    const std::size_t slash = path.find('/');
    const Name name(path.substr(0, slash));
    for (SceneObject *child : _children)
        if (child->_name == name) {
            if (slash == std::string_view::npos)
                return child;
            if (const Ref<SceneObject> found = child->child(path.substr(slash + 1)))
                return found;
        }
    return nullptr;
}

bool SceneObject::isBelow(const SceneObject &other) const {
    for (const SceneObject *object = this; object; object = object->_parent)
        if (object == &other)
            return true;
    return false;
}

std::size_t SceneObject::siblingIndex() const {
    const auto &siblings = _parent ? _parent->_children : Scene::topLevel();
    // An object that isn't in the list, such as a prototype without a parent, gets the list's
    // size.
    return std::size_t(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void SceneObject::setSiblingIndex(std::size_t index) {
    // The order of the top level can't be changed here.
    if (!_parent || _gone)
        return;
    auto &siblings = _parent->_children;
    const auto from = siblings.begin() + std::ptrdiff_t(siblingIndex());
    const auto to = siblings.begin() + std::ptrdiff_t(std::min(index, siblings.size() - 1));
    if (from == to)
        return;
    // The siblings in between move by one place. In A, B, C, D, moving A to 2 gives B, C, A, D,
    // and moving D to 1 gives A, D, B, C.
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
    Layout::childrenChanged(*_parent);
}

void SceneObject::toFront() {
    // The largest index there is, which is then cut to the last place.
    setSiblingIndex(std::size_t(-1));
}

void SceneObject::detachChildren() {
    while (!_children.empty())
        _children.front()->setParent(nullptr);
}

void SceneObject::setPersistent() {
    // Ignored below a parent, as a load looks at the mark on top-level objects alone.
    if (!_parent)
        _persistent = true;
}

void SceneObject::layoutChanged() {
    Layout::mark(*this);
}

// --- Components ---

Ref<Component> SceneObject::add(const ClassInfo &kind) {
    if (!kind.is(ClassInfo::of<Component>()))
        throw std::logic_error(kind.name() + " is no registered component class");
    if (!kind.canBeMade())
        throw std::logic_error(kind.name() + " is abstract");
    auto *component = static_cast<Component *>(kind.make());
    component->_class = &kind;
    component->_object = this;
    // Listed before it wakes, so its own callbacks already find it on the object.
    _components.push_back(component);
    const Ref<Component> added = component;
    if (_active)
        wake(*component);
    return added;
}

void SceneObject::remove(const Ref<Component> &component) {
    // Works on the component's own object, whichever object the call is made on.
    Component *const gone = component.get();
    if (!gone)
        return;
    gone->_gone = true;
    gone->retire();
    std::erase(gone->_object->_components, gone);
    gone->_object->layoutChanged();
    // Components of a prototype never woke and need no last callbacks, so they can go at once.
    if (gone->_object->_prototype)
        delete gone;
    else
        Scene::condemn(*gone);
}

Ref<Component> SceneObject::componentAt(std::size_t index) const {
    return index < _components.size() ? _components[index] : nullptr;
}

void SceneObject::send(std::string_view method) {
    // Any call may destroy or hide what comes later in the list, so each component is checked just
    // before its turn.
    for (const Ref<Component> &component : componentsBelow<Component>())
        if (component && component->object().isActive())
            if (const Method *found = component->classInfo().method(method))
                guarded([&] { found->call(component.get(), {}); });
}

// --- Waking and sleeping ---

void SceneObject::setActive(bool shown) {
    if (_shown == shown)
        return;
    // `_shown` is the object's own wish, `_active` the outcome: a shown child of a hidden parent
    // stays inactive.
    _shown = shown;
    if (_parent)
        Layout::childrenChanged(*_parent);
    refreshActive();
}

// Brings the tree in line with what is shown: parents before children, components in order, each one created and then
// enabled. Any callback may hide, add or destroy, so everything is looked at when its turn comes.
void SceneObject::refreshActive() {
    const bool active = _shown && !_prototype && !_gone && (!_parent || _parent->_active);
    // Nothing to do below either, since the children follow `_active`, which doesn't change.
    if (active == _active)
        return;
    _active = active;
    _transform.moved();
    // Ends as soon as a callback turns `_active` round, because the nested call has then dealt
    // with the components.
    for (std::size_t i = 0; i < _components.size() && _active == active;) {
        Component *const component = _components[i];
        if (active)
            wake(*component);
        else
            sleep(*component);
        // The callback may have removed components, this one included.
        const auto place = std::find(_components.begin(), _components.end(), component);
        // If the component removed itself, the next one has moved to its index, so `i` stays.
        if (place != _components.end())
            i = std::size_t(place - _components.begin()) + 1;
    }
    if (_active != active || _children.empty())
        return;
    // A copy, as callbacks may add, move or destroy children. Its pointers hold, since destroyed
    // objects of the scene are freed later.
    const std::vector<SceneObject *> children = _children;
    for (SceneObject *child : children) {
        if (_active != active)
            return;
        // A child that was moved away has been refreshed by `setParent`.
        if (child->_parent == this)
            child->refreshActive();
    }
}

void SceneObject::wake(Component &component) {
    if (_gone)
        return; // what is added too late never wakes, and goes with the object
    if (!component._created) {
        // Set before the call, so `created` runs once even if it hides and shows its own object.
        // Disabled components are created too.
        component._created = true;
        guarded([&] { component.created(); });
    }
    // Checked after `created`, which may have disabled or removed the component or hidden the
    // object.
    if (component._enabled && _active && !component._live && !component._gone) {
        component._live = true;
        Scene::shown(component);
        guarded([&] { component.enabled(); });
        if (castComponent<ILayoutElement>(component))
            layoutChanged();
    }
}

void SceneObject::sleep(Component &component) {
    if (!component._live)
        return;
    // Cleared first, so hiding the object again from within the callback doesn't disable the
    // component twice.
    component._live = false;
    guarded([&] { component.disabled(); });
    if (castComponent<ILayoutElement>(component))
        layoutChanged();
}

// --- The end ---

void SceneObject::destroy() {
    if (_gone)
        return;
    // The object leaves its parent now, while `disabled` and `destroyed` wait for
    // `Scene::destructions`. Queuing the root is enough, as its children are collected there.
    detach();
    retireTree();
    if (_prototype)
        Scene::free(*this);
    else
        Scene::condemn(*this);
}

void SceneObject::retireTree() {
    // Marks the whole tree, so a later `destroy` on any object in it does nothing. Leaving the
    // index hides the object from searches by name while its memory still exists.
    _gone = true;
    if (!_prototype)
        Scene::leave(*this);
    retire();
    for (Component *component : _components) {
        component->_gone = true;
        component->retire();
    }
    for (SceneObject *child : _children)
        child->retireTree();
}

void SceneObject::reopenTree() {
    reopen();
    for (SceneObject *child : _children)
        child->reopenTree();
}

} // namespace engine
