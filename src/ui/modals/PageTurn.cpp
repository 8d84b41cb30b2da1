/*
 * Brings a screen in when it starts, then waits for the dialog on the same object to report its
 * closing, and sends a picture of the screen off in its place.
 */
#include "ui/modals/PageTurn.h"

#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "ui/modals/Afterimage.h"
#include "ui/modals/MonoModal.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

REGISTER(PageTurn, Component) {
    field("_content", &PageTurn::_content);
}

void PageTurn::started() {
    fade(object().component<CanvasGroup>(), 0, 0.18f).from();
    // With `from` the offset is the start, not the goal: the content begins 160 to the right and
    // ends where it was authored.
    moveAnchoredX(_content, 160, 0.32f).relative().from().ease(Ease::OutCubic);
    SoundPlayer::PlaySound("Meta/sliding_panel");
    if (const auto modal = object().component<MonoModal>())
        listen(modal->onClosing, [this] { leave(); });
}

void PageTurn::leave() {
    // Without a picture there is neither movement nor sound.
    if (const auto picture = Afterimage::Make(object(), 0.2f)) {
        moveAnchoredX(picture, 120, 0.2f).relative().ease(Ease::InQuad);
        SoundPlayer::PlaySound("Meta/woosh", 0.5f);
    }
}
