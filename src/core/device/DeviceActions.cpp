/*
 * Passes addresses, messages and vibration on to the device's services, and keeps the player's
 * choice about vibration in the preferences, which `Vibrate` asks each time.
 */
#include "core/device/DeviceActions.h"

#include "core/config/Config.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/services/HostPage.h"
#include "engine/services/Service.h"
#include "engine/services/ShareSheet.h"

using namespace engine;

void Helpers::OpenUrl(const std::string &address, const std::string &window) {
    const bool isWeb = address.starts_with("https://") || address.starts_with("http://");
    // Only web addresses go through the page's script, where quoting keeps them whole as text;
    // others go to the device even in WebGL.
    if (isWeb && Config::HardwarePlatform() == HardwarePlatform::WebGL)
        Service<HostPage>::get().run("window.open(" + HostPage::quote(address) +
                                     (window.empty() ? "" : ", " + HostPage::quote(window)) + ");");
    else
        Device::open(address);
}

void Helpers::NativeShare(const std::string &message) {
    const std::string title = LocalizationLoader::GetLocalized("Source.SHARE_VIA");
    Service<ShareSheet>::get().share(message, title, title);
}

bool Helpers::VibrateEnabled() {
    // Vibration is on until the player has chosen, since a missing entry reads as 1.
    return Preferences::integer("vibrate", 1) == 1;
}

void Helpers::setVibrateEnabled(bool enabled) {
    Preferences::set("vibrate", int(enabled));
}

void Helpers::Vibrate(HapticType type) {
    if (VibrateEnabled())
        Service<Haptics>::get().play(type);
}
