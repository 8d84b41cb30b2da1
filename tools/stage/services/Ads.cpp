/*
 * Turns a name into a behaviour of ads and sets it on the video ad service, as whether ads load
 * and how they end.
 */
#include "tools/stage/services/Ads.h"

#include "engine/services/VideoAds.h"
#include "engine/value/Enum.h"
#include "tools/stage/Words.h"

using namespace engine;

namespace stage {

Ads adsNamed(std::string_view name) {
    if (const auto ads = parseAuthoredEnum<Ads>(name))
        return *ads;
    throw Failure("advertisements are watched, skipped, failing, none or silent");
}

void setAds(Ads ads) {
    using enum VideoAds::Ending;
    VideoAds &network = Service<VideoAds>::get();
    network.loads = ads != Ads::None;
    // None ends up as Rewarded too, which doesn't matter, since nothing loads then.
    network.ending = ads == Ads::Skipped   ? Hidden
                     : ads == Ads::Failing ? Failed
                     : ads == Ads::Silent  ? Silent
                                           : Rewarded;
}

} // namespace stage
