#include "ui/input/DragPanels.h"

#include "engine/draw/CanvasGroup.h"
#include "engine/input/Input.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "ui/input/ICarousel.h"

using namespace engine;

REGISTER(DragPanels, BaseTouchManager) {}

namespace {

// In pixels and seconds.
constexpr float dragLength = 100;
constexpr float swipeLength = 200;
constexpr float swipeSpeed = 500;
constexpr float flatness = 4; // so much further sideways than up or down
constexpr float snapTime = 0.25f;

bool goesSideways(const BaseTouchManager::Touch &touch, float length) {
    const glm::vec2 way = glm::abs(touch.delta());
    return way.x > length && way.x > way.y * flatness;
}

// By a dialog, say: something else takes the taps that would have reached the carousel there.
bool isCovered(const Ref<ICarousel> &carousel, glm::vec2 point) {
    const auto isItsOwn = [&](const Ref<SceneObject> &hit) { return hit->componentAbove<ICarousel>() == carousel; };
    const auto hits = Input::under(point);
    return std::ranges::any_of(hits, isItsOwn) && !isItsOwn(hits.front());
}

// Like its buttons, while its dialog waits for an answer.
bool isLocked(const SceneObject &object) {
    for (const SceneObject *above = &object; above; above = above->rawParent())
        if (const auto group = above->component<CanvasGroup>(); group && !group->interactable())
            return true;
    return false;
}

} // namespace

void DragPanels::started() {
    _nav = object().componentAbove<ICarousel>();
    if (!_nav)
        log::error("The DragPanels of \"" + std::string(object().name()) + "\" lie in no carousel");
}

void DragPanels::disabled() {
    _cachedTouch = _currentTouch = nullptr;
    releasePanel();
}

void DragPanels::onFrame() {
    BaseTouchManager::onFrame();
    if (!_cachedTouch && _currentTouch && !isLocked(object()) && !isCovered(_nav, _currentTouch->origin()))
        _cachedTouch = _currentTouch;
    if (!_cachedTouch || !_nav)
        return;
    if (_cachedTouch != _currentTouch)
        endTouch(*std::exchange(_cachedTouch, nullptr));
    else if (goesSideways(*_cachedTouch, dragLength))
        holdPanel();
}

void DragPanels::holdPanel() {
    releasePanel(); // an arrow may have turned the page meanwhile
    const Object panel = _nav->panelInFront();
    if (!panel)
        return;
    panel->transform().setAnchors({0, 0}, {1, 1});
    currentPanel = panel->component<CanvasGroup>();
    if (!currentPanel)
        currentPanel = panel->add<CanvasGroup>();
    currentPanel->setBlocksTaps(false);
}

void DragPanels::endTouch(const Touch &touch) {
    const bool wasHeld = currentPanel.exists();
    releasePanel();
    if (goesSideways(touch, swipeLength) && touch.movementSpeed() > swipeSpeed &&
        object().transform().containsScreenPoint(touch.origin()))
        _nav->dragTap(touch.delta().x >= 0 ? ICarousel::SwipeDirection::Right : ICarousel::SwipeDirection::Left);
    else if (const Object panel = _nav->panelInFront(); panel && wasHeld)
        moveAnchors(panel, {0, 0}, {1, 1}, snapTime);
}

void DragPanels::releasePanel() {
    if (const auto held = std::exchange(currentPanel, nullptr))
        held->setBlocksTaps(true);
}
