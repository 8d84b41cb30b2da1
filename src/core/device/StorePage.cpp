/*
 * Opens the game's page in the store of its distribution platform, found by the store id at Apple
 * and by the package name at Google and Amazon.
 */
#include "core/device/StorePage.h"

#include "core/config/Config.h"
#include "core/reporting/Logging.h"
#include "engine/device/Device.h"

using namespace engine;

void Helpers::OpenAppStore() {
    const std::string package = Config::AppPackage;
    switch (Config::DistributionPlatform()) {
    case DistributionPlatform::AppleAppStore:
        Device::open("https://apps.apple.com/us/app/id" + std::string(Config::AppStoreId) + "?mt=8");
        return;
    case DistributionPlatform::GooglePlay:
        Device::open("https://play.google.com/store/apps/details?id=" + package);
        return;
    case DistributionPlatform::AmazonApps:
        Device::open("https://www.amazon.com/gp/mas/dl/android?p=" + package);
        return;
    // These have no store page, so there is only a log line. A platform without a case would do
    // nothing at all.
    case DistributionPlatform::FacebookCanvas:
    case DistributionPlatform::Dev:
        Log("Opening App Store from Platform not supported");
    }
}
