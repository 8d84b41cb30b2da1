#pragma once

#include "engine/object/SceneObject.h"

namespace engine {

// The one scene: all living objects, and the lists that a frame walks. It is loaded again and again; persistent
// objects, statics and whatever waits outlive a load.
class Scene {
public:
    // What a load puts into the empty scene.
    static void setContent(std::function<void()> make);
    // Takes effect at the end of the frame: the old scene's objects are destroyed, then the content is made anew.
    static void load();

    static const std::vector<SceneObject *> &topLevel();

    // Active objects only. "name" anywhere, or a path "top/child/child" from a top-level object. The first in the
    // hierarchy wins.
    static Ref<SceneObject> find(std::string_view path);
    template <class T> static std::vector<Ref<T>> all(bool hiddenToo = false) {
        std::vector<Ref<T>> found;
        for (const SceneObject *object : topLevel())
            for (const Ref<T> &component : object->componentsBelow<T>(hiddenToo))
                found.push_back(component);
        return found;
    }
    template <class T> static Ref<T> first() {
        for (const SceneObject *object : topLevel())
            if (object->isActive())
                if (const Ref<T> found = object->componentBelow<T>())
                    return found;
        return nullptr;
    }

    // The steps of a frame, for the loop alone.
    static void startComponents();
    static void fixedSteps(int count);
    static void updates();
    static void lateUpdates();
    static void destructions();
    static void loadIfAsked();
    // Everything goes at once: the process ends, or a test does.
    static void clear();

private:
    friend class SceneObject;

    friend class Component;

    // The index by name.
    static void enter(SceneObject &object);
    static void leave(SceneObject &object);
    static void renamed(SceneObject &object, Name old);
    static void enterTop(SceneObject &object);
    static void leaveTop(SceneObject &object);
    // The lists of components that wait for their start and for their frames.
    static void shown(Component &component);
    static void forgetGone();

    static void condemn(SceneObject &object);
    static void condemn(Component &component);
    static void close(const std::vector<Component *> &components);
    static void free(SceneObject &object);
    static void destroyAll(bool persistentToo);
};

} // namespace engine
