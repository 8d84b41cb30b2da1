/*
 * Sets the title, picture, label and ornaments of a banner from what the caller passes in. The
 * methods don't depend on each other and can be called in any order.
 */
#include "events/banners/EventBanner.h"

#include "core/creation/Content.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"

using namespace engine;

REGISTER(EventBanner, Component) {
    field("eventTitle", &EventBanner::eventTitle).required();
    field("comingSoon", &EventBanner::comingSoon).required();
    field("banner", &EventBanner::banner).required();
    field("bannerDim", &EventBanner::bannerDim).required();
    // Unlike the fields above, the ornaments may be missing, so `checkOrnaments` tests for them.
    field("leftFillagree", &EventBanner::leftFillagree);
    field("rightFillagree", &EventBanner::rightFillagree);
}

void EventBanner::showTitle(const std::string &title, const Ref<Material> &font) {
    eventTitle->setText(title);
    eventTitle->setMaterial(font);
}

void EventBanner::showPicture(const std::string &source, const Ref<Sprite> &fallback, std::function<void()> shown) {
    // The fallback goes first, so that it can't cover what `SetContent` puts there.
    banner->setSprite(fallback);
    Helpers::SetContent(banner, source, false, std::move(shown));
}

void EventBanner::showComingSoon(bool comingSoonShown) {
    comingSoon->setKey("Source.COMING_SOON");
    comingSoon->object().setActive(comingSoonShown);
}

void EventBanner::checkOrnaments(bool usingOrnament) {
    // The ornaments switch as a pair: if one is missing, the other stays as it is.
    if (!leftFillagree || !rightFillagree)
        return;
    leftFillagree->setActive(usingOrnament);
    rightFillagree->setActive(usingOrnament);
}
