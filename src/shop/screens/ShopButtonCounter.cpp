/*
 * Switches the badge on the shop's button with the state of one ad placement. `created` hides it
 * and, except on WebGL, has `setUp` run now or once the ads have loaded; `setUp` then passes each
 * change of the placement to `mark`.
 */
#include "shop/screens/ShopButtonCounter.h"

#include "core/config/Config.h"
#include "engine/object/Register.h"
#include "platform/ads/AdPlacement.h"

using namespace engine;

REGISTER(ShopButtonCounter, Component) {
    field("_counter", &ShopButtonCounter::_counter).required();
    field("_text", &ShopButtonCounter::_text).required();
    field("_placementId", &ShopButtonCounter::_placementId);
}

void ShopButtonCounter::created() {
    mark(false);
    if (Config::HardwarePlatform() == HardwarePlatform::WebGL)
        return;
    if (AdPlayer::IsReady())
        setUp();
    else
        listen(AdPlayer::OnLoaded(), [this] { setUp(); });
}

// The placement follows the player's row and the network's videos.
void ShopButtonCounter::setUp() {
    const auto placement = AdPlayer::IsReady() ? AdPlayer::GetPlacement(_placementId) : nullptr;
    // The badge then stays hidden, as `created` left it.
    if (!placement)
        return;
    const auto follow = [this, placement] { mark(placement->isAvailable()); };
    listen(placement->onUpdateAvailable, follow);
    listen(placement->onAdAvailable, follow);
    // The listeners wait for the next event, so the present state is applied by hand.
    follow();
}

void ShopButtonCounter::mark(bool video) {
    _text->setText(video ? "1" : "0");
    _counter->setActive(video);
}
