#include "tools/stage/checks/Covered.h"

#include "editor/selection/DeadZone.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/rendering/Renderer.h"
#include "engine/object/Scene.h"
#include "engine/text/Text.h"
#include "engine/ui/ScrollView.h"
#include "tests/support/Sight.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <functional>

using namespace engine;

namespace stage {

namespace {

// Takes elements off the screen for as long as it lives. Nothing is laid out anew.
class Hidden {
public:
    explicit Hidden(const std::function<bool(const SceneObject &)> &isHidden) {
        sight::visit([&](const SceneObject &object) {
            if (auto *graphic = object.activeComponent<Graphic>(); graphic && isHidden(object)) {
                _alphas.emplace_back(graphic, graphic->alpha());
                graphic->setAlpha(0);
            }
        });
    }
    ~Hidden() {
        for (const auto &[graphic, alpha] : _alphas)
            graphic->setAlpha(alpha);
    }
    Hidden(const Hidden &) = delete;
    Hidden &operator=(const Hidden &) = delete;

private:
    std::vector<std::pair<Graphic *, float>> _alphas;
};

// The present screen with its texts and without them: where both are alike, no letter is seen.
struct Views {
    Pixels with = Renderer::readScreen();
    Pixels without;

    Views() {
        const Hidden texts([](const SceneObject &object) { return bool(object.activeComponent<Text>()); });
        without = Renderer::readScreen();
    }

    bool differ(const Rect &area) const {
        constexpr int leastChange = 6; // of 255
        const int left = std::max(int(area.x), 0), right = std::min(int(std::ceil(area.right())), with.width);
        const int top = std::max(with.height - int(std::ceil(area.top())), 0);
        const int bottom = std::min(with.height - int(area.y), with.height);
        for (int row = top; row < bottom; ++row) {
            const std::size_t start = std::size_t(row) * std::size_t(with.width);
            for (std::size_t at = (start + std::size_t(left)) * 4; at < (start + std::size_t(right)) * 4; ++at)
                if (std::abs(with.bytes[at] - without.bytes[at]) > leastChange)
                    return true;
        }
        return false;
    }
};

// The middle of a letter on the screen, which an icon that only touches it leaves free.
Rect middleOf(const Rect &letter) {
    constexpr float edge = 0.15f;
    return {letter.x + letter.width * edge, letter.y, letter.width * (1 - 2 * edge), letter.height};
}

// Of a text that isn't seen at all, nobody misses a letter.
bool isPartlySeen(const Text &text, const Views &views, const Views *lettersAlone = nullptr) {
    const Rect shown = sight::shownBounds(text.object());
    bool hasSeen = false, hasHidden = false;
    for (std::size_t i = 0; i < text.characterCount(); ++i) {
        const Rect letter = middleOf(text.characterOnScreen(i));
        const bool isCut = !shown.contains({letter.x, letter.y}) || !shown.contains({letter.right(), letter.top()});
        if (!text.isVisible(i) || letter.width < 1 || isCut)
            continue;
        const bool isSeen = views.differ(letter);
        hasSeen = hasSeen || isSeen;
        hasHidden = hasHidden || (!isSeen && (!lettersAlone || lettersAlone->differ(letter)));
    }
    return hasSeen && hasHidden;
}

const Canvas *canvasOf(const SceneObject &object) {
    const SceneObject *above = &object;
    while (above && !above->activeComponent<Canvas>())
        above = above->rawParent();
    return above ? above->activeComponent<Canvas>() : nullptr;
}

// What lies on another canvas, or outside the list in which the text scrolls, may slide over it.
bool belongsTogether(const SceneObject &picture, const SceneObject &text) {
    const Ref<ScrollView> list = ScrollView::around(text);
    return canvasOf(picture) == canvasOf(text) && (!list || picture.isBelow(list->object()));
}

} // namespace

std::vector<std::string> coveredTexts() {
    // In the level editor cards lie as somebody has put them, and menus open over its bars.
    if (Scene::first<DeadZone>())
        return {};
    const Views screen;
    if (screen.with.bytes.empty())
        return {};
    std::vector<const Text *> suspects;
    sight::visit([&](const SceneObject &object) {
        if (const auto *text = object.activeComponent<Text>();
            text && sight::isSeen(object) && isPartlySeen(*text, screen))
            suspects.push_back(text);
    });
    std::vector<std::string> covered;
    for (const Text *text : suspects) {
        const Hidden others([&](const SceneObject &object) { return !belongsTogether(object, text->object()); });
        const Views page;
        const Hidden pictures([](const SceneObject &object) { return !object.activeComponent<Text>(); });
        const Views letters; // a no-break space has none
        if (isPartlySeen(*text, page, &letters))
            covered.push_back(sight::pathOf(text->object()) + ": the text \"" + text->inWords() +
                              "\" lies partly behind a picture");
    }
    return covered;
}

} // namespace stage
