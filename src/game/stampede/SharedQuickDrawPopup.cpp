/*
 * Pops up a sign with an icon, holds it for the given time, then flies the icon into a target and
 * leaves it there. `make` leads to `flyIcon` and that to `finish`, each by the end of a sequence.
 * Without a target the flight is skipped, but the callback still comes.
 */
#include "game/stampede/SharedQuickDrawPopup.h"

#include "core/creation/Creation.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "ui/animation/ABAnimation.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

REGISTER(SharedQuickDrawPopup, Component) {
    field("_icon", &SharedQuickDrawPopup::_icon).required();
    field("_sign", &SharedQuickDrawPopup::_sign).required();
    field("_popupText", &SharedQuickDrawPopup::_popupText).required();
}

Ref<SharedQuickDrawPopup> SharedQuickDrawPopup::Make(const Object &iconTarget, const std::string &overrideText,
                                                     float duration, Callback callback, bool playGunshot) {
    const auto popup = Helpers::create<SharedQuickDrawPopup>("shared/sharedQuickDrawPopup");
    popup->make(iconTarget, overrideText, duration, std::move(callback), playGunshot);
    return popup;
}

void SharedQuickDrawPopup::make(const Object &iconTarget, const std::string &overrideText, float duration,
                                Callback callback, bool playGunshot) {
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::Modal); // a shot brings the cards forward
    // An empty text keeps the one that the popup was created with.
    if (!overrideText.empty())
        _popupText->setText(overrideText);
    _iconTarget = iconTarget;
    _callback = std::move(callback);
    SoundPlayer::PlaySound(playGunshot ? "Generic/Rise07" : "Generic/Rise06");
    object().transform().setScale(0);
    // The wait starts after the 0.75 seconds of growing, so a duration of 1 sends the icon off
    // after 1.75 seconds.
    Sequence::make().append(scale(this, 1, 0.75f).ease(Ease::OutElastic)).wait(duration).call(this, [this] {
        flyIcon();
    });
}

void SharedQuickDrawPopup::flyIcon() {
    if (!_iconTarget)
        return finish();
    constexpr float seconds = 0.5f;
    Sequence::make()
        .append(ABAnimation::Anim_SimpleMove(Sequence::make(), _icon, _iconTarget, seconds))
        .join(resize(_icon, _iconTarget->parent()->transform().rect().size(), seconds))
        .join(scale(_sign, 0, 0.2f).ease(Ease::InBack))
        .call(this, [this] { finish(); });
}

void SharedQuickDrawPopup::finish() {
    // Tested again, since the target may have gone during the flight. The icon must change parents
    // before the popup is destroyed, or it would go with it. Anchors from 0 to 1 without offsets
    // make it fill the target.
    if (_iconTarget) {
        _icon->setParent(_iconTarget, false);
        Transform &icon = _icon->transform();
        icon.setAnchors(glm::vec2(0), glm::vec2(1));
        icon.setPivot(glm::vec2(0.5f));
        icon.setOffsets(glm::vec2(0), glm::vec2(0));
        icon.setScale(1);
    }
    // Moved into a local, because the popup and its member may be gone once `destroy` was called.
    const Callback callback = std::move(_callback);
    object().destroy();
    if (callback)
        callback();
}
