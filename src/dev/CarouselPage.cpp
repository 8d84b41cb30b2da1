/*
 * Slides the panel in front out and its neighbour in by moving their anchors, then redraws the
 * dots. A swipe during a slide is ignored, as _switching is set until the leaving panel has
 * arrived.
 */
#include "dev/CarouselPage.h"

#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

REGISTER(CarouselPage, Component) {
    field("_content", &CarouselPage::_content).required();
    field("_dots", &CarouselPage::_dots).required();
    method("dragTap", &CarouselPage::dragTap);
}

void CarouselPage::dragTap(SwipeDirection swipe) {
    constexpr float slideTime = 0.35f;
    if (std::exchange(_switching, true))
        return;
    const std::size_t count = _content->childCount();
    const float side = swipe == SwipeDirection::Left ? 1 : -1; // where the next one comes from
    const auto leaving = panelInFront();
    // Going back adds count - 1, since an unsigned index cannot drop below zero: with 3 panels, 0
    // becomes (0 + 2) % 3 = 2.
    _current = (_current + (side > 0 ? 1 : count - 1)) % count;
    const auto coming = panelInFront();

    coming->setActive(true);
    // Anchors count in widths of the parent: after a swipe to the left the new panel goes from
    // 1..2 to 0..1, and the old one from 0..1 to -1..0.
    coming->transform().setAnchors({side, 0}, {side + 1, 1});
    moveAnchors(coming, {0, 0}, {1, 1}, slideTime);
    moveAnchors(leaving, {-side, 0}, {1 - side, 1}, slideTime).onComplete(this, [this, leaving] {
        leaving->setActive(false);
        _switching = false;
    });
    showDots();
}

void CarouselPage::showDots() {
    ValueList dots;
    for (std::size_t i = 0; i < _content->childCount(); ++i)
        dots.add(ValueMap{{"active", int(i == _current)}});
    _dots->fillWith(dots);
}
