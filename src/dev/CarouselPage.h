#pragma once

#include "engine/object/SceneObject.h"
#include "ui/input/ICarousel.h"

class MonoTray;

// The carousel on the page dev/lists: slides its panels round, with a dot for each.
class CarouselPage : public engine::Component, public ICarousel {
    REGISTERED;

public:
    void started() override { showDots(); }

    engine::Ref<engine::SceneObject> panelInFront() const override { return _content->child(_current); }
    void dragTap(SwipeDirection swipe) override;

private:
    void showDots();

    engine::Ref<engine::SceneObject> _content;
    engine::Ref<MonoTray> _dots;
    std::size_t _current = 0;
    bool _switching = false;
};
