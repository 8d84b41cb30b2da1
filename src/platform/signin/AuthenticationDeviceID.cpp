#include "platform/signin/AuthenticationDeviceID.h"

#include "core/config/Config.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/value/Digest.h"
#include "engine/value/Random.h"

using namespace engine;

// Browsers don't tell one device from another, so the game makes a name up and keeps it.
static std::string browserId() {
    static constexpr const char *preference = "webGL_fake_did";
    if (!Preferences::has(preference)) {
        Random chance; // not the game's own, which may be made to repeat itself
        Preferences::set(preference, digest::md5(std::to_string(chance.bits()) + std::to_string(chance.bits())));
    }
    return Preferences::text(preference);
}

std::string PublishingEngine::AuthenticationDeviceID::digestOf(std::string_view deviceId) {
    const auto salted = [&](const char *salt) { return digest::md5(std::string(deviceId) + salt); };
    return digest::md5(salted(Config::DeviceIdentitySalts[0]) + salted(Config::DeviceIdentitySalts[1]));
}

void PublishingEngine::AuthenticationDeviceID::authenticate(Done callback) {
    const bool isBrowser = Config::HardwarePlatform() == HardwarePlatform::WebGL;
    const std::string identity = digestOf(isBrowser ? browserId() : Device::uniqueId());
    connect(identity, identity);
    callback();
}
