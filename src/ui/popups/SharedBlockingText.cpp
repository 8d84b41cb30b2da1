/*
 * Puts the panel on the UI layer, sets its text, and slides the panel and the text together
 * between authored markers. `show` and `hide` share one sequence, `_slide`, and each replaces
 * whatever is still running, so a panel can be turned back halfway. Hiding ends in destruction, so
 * a finished `hide` can't be followed by another `show`.
 */
#include "ui/popups/SharedBlockingText.h"

#include "core/creation/Creation.h"
#include "engine/motion/Tween.h"
#include "engine/object/Callbacks.h"
#include "engine/object/Register.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/popups/PopupEnd.h"

using namespace engine;

REGISTER(SharedBlockingText, Component) {
    field("_blockingTransform", &SharedBlockingText::_blockingTransform).required();
    field("_textTransform", &SharedBlockingText::_textTransform).required();
    field("_blockingHidden", &SharedBlockingText::_blockingHidden).required();
    field("_blockingVisible", &SharedBlockingText::_blockingVisible).required();
    field("_textHidden", &SharedBlockingText::_textHidden).required();
    field("_textVisible", &SharedBlockingText::_textVisible).required();
    field("_showTime", &SharedBlockingText::_showTime);
    field("_hideTime", &SharedBlockingText::_hideTime);
    method("show", &SharedBlockingText::show);
    method("hide", &SharedBlockingText::hide);
}

// It lies on its layer from the first moment: the markers of a `show` in this frame must be in their places.
Ref<SharedBlockingText> SharedBlockingText::Make(std::string_view text, Callback onHidden, Callback onShown) {
    const auto layer = CanvasManager::GetLayer(CanvasManager::Layer::UI);
    const auto panel = Helpers::create("shared/sharedBlockingText", {}, layer)->component<SharedBlockingText>();
    // `show` and `hide` hand over the stored callbacks on each call; `once` keeps them to a single
    // run.
    panel->_onHidden = once(std::move(onHidden));
    panel->_onShown = once(std::move(onShown));
    panel->object().component<TieInDispatcher>()->dispatch(ValueMap{{"displayText", text}});
    return panel;
}

void SharedBlockingText::show() {
    slide(_blockingVisible, _textVisible, _showTime).onComplete(this, _onShown);
}

void SharedBlockingText::hide() {
    // `_onHidden` is bound to this panel, so it is registered ahead of the destruction.
    removeAtEnd(slide(_blockingHidden, _textHidden, _hideTime).onComplete(this, _onHidden), object());
}

Sequence &SharedBlockingText::slide(const Object &panelMarker, const Object &textMarker, float seconds) {
    // Ends the slide under way, or two sequences would pull the same transforms to different
    // places.
    _slide.kill();
    _slide = Sequence::make();
    // The targets are local positions, which fit only because each marker is a sibling of what
    // moves to it. `join` runs both moves side by side, so the slide lasts `seconds`, not twice
    // that.
    return _slide.append(moveLocal(_blockingTransform, panelMarker->transform().localPosition(), seconds))
        .join(moveLocal(_textTransform, textMarker->transform().localPosition(), seconds));
}
