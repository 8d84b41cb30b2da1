#pragma once

namespace engine {

class SceneObject;

// Places and sizes what layout groups hold. Changes are only noted; the work is done once a frame, or earlier when
// somebody reads a rectangle.
class Layout {
public:
    // The children of this object, its size or what it asks for have changed.
    static void mark(SceneObject &object);
    // Does what is due; nothing is the usual case.
    static void settle() {
        if (_due)
            run();
    }

private:
    static void run();
    static bool _due;
};

} // namespace engine
