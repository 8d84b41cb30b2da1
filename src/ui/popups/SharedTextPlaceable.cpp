/*
 * Lets a word rise and vanish, with one number, the intensity, deciding its material, colour and
 * size.
 */
#include "ui/popups/SharedTextPlaceable.h"

#include "core/creation/Creation.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/popups/PopupEnd.h"

#include <cmath>

using namespace engine;

REGISTER(SharedTextPlaceable, Component) {
    field("_text", &SharedTextPlaceable::_text).required();
    field("_redLook", &SharedTextPlaceable::_redLook).required();
}

Ref<SharedTextPlaceable> SharedTextPlaceable::Make(std::string_view text, glm::vec3 position, float intensity) {
    const auto layer = CanvasManager::GetLayer(CanvasManager::Layer::TopMost);
    const auto word = Helpers::create("shared/sharedTextPlaceable", position, layer)->component<SharedTextPlaceable>();
    word->_text->setText(text);

    // A negative base with the exponent 1.4 below would give NaN.
    intensity = std::max(intensity, 0.0f);
    // At 10 the paleness is 0.6 and the word grows to about 1.5 times its size. Above 12.5 it
    // falls under 0.5 and the red look is used. From 25 on it stays 0, but the size still
    // increases.
    const float paleness = std::max(0.0f, 1 - intensity / 25);
    if (paleness < 0.5f)
        word->_text->setMaterial(word->_redLook);
    Sequence steps = Sequence::make();
    steps.append(moveAnchoredY(word, 100, 0.5f).relative())
        .join(tint(word->_text, {1, paleness, paleness, 1}, 0.5f))
        .join(scale(word->_text, 1 + std::pow(intensity, 1.4f) / 50, 0.5f))
        .wait(0.25f)
        .append(scale(word, 0.001f, 0.1f));
    // The last step shrinks the whole object, not just the text, whose own scale stays as it was.
    removeAtEnd(steps, word->object());
    return word;
}
