/*
 * Shows either the sky or a picture named by the player's lobby style, and reddens whichever it is
 * in a stampede. When there is a picture to fetch, started() hands over to loadPicture(), which
 * covers the screen with the loader and hides the sky. The loader's answer and a time limit both
 * lead to endWait(), which settles what is seen and lowers the background again. The stampede is
 * remembered in a flag, because the sky may have to come back after it has begun.
 */
#include "ui/scenery/SharedBackground.h"

#include "core/contexts/Game.h"
#include "core/creation/Content.h"
#include "core/creation/Creation.h"
#include "data/player/User.h"
#include "data/tables/TypeRow.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "server/downloads/RemoteImageLoader.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/canvas/ImageFullscreener.h"

using namespace engine;

namespace {

using Layer = CanvasManager::Layer;

constexpr float longestWait = 5; // for a picture that is slow
constexpr float reddeningTime = 0.75f;
constexpr Colour stampedeLight{1, 0.45f, 0.4f, 1}; // on a picture, which hides the sky

// Empty without a player, a style or a picture in it; started() then stays with the sky.
std::string pictureOfLobbyStyle() {
    const auto style = Game::Me() ? Game::Me()->getLobby() : nullptr;
    return style ? style->getString("background_art") : "";
}

} // namespace

REGISTER(SharedBackground, Component) {
    field("_background", &SharedBackground::_background);
    field("_redSky", &SharedBackground::_redSky);
    field("_blueSky", &SharedBackground::_blueSky);
    field("_clouds", &SharedBackground::_clouds);
    field("_loader", &SharedBackground::_loader);
    field("_fullscreener", &SharedBackground::_fullscreener);
    method("stampedeBegin", &SharedBackground::stampedeBegin);
}

Ref<SharedBackground> SharedBackground::Make(const std::string &background) {
    if (const auto made = Helpers::create<SharedBackground>(background))
        return made->make();
    log::warning("there is no background " + background);
    return nullptr;
}

Ref<SharedBackground> SharedBackground::make() {
    TransformExtensions::SetCanvasLayer(object(), Layer::BottomMost);
    return this;
}

void SharedBackground::started() {
    resetCloudAnimation();
    // Returns early because endWait() will hide the loader and fit the size once the outcome is
    // known.
    if (const std::string source = pictureOfLobbyStyle(); _background && !source.empty())
        return loadPicture(source);
    if (_loader)
        _loader->object().setActive(false);
    if (_fullscreener)
        _fullscreener->fixTheSize();
}

void SharedBackground::loadPicture(const std::string &source) {
    showLoader(true);
    showSky(false);
    // Set before the request, so that even an answer given during the call finds a wait to cancel.
    _givingUp = after(longestWait, this, [this] { endWait(false); });
    // Builds the callback for either outcome. It may run after this component has gone, hence the
    // test of the reference.
    const auto ending = [self = Ref(this)](bool hasPicture) {
        return [self, hasPicture] {
            if (self)
                self->endWait(hasPicture);
        };
    };
    // An address reports success and failure separately. Other content is given just the callback
    // for success, so without that call the time limit ends the wait.
    if (RemoteImageLoader::IsAddress(source))
        RemoteImageLoader::LoadImage(_background, source, ending(true), true, RemoteImageLoader::Week, ending(false));
    else
        Helpers::SetContent(_background, source, false, ending(true));
}

// A picture that comes after the time limit is still shown.
void SharedBackground::endWait(bool hasPicture) {
    // Can run twice: at 5 seconds the limit brings the sky back, and a picture that arrives at 7
    // hides it again. Each step therefore sets a complete state instead of toggling one.
    _givingUp.cancel();
    showSky(!hasPicture);
    showLoader(false);
    // Without a sprite the image is switched off, so that it doesn't cover the sky.
    _background->setEnabled(_background->sprite().exists());
    if (_fullscreener && hasPicture)
        _fullscreener->fixTheSize();
}

void SharedBackground::showSky(bool shown) {
    if (_blueSky)
        _blueSky->setEnabled(shown);
    // The red sky returns just when a stampede has begun; otherwise it would lie over the blue
    // one.
    if (_redSky)
        _redSky->setEnabled(shown && _isStampede);
    if (_clouds)
        _clouds->setActive(shown);
}

void SharedBackground::showLoader(bool shown) {
    if (!_loader)
        return;
    _loader->object().setActive(shown);
    // The whole object is raised along with the loader, which is how it gets in front of the game,
    // and it must come down again when the wait is over.
    TransformExtensions::SetCanvasLayer(object(), shown ? Layer::TopMost : Layer::BottomMost);
    if (!shown)
        object().toBack(); // behind what came to that layer meanwhile
}

void SharedBackground::resetCloudAnimation() {
    if (!_clouds)
        return;
    _clouds->transform().setAnchoredPosition({0, 0});
    // Each round ends 1920 to the side and starts again at 0, which goes unseen if the strip looks
    // the same at both places. Linear motion keeps the speed even across that seam; an easing
    // would make the clouds halt there.
    moveAnchoredX(_clouds, 1920, 75).ease(Ease::Linear).loops(-1);
}

void SharedBackground::stampedeBegin() {
    // Kept for showSky(), which may run later, when a picture fails to come.
    _isStampede = true;
    if (_background)
        tint(_background, stampedeLight, reddeningTime);
    if (!_redSky)
        return;
    _redSky->setEnabled(true);
    // The blue sky stays on during the fade because it shines through the half-transparent red,
    // and goes once the red covers it.
    fade(_redSky, 1, reddeningTime).onComplete(this, [this] {
        if (_blueSky)
            _blueSky->setEnabled(false);
    });
}
