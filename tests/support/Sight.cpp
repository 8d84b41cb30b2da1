/*
 * Decides what a player could see and hit, from the scene's objects, their canvases, masks and
 * opacity. `anyPart` is the walk beneath nearly everything: it leaves out inactive and faint
 * objects with all below them. Seeing samples points at which an object draws and looks for
 * pictures drawn later over them; hitting asks the engine's own hit test at such points. `find`
 * reads a path, searches by that same walk and sorts the foremost first, which `obstacle` and the
 * driver rely on. Nothing is remembered between calls, so each answer holds for the current frame.
 */
#include "tests/support/Sight.h"

#include "engine/device/Screen.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/HitArea.h"
#include "engine/draw/Mask.h"
#include "engine/input/HitTest.h"
#include "engine/object/Scene.h"
#include "engine/text/Markup.h"
#include "engine/text/Text.h"
#include "engine/ui/Control.h"
#include "engine/value/Convert.h"

#include <algorithm>
#include <glm/common.hpp>
#include <map>
#include <span>
#include <unicode/uchar.h>
#include <unicode/unistr.h>

using namespace engine;

namespace sight {

namespace {

constexpr float faint = 0.1f; // an opacity below which nobody notices a thing

// The groups multiply from the object up to its root: 0.5 within 0.1 gives 0.05, which is faint
// although neither group is by itself.
float opacity(const Object &object) {
    float product = 1;
    for (const Object *above = &object; above; above = above->rawParent())
        if (const auto *group = above->activeComponent<CanvasGroup>())
            product *= group->alpha();
    return product;
}

const Canvas *canvasOf(const Object &object) {
    for (const Object *above = &object; above; above = above->rawParent())
        if (const auto *canvas = above->activeComponent<Canvas>())
            return canvas;
    return nullptr;
}

// What compares as larger is drawn later.
std::vector<std::size_t> drawingOrder(const Object &object) {
    // The list is gathered from the object upwards and then reversed, so the canvas weighs most,
    // then the root, then each level below. In canvas 1, the third child of the first root has {1,
    // 0, 2}. Its parent has {1, 0}, which compares as smaller, so a child lies over its parent. An
    // object without a canvas gets a place after all canvases.
    std::vector<std::size_t> places;
    for (const Object *above = &object; above; above = above->rawParent())
        places.push_back(above->siblingIndex());
    const auto &canvases = Canvas::all();
    places.push_back(std::size_t(std::ranges::find(canvases, canvasOf(object), &Ref<Canvas>::get) - canvases.begin()));
    std::ranges::reverse(places);
    return places;
}

Rect overlap(const Rect &one, const Rect &other) {
    const float x = std::max(one.x, other.x), y = std::max(one.y, other.y);
    // Areas that don't meet get a width or height of 0, not a negative one: from 0 to 10 and from
    // 20 to 30 gives x = 20 and width 0.
    return {x, y, std::max(std::min(one.right(), other.right()) - x, 0.0f),
            std::max(std::min(one.top(), other.top()) - y, 0.0f)};
}

Rect clipped(Rect area, const Object &object) {
    // The climb comes before the look for a mask, so an object's own mask doesn't clip it. It ends
    // at the nearest canvas, whose own mask still counts; masks beyond that don't.
    for (const Object *above = &object; !above->activeComponent<Canvas>() && (above = above->rawParent());)
        if (above->activeComponent<Mask>())
            area = overlap(area, bounds(*above));
    return overlap(area, {0, 0, float(Screen::size().x), float(Screen::size().y)});
}

// Points all over the area, its middle first.
void spread(const Rect &area, std::vector<glm::vec2> &points) {
    if (area.width < 1 || area.height < 1)
        return;
    // Five shares each way make 25 points. Those near the edges find an object of which only a rim
    // peeks out.
    constexpr float shares[] = {0.5f, 0.3f, 0.7f, 0.03f, 0.97f};
    for (const float across : shares)
        for (const float up : shares)
            points.emplace_back(area.x + across * area.width, area.y + up * area.height);
}

// Points of the screen at which the object itself draws, or takes taps without drawing. A text draws at its letters.
std::vector<glm::vec2> ownPoints(const Object &object) {
    std::vector<glm::vec2> points;
    if (!canvasOf(object) || !(paints(object) || object.activeComponent<HitArea>()))
        return points;
    const auto *text = object.activeComponent<Text>();
    if (!text)
        spread(clipped(bounds(object), object), points);
    // Hidden letters and those clipped away give no point, so a text scrolled out of its mask
    // draws nowhere.
    for (std::size_t i = 0; text && i < text->characterCount(); ++i)
        if (const Rect place = clipped(text->characterOnScreen(i), object);
            text->isVisible(i) && place.width > 0 && place.height > 0)
            points.push_back(place.centre());
    return points;
}

// The picture that hides the object at that point, if there is one.
const Object *cover(const Object &object, glm::vec2 point) {
    // Texts don't hide what is behind them, since one sees between their letters. Neither do hit
    // areas, which take taps but paint nothing.
    for (const Ref<Object> &hit : HitTest::all(point))
        if (paints(*hit) && !hit->activeComponent<Text>() && drawingOrder(*hit) > drawingOrder(object))
            return hit.get();
    return nullptr;
}

template <class Test> bool anyPart(const Object &object, const Test &test) {
    if (!object.isActive() || opacity(object) < faint)
        return false;
    // The object comes before its children, and the first part that passes ends the walk. A test
    // that always says false therefore visits all parts.
    return test(object) ||
           std::ranges::any_of(object.rawChildren(), [&](const Object *child) { return anyPart(*child, test); });
}

// A tap on a row isn't one on the button in it; a tap on a button's label is one on the button.
bool reaches(const Object &object, glm::vec2 point) {
    const Ref<Object> hit = HitTest::topmost(point);
    if (!hit)
        return false;
    // An object without a tap handler, such as a plain group, is reached through whatever lies
    // below it, even a button.
    if (!handlesTaps(object) && hit->isBelow(object))
        return true;
    // Otherwise both must lead to the same handler. The label leads to its button, so it reaches
    // it; the button in a row leads to itself and not to the row. The first check keeps two
    // objects without any handler from counting as equal.
    return receiver(object) && receiver(*hit) == receiver(object);
}

bool isNamed(const Object &object, std::string_view name) {
    constexpr std::string_view copy = "(Clone)";
    std::string_view own = object.name();
    // The marks are taken off one at a time with a comparison before each, so "row(Clone)(Clone)"
    // answers to "row", to "row(Clone)" and to its full name.
    while (own != name && own.ends_with(copy))
        own.remove_suffix(copy.size());
    return own == name;
}

// One name of a path. Place 0 stands for all of that name.
struct Step {
    std::string_view name;
    std::size_t place = 0;
};

Step readStep(std::string_view text) {
    const std::size_t open = text.find('[');
    if (text.empty() || open == 0)
        throw std::invalid_argument("a name is missing in the path");
    if (open == std::string_view::npos)
        return {text};
    // In "row[2]" the bracket is at 3 and the length is 6, so one character is read from position
    // 4. For "row[" the length wraps around, but `substr` cuts it to the empty rest.
    const auto place = convert::parseInteger(text.substr(open + 1, text.size() - open - 2));
    if (!text.ends_with(']') || !place || *place < 1)
        throw std::invalid_argument("a place is written as in row[1], and counts from 1");
    return {text.substr(0, open), std::size_t(*place)};
}

std::vector<Step> readPath(std::string_view path) {
    std::vector<Step> steps;
    // "row[2]/buy" gives row with place 2 and buy with place 0. A slash at either end, or two in a
    // row, leaves an empty name, which throws. The names point into the path's text, which must
    // outlive the steps.
    for (std::size_t slash; (slash = path.find('/')) != std::string_view::npos; path.remove_prefix(slash + 1))
        steps.push_back(readStep(path.substr(0, slash)));
    steps.push_back(readStep(path));
    return steps;
}

// Searches below the parent, or everywhere when that is null.
void search(const Object *parent, std::span<const Step> path, Question counts, std::vector<const Object *> &found) {
    const Step &step = path.front();
    std::size_t place = 0;
    const auto consider = [&](const Object &object) {
        // The walk begins with the parent itself, which isn't below itself.
        if (&object == parent || !isNamed(object, step.name))
            return;
        // Just the objects that pass the question are counted, in the order of the walk and at any
        // depth: if the first of three rows is hidden from it, row[2] is the third. Without a
        // place, a name in the middle of a path isn't asked at all; the last one decides.
        if (step.place && (!counts(object) || ++place != step.place))
            return;
        if (path.size() > 1)
            search(&object, path.subspan(1), counts, found);
        else if (counts(object) && std::ranges::find(found, &object) == found.end())
            found.push_back(&object);
    };
    if (parent)
        visit(*parent, consider);
    else
        visit(consider);
}

// Whether a word or a number goes on from its last character, `edge`, through the two that follow.
bool goesOn(char16_t edge, char16_t next, char16_t afterNext) {
    // Chinese and Japanese have no spaces between their words.
    const auto isLetter = [](char16_t unit) { return u_isalnum(unit) && (unit < 0x2E80 || unit > 0x9FFF); };
    constexpr std::u16string_view inNumbers = u".,:\u00A0\u202F";
    // In "1,500" the 1 goes on, because a digit follows the comma. In "1, 2" a space follows it,
    // so the number ends there.
    return (isLetter(edge) && isLetter(next)) ||
           (u_isdigit(edge) && inNumbers.find(next) != std::u16string_view::npos && u_isdigit(afterNext));
}

} // namespace

bool paints(const Object &object) {
    const auto *graphic = object.activeComponent<Graphic>();
    // The colour's own alpha counts together with the groups': 0.3 in a group of 0.3 gives 0.09,
    // which is too faint.
    return graphic && !object.activeComponent<HitArea>() && graphic->tintedColour().alpha * opacity(object) >= faint;
}

bool isDrawn(const Object &object) {
    return anyPart(object, [](const Object &part) { return !ownPoints(part).empty(); });
}

bool isSeen(const Object &object) {
    return anyPart(object, [&](const Object &part) {
        // One free point is enough. What lies below the object doesn't hide it: an icon that fills
        // a button leaves the button seen.
        return std::ranges::any_of(ownPoints(part), [&](glm::vec2 point) {
            const Object *const hiding = cover(part, point);
            return !hiding || hiding->isBelow(object);
        });
    });
}

bool isWithinReach(const Object &object) {
    return isSeen(object) && (!handlesTaps(object) || tapPoint(object));
}

bool handlesTaps(const Object &object) {
    return object.activeComponent<IPointerClick>() || object.activeComponent<IPointerDown>();
}

bool handlesDrags(const Object &object) {
    return object.activeComponent<IDrag>();
}

const Object *receiver(const Object &object) {
    // The search begins with the object itself and gives null when nothing up to the root handles
    // taps.
    const Object *above = &object;
    while (above && !handlesTaps(*above))
        above = above->rawParent();
    return above;
}

std::optional<glm::vec2> tapPoint(const Object &object) {
    std::optional<glm::vec2> found;
    anyPart(object, [&](const Object &part) {
        std::vector<glm::vec2> points;
        spread(shownBounds(part), points);
        // The points come from the part, but the question is about the whole object. So a button
        // without a size of its own can be hit at its label.
        const auto point = std::ranges::find_if(points, [&](glm::vec2 each) { return reaches(object, each); });
        if (point != points.end())
            found = *point;
        return found.has_value();
    });
    return found;
}

std::vector<Link> links(const Object &object) {
    const auto *text = object.activeComponent<Text>();
    if (!text || !text->takesTaps())
        return {};
    std::map<std::string, glm::vec2> points; // by the link's id
    for (std::size_t i = 0; i < text->characterCount(); ++i) {
        const Rect place = clipped(text->characterOnScreen(i), object);
        const glm::vec2 point = place.centre();
        if (text->isVisible(i) && place.width > 0 && place.height > 0 && reaches(object, point))
            points.try_emplace(text->linkAt(point), point);
    }
    Markup markup;
    markup.read(text->text(), text->markup(), text->escapes());
    std::vector<Link> found;
    for (std::size_t i = 0; i < markup.names.size(); ++i) {
        std::u16string words;
        // A span knows its start alone: it ends where the next one starts, the last one with the
        // text. A link may have several, for instance when its style changes midway, so their
        // words are joined.
        for (std::size_t span = 0; span < markup.spans.size(); ++span)
            if (const auto start = markup.spans[span].start; markup.spans[span].link == int(i))
                words += markup.text.substr(start, span + 1 < markup.spans.size() ? markup.spans[span + 1].start - start
                                                                                  : std::u16string::npos);
        // A link without a letter that can be hit has no point and is left out.
        if (const auto point = points.find(markup.names[i]); point != points.end())
            icu::UnicodeString(words.c_str()).toUTF8String(found.emplace_back("", point->second).words);
    }
    return found;
}

Rect bounds(const Object &object) {
    // The upright box around the four corners, which for a turned object is larger than the
    // object.
    const auto corners = object.transform().worldCorners();
    glm::vec3 low = corners[0], high = corners[0];
    for (const glm::vec3 &corner : corners) {
        low = glm::min(low, corner);
        high = glm::max(high, corner);
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Rect shownBounds(const Object &object) {
    return clipped(bounds(object), object);
}

void visit(const std::function<void(const Object &)> &visitor) {
    for (const Object *top : Scene::topLevel())
        visit(*top, visitor);
}

void visit(const Object &top, const std::function<void(const Object &)> &visitor) {
    anyPart(top, [&](const Object &part) {
        visitor(part);
        // Never satisfied, so the walk goes on to the end.
        return false;
    });
}

std::vector<const Object *> find(std::string_view path, Question counts) {
    std::vector<const Object *> found;
    search(nullptr, readPath(path), counts, found);
    // Sorted downwards by the order of drawing, so the front of the list is what lies on top.
    std::ranges::sort(found, std::greater(), [](const Object *object) { return drawingOrder(*object); });
    return found;
}

std::string pathOf(const Object &object) {
    return (object.rawParent() ? pathOf(*object.rawParent()) + "/" : "") + std::string(object.name());
}

std::string obstacle(std::string_view path) {
    const auto drawn = find(path, isDrawn);
    // Even the question that accepts everything finds no inactive or faint objects, since the walk
    // skips them. That tells a missing object from one that is there but draws nothing.
    if (drawn.empty())
        return find(path, [](const Object &) { return true; }).empty()
                   ? "no such object is shown"
                   : "it draws nothing, or lies outside the screen or its mask";
    const Object &object = *drawn.front();
    // Just the middle of the foremost object is tried, so the answer explains a tap that failed;
    // it doesn't tell whether one would.
    const Ref<Object> hit = HitTest::topmost(shownBounds(object).centre());
    if (hit && !hit->isBelow(object) && drawingOrder(*hit) > drawingOrder(object))
        return "it lies behind " + pathOf(*hit) + ", which takes taps";
    return "it takes no taps";
}

std::vector<std::string> words(const Object &object) {
    std::vector<std::string> all;
    for (const Component *component : object.rawComponents())
        if (std::string own = component->inWords(); component->isActive() && !own.empty())
            all.push_back(std::move(own));
    // Added after the components' own words, so a control that can't be used is known by it even
    // if it says nothing itself.
    if (const auto *control = object.activeComponent<Control>(); control && !control->isReallyInteractable())
        all.emplace_back("disabled");
    return all;
}

bool containsWords(std::string_view whole, std::string_view text) {
    const auto all = icu::UnicodeString::fromUTF8(whole), part = icu::UnicodeString::fromUTF8(text);
    // Each occurrence is tried: in "15 5", the first 5 belongs to 15 and is refused, the second
    // one counts.
    for (int first = all.indexOf(part); first >= 0; first = all.indexOf(part, first + 1)) {
        const int last = first + part.length() - 1; // beyond its ends, the string has a character that is none
        // A minus belongs to the number unless a letter or digit stands before it: "5" isn't found
        // in "-5", but it is in "3-5".
        const bool hasMinus = u_isdigit(all[first]) && all[first - 1] == u'-' && !u_isalnum(all[first - 2]);
        // The same question goes both ways, backwards from the first character and forwards from
        // the last. So neither "1" nor "500" is found in "1,500".
        if (!hasMinus && !goesOn(all[first], all[first - 1], all[first - 2]) &&
            !goesOn(all[last], all[last + 1], all[last + 2]))
            return true;
    }
    return false;
}

} // namespace sight
