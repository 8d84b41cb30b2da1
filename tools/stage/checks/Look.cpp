/*
 * Finds flaws in the texts and buttons of the present screen and words them as sentences. One
 * visit to the scene judges a seen text first and, if that is in order, the button on the same
 * object, so an object gives at most one sentence here; covered texts are added at the end. A text
 * is measured against its own rectangle before the masks, the screen's edge and the safe area, and
 * the measure against the rectangle also serves alone while things move.
 */
#include "tools/stage/checks/Look.h"

#include "editor/selection/DeadZone.h"
#include "engine/device/Screen.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Mask.h"
#include "engine/text/InputField.h"
#include "engine/text/Text.h"
#include "engine/text/Translations.h"
#include "engine/ui/Control.h"
#include "engine/ui/ScrollView.h"
#include "engine/value/Pattern.h"
#include "tests/support/Sight.h"
#include "tools/stage/checks/Covered.h"
#include "ui/modals/MonoModal.h"

#include <cmath>
#include <glm/common.hpp>

using namespace engine;

namespace stage {

namespace {

using Flaw = std::optional<std::string>;

constexpr float finger = 88; // reference pixels
constexpr float mouse = 44;  // enough on the bars of the level editor
constexpr float tolerance = 1;

// A scrolling axis takes the coordinate of the safe area's centre and so can't fail, while the
// other is still judged: in a vertical list a character too far left is found, one too low isn't.
bool isUnderNotch(const SceneObject &object, glm::vec2 point) {
    const Rect safe = Screen::safeArea();
    const Ref<ScrollView> list = ScrollView::around(object);
    // Along an axis on which it scrolls, a player can bring it out.
    if (list && list->horizontal())
        point.x = safe.centre().x;
    if (list && list->vertical())
        point.y = safe.centre().y;
    return !safe.contains(point);
}

// One such as "1234" that is no year.
bool hasPlainNumber(const std::string &words) {
    // The look behind skips the tail of a longer or grouped number, the look ahead passes 1800 to
    // 2199 as years. Its word boundary keeps that to four digits: 2024 passes, 20245 is reported.
    static const Pattern plain(R"((?<![\d.,])(?!(?:1[89]|2[01])\d\d\b)[1-9]\d{3,})");
    return plain.matches(words);
}

// What players write.
bool isOfAnyLength(const Text &text) {
    return text.object().componentAbove<InputField>() || (text.mayBeCut() && text.overflow() == TextOverflow::Ellipsis);
}

Flaw misfitOf(const Text &text) {
    if (isOfAnyLength(text))
        return std::nullopt;
    const std::string quoted = "the text \"" + text.inWords() + "\"";
    if (text.isCut())
        return quoted + " is cut";
    if (hasPlainNumber(text.inWords()))
        return quoted + " has a number without separators; see Helpers::Grouped";
    for (std::size_t i = 0; i < text.characterCount(); ++i)
        if (text.isVisible(i) && !text.object().transform().rect().contains(text.characterPlace(i).centre()))
            return quoted + " runs out of its rectangle";
    return std::nullopt;
}

Flaw flawOf(const Text &text) {
    const SceneObject &object = text.object();
    // Comes before the exemption for texts of any length, so that a missing key is told there too.
    for (const std::string &key : Translations::missingKeys())
        if (sight::containsWords(text.text(), "@" + key))
            return "the key " + key + " is missing";
    if (const Flaw misfit = misfitOf(text); misfit || isOfAnyLength(text))
        return misfit;
    const std::string quoted = "the text \"" + text.inWords() + "\"";
    const bool scrolls = bool(ScrollView::around(object));
    for (std::size_t i = 0; i < text.characterCount(); ++i) {
        if (!text.isVisible(i))
            continue;
        // Within a list, a character behind the mask can be scrolled into view. The safe area is
        // still asked below, as isUnderNotch itself leaves out the axes that scroll.
        if (!scrolls && !sight::shownBounds(object).contains(text.characterOnScreen(i).centre()))
            return quoted + " is cut by a mask or the edge of the screen";
        if (isUnderNotch(object, text.characterOnScreen(i).centre()))
            return quoted + " lies outside the safe area";
    }
    return std::nullopt;
}

// The rectangle on the screen around everything that takes the button's taps. Its width is below 0 when nothing does.
Rect tapArea(const SceneObject &button) {
    // The corners begin inside out, so the first part sets both. Without a part the width is minus
    // infinity, which flawOfButton takes for no tap area.
    glm::vec2 low(INFINITY), high(-INFINITY);
    sight::visit(button, [&](const SceneObject &part) {
        const auto *graphic = part.activeComponent<Graphic>();
        if (!graphic || !graphic->takesTaps() || sight::receiver(part) != &button)
            return;
        const Rect area = sight::bounds(part);
        low = glm::min(low, {area.x, area.y});
        high = glm::max(high, {area.right(), area.top()});
    });
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// What the masks around the button leave of its area, however the lists between them are scrolled.
glm::vec2 sizeInsideMasks(const SceneObject &button, const Rect &area) {
    glm::vec2 low(area.x, area.y), high(area.right(), area.top());
    glm::bvec2 scrolls(false);
    for (const SceneObject *above = &button; !above->activeComponent<Canvas>() && (above = above->rawParent());) {
        if (!above->activeComponent<Mask>())
            continue;
        if (const Ref<ScrollView> list = above->componentAbove<ScrollView>())
            scrolls = scrolls || glm::bvec2(list->horizontal(), list->vertical());
        const Rect mask = sight::bounds(*above);
        // Where an axis scrolls, mix keeps the old edge, for this mask and those further out. A
        // button from 0 to 100 under a mask from 40 to 200 keeps a width of 60, or all 100 if the
        // list scrolls sideways.
        low = glm::mix(glm::max(low, {mask.x, mask.y}), low, scrolls);
        high = glm::mix(glm::min(high, {mask.right(), mask.top()}), high, scrolls);
    }
    return high - low;
}

// Along an axis on which it scrolls or fills the screen, as a shade does, it is where it should be.
bool leavesSafeArea(const SceneObject &button, const Rect &area) {
    const Rect safe = Screen::safeArea();
    const Ref<ScrollView> list = ScrollView::around(button);
    // How far the area reaches past the safe area on its worse side. With a safe area from 0 to
    // 1000 and a button from 950 to 1050 it is 500 + (100 - 1000) / 2 = 50; inside it is 0 or
    // less.
    const glm::vec2 overhang = glm::abs(area.centre() - safe.centre()) + (area.size() - safe.size()) / 2.0f;
    const auto leaves = [&](int axis, bool scrolls) {
        return !scrolls && overhang[axis] > tolerance && area.size()[axis] < float(Screen::size()[axis]) - tolerance;
    };
    return leaves(0, list && list->horizontal()) || leaves(1, list && list->vertical());
}

// A bar that has slid away takes its buttons along, but a dialog that is seen needs all of its own.
bool isLost(const SceneObject &button) {
    const Ref<MonoModal> dialog = button.componentAbove<MonoModal>();
    // The whole area must be above 0 as well, or a button without any size would pass for one that
    // was pushed off the screen.
    const Rect shown = sight::shownBounds(button), whole = sight::bounds(button);
    return dialog && shown.width * shown.height == 0 && whole.width * whole.height > 0 &&
           !button.componentAbove<Mask>() && sight::isSeen(dialog->object());
}

Flaw flawOfButton(const SceneObject &button) {
    if (isLost(button))
        return "the button lies outside the screen";
    const Rect area = tapArea(button);
    if (const auto *control = button.activeComponent<Control>();
        control && control->isReallyInteractable() && area.width < 0 && sight::isSeen(button))
        return "nothing in the button takes taps; give it a picture or a HitArea";
    // The two flaws above can themselves keep a button from being tapped, so they must be looked
    // for before this return. Place and size matter only for one within reach.
    if (!sight::isWithinReach(button))
        return std::nullopt;
    if (leavesSafeArea(button, area))
        return "the button lies outside the safe area";
    const Ref<Canvas> canvas = button.outermostComponent<Canvas>();
    // Turns screen pixels into the reference pixels of the limits: 132 at a scale of 1.5 are 88, a
    // full finger.
    const glm::vec2 size = sizeInsideMasks(button, area) / (canvas ? canvas->scaleFactor() : 1);
    // A tab at the left edge of the safe area may be half a finger wide if it is two fingers high:
    // with the tolerance, 43 by 175 passes.
    const bool isEdgeTab = area.x < Screen::safeArea().x + tolerance && size.x >= finger / 2 - tolerance &&
                           size.y >= 2 * finger - tolerance;
    const float least = button.componentAbove<DeadZone>() ? mouse : finger;
    if (!isEdgeTab && std::min(size.x, size.y) < least - tolerance)
        return "the button is smaller than a finger: " + std::to_string(std::lround(size.x)) + " × " +
               std::to_string(std::lround(size.y));
    return std::nullopt;
}

} // namespace

std::vector<std::string> flawsOnScreen() {
    std::vector<std::string> flaws;
    sight::visit([&](const SceneObject &object) {
        const auto *text = object.activeComponent<Text>();
        Flaw flaw = text && sight::isSeen(object) ? flawOf(*text) : std::nullopt;
        // The links of a text take clicks too, and are only as high as its lines.
        if (!flaw && object.activeComponent<IPointerClick>() && (!text || object.activeComponent<Control>()))
            flaw = flawOfButton(object);
        if (flaw)
            flaws.push_back(sight::pathOf(object) + ": " + *flaw);
    });
    for (std::string &covered : coveredTexts())
        flaws.push_back(std::move(covered));
    return flaws;
}

// Leaves out masks, screen and safe area, because an object that is still sliding in may lie
// beyond them without being wrong.
std::vector<std::string> textsThatDoNotFit() {
    std::vector<std::string> misfits;
    sight::visit([&](const SceneObject &object) {
        const auto *text = object.activeComponent<Text>();
        if (const Flaw misfit = text && sight::isSeen(object) ? misfitOf(*text) : std::nullopt)
            misfits.push_back(sight::pathOf(object) + ": " + *misfit);
    });
    return misfits;
}

} // namespace stage
