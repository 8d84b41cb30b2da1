#pragma once

#include <string_view>

namespace stage {

// How the ad network of a phone behaves.
enum class Ads { Watched, Skipped, Failing, None, Silent };

// By its name in small letters; throws a Failure if there is none.
Ads adsNamed(std::string_view name);
void setAds(Ads ads);

} // namespace stage
