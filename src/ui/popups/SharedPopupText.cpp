/*
 * Announces a text in two stages. `Make` creates the object, stores the duration and the callback
 * and chooses the look; `started` then builds the sequence from those fields. It therefore counts
 * on `started` running after `Make` has filled them.
 */
#include "ui/popups/SharedPopupText.h"

#include "core/creation/Creation.h"
#include "data/tables/AnimationLength.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/popups/PopupEnd.h"

using namespace engine;

REGISTER(SharedPopupText, Component) {
    field("_textObj", &SharedPopupText::_textObj).required();
    field("_altTextObj", &SharedPopupText::_altTextObj).required();
    field("_burst", &SharedPopupText::_burst).required();
}

Ref<SharedPopupText> SharedPopupText::Make(std::string_view text, std::function<void()> callback, float duration,
                                           bool altText, bool showBurst) {
    const auto popup = Helpers::create<SharedPopupText>("shared/sharedPopupText");
    // Zero is a real duration, not the usual one: the pop-up then closes as soon as it has opened.
    popup->_duration = duration < 0 ? Helpers::animationLength("popup_text_default_display_time") : duration;
    popup->_callback = std::move(callback);
    popup->object().component<TieInDispatcher>()->dispatch(ValueMap{{"text", text}});
    popup->_burst->setActive(showBurst);
    popup->_textObj->setActive(!altText);
    popup->_altTextObj->setActive(altText);
    return popup;
}

void SharedPopupText::started() {
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::UI);
    Sequence steps = Sequence::make();
    // The duration covers only the wait; the times to open and close come on top of it.
    steps.append(scale(this, 1, Helpers::animationLength("popup_text_default_open_time")).ease(Ease::OutBack))
        .wait(_duration)
        .append(scale(this, 0.01f, Helpers::animationLength("popup_text_default_close_time")));
    // Registered before the destruction, whereas `removeAtEnd` would register a callback after it.
    // With `nobody` as its owner it isn't tied to this object.
    if (_callback)
        steps.onComplete(nobody, _callback);
    removeAtEnd(steps, object());
}
