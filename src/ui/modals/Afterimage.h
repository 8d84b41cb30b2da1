#pragma once

#include "engine/draw/Graphic.h"

// A picture of a piece of the screen that fades away in its place. With it a dialog can be gone at once, for the game
// and for the player's fingers, and still leave with a movement. This class is one drawn element of such a picture.
class Afterimage : public engine::Graphic {
    REGISTERED;

public:
    // The picture of the object and all below it, for the caller to move. Null when the object isn't shown.
    static engine::Ref<engine::SceneObject> Make(engine::SceneObject &original, float seconds);

private:
    static engine::Ref<engine::SceneObject> copy(engine::SceneObject &original,
                                                 const engine::Ref<engine::SceneObject> &parent, bool masked);
    void fill(engine::Mesh &mesh, const engine::Rect &) override { mesh = _picture; }

    engine::Mesh _picture;
};
