#include "engine/ui/ScrollView.h"

#include "engine/base/Time.h"
#include "engine/draw/HitArea.h"
#include "engine/draw/Mask.h"
#include "engine/input/HitTest.h"
#include "engine/input/Input.h"
#include "engine/object/Register.h"
#include "engine/ui/ScrollBar.h"

#include <array>
#include <glm/geometric.hpp>

namespace engine {

REGISTER(ScrollView, Component) {
    field("horizontal", &ScrollView::_horizontal);
    field("vertical", &ScrollView::_vertical);
    field("inertia", &ScrollView::_inertia);
    field("wheelSensitivity", &ScrollView::_wheelSensitivity);
    field("content", &ScrollView::_content);
    field("viewport", &ScrollView::_viewport);
    field("horizontalBar", &ScrollView::_horizontalBar);
    field("verticalBar", &ScrollView::_verticalBar);
    field("change", &ScrollView::change);
    method("stop", &ScrollView::stop);
}

namespace {

// Lengths are units, times seconds. Together they feel like the lists that phones have.
constexpr float friction = 2;          // a glide keeps e^-2 of its speed after a second
constexpr float springStrength = 12;   // content that went beyond an end is back after half a second
constexpr float resistance = 0.55f;    // how much of its way the content follows a finger beyond an end, at first
constexpr float linesPerNotch = 3;     // of the mouse wheel, as on other desktops
constexpr float slowest = 10;          // a glide below this speed ends
constexpr float catchingSpeed = 100;   // a touch on a list that moves faster only stops it
constexpr float farBeyond = 20;        // from further beyond an end the spring brings other buttons below a finger,
constexpr double surprise = 0.4;       // and for so long after that a tap there isn't meant for them
constexpr float patience = 3;          // a finger that was on its way to what is seen has been there by then
constexpr double speedMemory = 0.1;    // the end of a drag that decides on the speed of the glide
constexpr double restingFinger = 0.05; // a finger that didn't move for so long throws nothing
constexpr float nothing = 0.5f;        // a length that can't be seen
constexpr float rounding = 0.01f;      // a length that is left of nothing by calculating

// The further a finger pulls beyond an end, the less the content follows; it never follows by a whole window.
float resist(float way, float window) {
    return window > 0 ? std::copysign((1 - 1 / (std::abs(way) * resistance / window + 1)) * window, way) : 0;
}

float undoResist(float shown, float window) {
    const float part = window > 0 ? std::min(std::abs(shown) / window, 0.99f) : 0;
    return std::copysign((1 / (1 - part) - 1) * window / resistance, shown);
}

// Whether neither half of it has something in front, such as another page or the chat.
bool isInFront(const SceneObject &view) {
    const Transform &place = view.transform();
    const Rect area = place.rect();
    return std::ranges::all_of(std::array{0.25f, 0.75f}, [&](float part) {
        const glm::vec2 point(area.x + area.width * part, area.centre().y);
        const Ref<SceneObject> hit = HitTest::topmost(place.toWorld(glm::vec3(point, 0)));
        return hit && hit->isBelow(view);
    });
}

int mainAxis(glm::vec2 way) {
    return std::abs(way.x) > std::abs(way.y) ? 0 : 1;
}

} // namespace

Ref<ScrollView> ScrollView::around(const SceneObject &object) {
    for (Ref<SceneObject> above = object.parent(); above; above = above->parent())
        if (const Ref<ScrollView> view = above->component<ScrollView>(); view && view->isActive())
            return view;
    return nullptr;
}

bool ScrollView::isDraggedAround(const SceneObject &object) {
    const Ref<ScrollView> view = around(object);
    return view && !view->_fingers.empty();
}

// --- Where the content is ---

Ref<SceneObject> ScrollView::viewport() const {
    return _viewport ? _viewport : &object();
}

std::pair<float, float> ScrollView::extent(int axis) const {
    const Rect area = _content->transform().rect();
    float low = axis == 0 ? area.x : area.y;
    float high = axis == 0 ? area.right() : area.top();
    const Ref<SceneObject> view = viewport();
    for (const SceneObject *object = _content.get(); object && object != view.get(); object = object->rawParent()) {
        const float place = object->transform().localPosition()[axis], scale = object->transform().localScale()[axis];
        low = place + low * scale;
        high = place + high * scale;
    }
    return std::minmax({low, high});
}

float ScrollView::lacksBelow() const {
    return std::max(0.0f, extent(1).first - viewport()->transform().rect().y);
}

ScrollView::Axis ScrollView::measure(int axis) const {
    const Rect window = viewport()->transform().rect();
    const float length = window.size()[axis];
    if (!_content)
        return {length, 0, 0};

    auto [low, high] = extent(axis);
    if (axis == 1)
        low -= _roomBelow;
    // What is smaller than the window rests where its pivot holds it.
    const float room = std::max(0.0f, length - (high - low));
    low -= room * _content->transform().pivot()[axis];
    high = std::max(high, low + length);
    return {length, (axis == 0 ? window.x : window.y) - low, high - low - length};
}

glm::vec2 ScrollView::position() const {
    const auto part = [](const Axis &axis) { return axis.hidden > nothing ? axis.scrolled / axis.hidden : 0; };
    return {part(measure(0)), part(measure(1))};
}

void ScrollView::setPosition(glm::vec2 position) {
    glm::vec2 way(0);
    for (int i = 0; i < 2; ++i) {
        const Axis axis = measure(i);
        way[i] = axis.scrolled - position[i] * axis.hidden;
    }
    stop();
    shift(way);
}

void ScrollView::scrollBy(int axis, float part) {
    const Axis now = measure(axis);
    glm::vec2 way(0);
    way[axis] = now.scrolled - std::clamp(now.scrolled + part * (now.window + now.hidden), 0.0f, now.hidden);
    stop();
    taken.raise();
    shift(way);
}

void ScrollView::keepPlace(float growth) {
    shift({0, growth});
    if (growth > 0)
        _roomBelow = lacksBelow();
}

void ScrollView::shift(glm::vec2 way) {
    if (!_content)
        return;
    Transform &transform = _content->transform();
    const glm::vec2 allowed(_horizontal, _vertical);
    if (way * allowed != glm::vec2(0))
        transform.setAnchoredPosition(transform.anchoredPosition() + way * allowed);
    _place = transform.anchoredPosition();
}

glm::vec2 ScrollView::toUnits(glm::vec2 pixels) const {
    const glm::mat2 axes(viewport()->transform().toWorld());
    return glm::determinant(axes) != 0 ? glm::inverse(axes) * pixels : glm::vec2(0);
}

// --- Dragging ---

Ref<ScrollView> ScrollView::viewFor(glm::vec2 way) {
    const int axis = mainAxis(way);
    const auto follows = [&](const ScrollView &view) {
        return view.scrolls(axis) && view.measure(axis).hidden > nothing;
    };
    for (Ref<ScrollView> view = this; view; view = around(view->object()))
        if (follows(*view))
            return view;
    return this;
}

ScrollView::Finger *ScrollView::finger(int pointer) {
    for (Finger &finger : _fingers)
        if (finger.pointer == pointer)
            return &finger;
    return nullptr;
}

int ScrollView::ownFingers() const {
    return int(std::count_if(_fingers.begin(), _fingers.end(), [](const Finger &finger) { return !finger.other; }));
}

// What handed the drag on may have gone, or been hidden, before it could tell of its end.
void ScrollView::forgetLiftedFingers() {
    const auto isLifted = [](const Finger &finger) {
        return std::ranges::none_of(Input::touches(), [&](const Touch &touch) {
            return touch.finger == finger.pointer && touch.phase != TouchPhase::Ended &&
                   touch.phase != TouchPhase::Canceled;
        });
    };
    std::erase_if(_fingers, isLifted);
}

void ScrollView::potentialDrag(PointerEvent &event) {
    if (glm::length(_speed) > catchingSpeed || Time::unscaled() < _settles)
        event.clicks = 0;
    settleIfBeyond();
    stop();
    if (const Ref<ScrollView> outer = around(object()))
        outer->potentialDrag(event);
}

void ScrollView::settleIfBeyond() {
    for (int i = 0; i < 2; ++i)
        if (scrolls(i) && std::abs(measure(i).beyond()) > farBeyond)
            _settles = Time::unscaled() + surprise;
}

void ScrollView::beginDrag(PointerEvent &event) {
    if (!isActive() || finger(event.pointer))
        return;
    stop();
    _settles = 0;
    const Ref<ScrollView> view = viewFor(event.position - event.pressPosition);
    const bool isOwn = view == Ref<ScrollView>(this);
    _fingers.push_back({event.pointer, isOwn ? nullptr : view});
    if (isOwn)
        taken.raise();
    else
        view->beginDrag(event);
}

void ScrollView::drag(PointerEvent &event) {
    if (!isActive())
        return;
    if (!finger(event.pointer)) // the view was hidden when it began
        beginDrag(event);
    if (const Ref<ScrollView> other = finger(event.pointer)->other)
        return other->drag(event);
    const glm::vec2 way = toUnits(event.movement) / float(ownFingers()); // several fingers move it by their mean
    _steps.push_back({Time::unscaled(), way});
    while (_steps.back().time - _steps.front().time > speedMemory)
        _steps.pop_front();
    pull(way);
}

void ScrollView::endDrag(PointerEvent &event) {
    const Finger *const ending = finger(event.pointer);
    if (!ending)
        return;
    const Ref<ScrollView> other = ending->other;
    _fingers.erase(_fingers.begin() + (ending - _fingers.data()));
    if (other)
        return other->endDrag(event);
    if (ownFingers() == 0 && _inertia)
        _speed = releaseSpeed();
}

// Moves the content with a finger, less and less beyond the ends.
void ScrollView::pull(glm::vec2 way) {
    glm::vec2 followed(0);
    for (int i = 0; i < 2; ++i) {
        const Axis axis = measure(i);
        const float within = axis.scrolled - axis.beyond();
        const float wanted = within + undoResist(axis.beyond(), axis.window) - way[i];
        const float end = std::clamp(wanted, 0.0f, axis.hidden);
        followed[i] = axis.scrolled - (end + resist(wanted - end, axis.window));
    }
    shift(followed);
}

glm::vec2 ScrollView::releaseSpeed() const {
    const double now = Time::unscaled();
    if (_steps.empty() || now - _steps.back().time > restingFinger)
        return {};
    glm::vec2 way(0);
    double since = now;
    for (const Step &step : _steps)
        if (now - step.time < speedMemory) {
            way += step.way;
            since = std::min(since, step.time);
        }
    return way / float(now - since + std::max(Time::unscaledFrame(), 0.001f)) * glm::vec2(_horizontal, _vertical);
}

void ScrollView::scroll(PointerEvent &event) {
    glm::vec2 way = -event.wheel * linesPerNotch * _wheelSensitivity;
    if (const Ref<ScrollView> view = viewFor(way); view != Ref<ScrollView>(this))
        return view->scroll(event);
    if (!scrolls(mainAxis(way)))
        way = {-way.y, 0}; // a plain wheel moves a horizontal list too: down is to the right
    stop();
    taken.raise();
    for (int i = 0; i < 2; ++i) {
        const Axis axis = measure(i);
        way[i] = axis.scrolled - std::clamp(axis.scrolled - way[i], 0.0f, axis.hidden);
    }
    shift(way);
}

// --- On its own ---

void ScrollView::setInertia(bool inertia) {
    _inertia = inertia;
    if (!inertia)
        stop();
}

void ScrollView::stop() {
    _speed = {};
    _watched = 0;
    _steps.clear();
}

void ScrollView::created() {
    const Ref<SceneObject> view = viewport();
    if (!view->component<Mask>())
        view->add<Mask>();
    if (!object().component<Graphic>()) // gaps between the cells can be dragged too
        object().add<HitArea>();
}

void ScrollView::disabled() {
    stop();
    _isAway = false; // while hidden it isn't told
}

void ScrollView::applicationFocused(bool focused) {
    _isAway = !focused;
    _watched = 0;
}

void ScrollView::lateUpdate() {
    forgetLiftedFingers();
    if (!_content)
        return;
    const bool movedByOthers = _content->transform().anchoredPosition() != _place;
    if (movedByOthers) {
        stop();
        _place = _content->transform().anchoredPosition();
    } else if (ownFingers() == 0) {
        glide(Time::unscaledFrame());
    }
    if (Time::unscaled() < _settles)
        settleIfBeyond();

    if (_roomBelow > 0)
        _roomBelow = std::min(_roomBelow, lacksBelow());
    const bool isWatched = _roomBelow > 0 && !_isAway && Input::touches().empty() && isInFront(object());
    _watched = isWatched ? _watched + Time::unscaledFrame() : 0;
    if (_watched > patience) {
        _roomBelow = 0; // the spring brings in what was above
        settleIfBeyond();
    }

    const Axis across = measure(0), up = measure(1);
    const glm::vec4 now(across.scrolled, across.hidden, up.scrolled, up.hidden);
    if (now == _told)
        return;
    _told = now;
    showBar(_horizontalBar, 0);
    showBar(_verticalBar, 1);
    change.raise();
}

// Within the ends the content loses speed by friction; beyond them a spring brings it back without swinging over.
void ScrollView::glide(float seconds) {
    glm::vec2 way(0);
    for (int i = 0; i < 2; ++i) {
        if (!scrolls(i))
            continue;
        const float beyond = -measure(i).beyond();
        float &speed = _speed[i];
        if (std::abs(beyond) > rounding) {
            const float push = speed + springStrength * beyond;
            const float fading = std::exp(-springStrength * seconds);
            way[i] = (beyond + push * seconds) * fading - beyond;
            speed = (speed - springStrength * push * seconds) * fading;
            if (std::abs(beyond + way[i]) < nothing && std::abs(speed) < slowest) {
                way[i] = -beyond;
                speed = 0;
            }
        } else if (speed != 0) {
            const float fading = std::exp(-friction * seconds);
            way[i] = speed * (1 - fading) / friction;
            speed = std::abs(speed * fading) < slowest ? 0 : speed * fading;
        }
    }
    shift(way);
}

// The bar fills the part of its track that the window shows of the content.
void ScrollView::showBar(const Ref<SceneObject> &bar, int axis) {
    if (!bar)
        return;
    if (!bar->component<ScrollBar>())
        bar->add<ScrollBar>()->serve(this, axis);
    const Axis now = measure(axis);
    const float whole = std::max(now.window + now.hidden, 1.0f);
    glm::vec2 from = bar->transform().anchorMin(), to = bar->transform().anchorMax();
    from[axis] = std::clamp(now.scrolled / whole, 0.0f, 1.0f);
    to[axis] = std::clamp((now.scrolled + now.window) / whole, 0.0f, 1.0f);
    bar->transform().setAnchors(from, to);
    bar->setActive(now.hidden > nothing);
}

} // namespace engine
