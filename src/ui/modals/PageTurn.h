#pragma once

#include "engine/object/SceneObject.h"

// Sees a full screen in and out: it fades in while its content slides to its place, and fades away when it closes. It
// stands on the screen's root, beside its `StackableModal` and a canvas group; the template "modal/page" brings one.
class PageTurn : public engine::Component {
    REGISTERED;

public:
    void started() override;

private:
    void leave();

    engine::Ref<engine::SceneObject> _content;
};
