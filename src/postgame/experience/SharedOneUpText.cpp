/*
 * Creates a number on the UI layer, puts it over an object and lets it rise, all within one static
 * call. The end of the rise is where the callback runs and where the number is destroyed or left
 * standing; the fade runs beside it and decides nothing.
 */
#include "postgame/experience/SharedOneUpText.h"

#include "core/creation/Creation.h"
#include "core/values/Formatting.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "ui/canvas/CanvasManager.h"

using namespace engine;

static constexpr float height = 300;

REGISTER(SharedOneUpText, Component) {
    field("_text", &SharedOneUpText::_text).required();
}

Ref<SharedOneUpText> SharedOneUpText::Make(const Ref<SceneObject> &onTopOf, glm::vec2 positionOffset, int endValue,
                                           std::function<void()> callback, int /*startValue*/, bool /*tween*/,
                                           PostAnimationHandler postAnimationHandler, float duration, bool fade) {
    const auto number = Helpers::create("shared/sharedOneUpText", {}, CanvasManager::GetLayer(CanvasManager::Layer::UI))
                            ->component<SharedOneUpText>();
    Transform &place = number->object().transform();
    // The world position has to come first, as setting it after the offset would overwrite the
    // offset. Without an object the offset counts from where the number was created.
    if (onTopOf)
        place.setWorldPosition(onTopOf->transform().worldPosition());
    place.setAnchoredPosition(place.anchoredPosition() + positionOffset);
    number->_text->setText(Helpers::Grouped(endValue));
    // The parameter `fade` hides the function of that name, hence the qualified call.
    if (fade)
        engine::fade(number->_text, 0, duration).ease(Ease::InQuart); // late, so that it can be read
    moveLocalY(number, height, duration).relative().onComplete(number.get(), [=] {
        if (callback)
            callback();
        // Tested after the callback, which may itself have destroyed the number.
        if (number && postAnimationHandler == PostAnimationHandler::Destroy)
            number->object().destroy();
    });
    return number;
}
