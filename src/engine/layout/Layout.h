#pragma once

#include "engine/base/Event.h"

namespace engine {

class LayoutController;
class SceneObject;

// Places and sizes what layout groups hold. Changes are only noted; the work is done once a frame, or earlier when
// somebody reads a rectangle. It goes from the top down: every group asks its children what they wish for, shares its
// room out among them, and passes on to the groups among those whose size has changed.
class Layout {
public:
    // The size of this object or what it asks for has changed.
    static void mark(SceneObject &object);
    // Children have come, gone, changed places or been hidden or shown: all take their places anew.
    static void childrenChanged(SceneObject &object);
    // The size has followed that of the parent, which concerns only the object itself.
    static void sizeFollowed(SceneObject &object);

    // Whether a group gives this object its place.
    static bool places(const SceneObject &object);

    // Does what is due; nothing is the usual case.
    static void settle() {
        if (_due)
            run();
    }
    // Does what is due if it may concern this object.
    static void settle(const SceneObject &object) {
        if (_due && concerns(object))
            run();
    }

    // Raised once a frame when the layout is settled, before anything is drawn.
    static Event<> &onRebuilt();
    // The step of a frame, for the loop alone.
    static void finish();

private:
    static void outdate(SceneObject &object);
    static void queue(LayoutController &controller);
    static bool concerns(const SceneObject &object);
    static void run();

    static bool _due;
};

} // namespace engine
