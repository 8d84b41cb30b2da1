/*
 * Makes a small pop-up with a text, a picture or both, and lets it rise, appear and grow in one
 * sequence. With `kill` the sequence goes on to fade and destroy it; without, the pop-up stays and
 * its holder can still count its number up through `updateDisplayValue`.
 */
#include "ui/popups/SharedQuickPopUp.h"

#include "core/creation/Content.h"
#include "core/creation/Creation.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/popups/PopupEnd.h"
#include "ui/text/PolishingTextTween.h"

using namespace engine;

REGISTER(SharedQuickPopUp, Component) {
    field("_displayImage", &SharedQuickPopUp::_displayImage).required();
    field("_displayText", &SharedQuickPopUp::_displayText).required();
    field("_canvasGroup", &SharedQuickPopUp::_canvasGroup).required();
    field("_xpTween", &SharedQuickPopUp::_xpTween).required();
    field("_Mats", &SharedQuickPopUp::_Mats);
}

Ref<SharedQuickPopUp> SharedQuickPopUp::Make(glm::vec3 position, float yOffset, float duration, float scale, bool kill,
                                             std::string_view displayText, std::string_view displayImagePath,
                                             ColoredText textColor, Callback callback, const Ref<SceneObject> &parent) {
    const auto place = parent ? parent : CanvasManager::GetLayer(CanvasManager::Layer::TopMost);
    const auto popup = Helpers::create("shared/sharedQuickPopUp", position, place)->component<SharedQuickPopUp>();
    popup->show(displayText, displayImagePath, textColor);

    Sequence steps = Sequence::make();
    // `relative` makes the offset a distance: from y 200 an offset of 50 leads to 250. With a
    // duration of 0.9 the fade and the growth are done after 0.3 seconds, while the rise goes on.
    // The parameter `scale` hides the function of that name, hence `engine::scale`.
    steps.append((parent ? moveLocalY(popup, yOffset, duration) : moveWorldY(popup, yOffset, duration)).relative())
        .join(fade(popup->_canvasGroup, 1, duration / 3))
        .join(engine::scale(popup, scale, duration / 3));
    // This fade lengthens the sequence, so with `kill` the callback comes 0.4 seconds later. It is
    // also registered after the destruction and must not count on the pop-up.
    if (kill)
        removeAtEnd(steps.append(fade(popup->_canvasGroup, 0, 0.4f)), popup->object());
    if (callback)
        steps.onComplete(nobody, std::move(callback));
    return popup;
}

void SharedQuickPopUp::show(std::string_view text, std::string_view imagePath, ColoredText colour) {
    _displayImage->object().setActive(!imagePath.empty());
    Helpers::SetContent(_displayImage, imagePath);
    // The enum's value is the index: Red is 0, Green is 1. If too few materials are authored, the
    // text keeps the one it has.
    if (std::size_t(colour) < _Mats.size())
        _displayText->setMaterial(_Mats[std::size_t(colour)]);
    _displayText->object().setActive(!text.empty());
    _displayText->setText(text);
}

void SharedQuickPopUp::updateDisplayValue(std::string_view startValue, std::string_view endValue, Callback callback) {
    // The first call sets the start without animation, so that the second counts from there: "5"
    // and "12" run from 5 to 12. Only the second carries the callback.
    _xpTween->setValue(convert::toInt32(startValue), PolishingTextTween::AnimationMode::Never);
    _xpTween->setValue(convert::toInt32(endValue), PolishingTextTween::AnimationMode::Always, std::move(callback));
}
