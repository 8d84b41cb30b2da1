/*
 * Answers the game's questions about the device it runs on. Battery, model, host name, memory,
 * system language and time zone are asked of SDL or the system at each call, while the player's
 * id, the chosen language and the frame pace stay in one state that can be reset. The id is read
 * from its file or made on first need, then written by a repeating task. Changes of pace are
 * followed by a call to `Window`.
 */
#include "engine/device/Device.h"

#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/base/Time.h"
#include "engine/device/Folder.h"
#include "engine/device/Window.h"
#include "engine/object/Repeating.h"

#include <SDL_cpuinfo.h>
#include <SDL_misc.h>
#include <SDL_power.h>
#include <SDL_system.h>
#include <ctime>
#include <openssl/rand.h>
#include <strings.h>
#include <sys/utsname.h>
#include <unicode/locid.h>
#include <unistd.h>

namespace engine {

namespace {

struct State {
    std::string id;
    std::string language = "English";
    int verticalSync = 1;
    int targetFrameRate = -1;
    std::function<void(const std::string &)> opener;
};
Static<State> state;

// Sixteen random bytes become 32 hexadecimal digits, the high half of a byte first: 167 gives
// "a7". When this throws, `uniqueId` has stored nothing yet, so its next call tries again.
std::string makeId() {
    unsigned char bytes[16];
    if (RAND_bytes(bytes, sizeof bytes) != 1)
        throw std::runtime_error("the system has no random numbers");
    std::string id;
    for (const unsigned char byte : bytes)
        for (const int digit : {byte >> 4, byte & 15})
            id += "0123456789abcdef"[digit];
    return id;
}

// While the first can't be read, as when it belongs to another user, the player goes by the second: the next start that
// can read it finds the old player again, and until then it's always the same new one.
std::string idFile() {
    constexpr const char *file = "device.id", *meanwhile = "device.id.meanwhile";
    const Folder &folder = Folder::persistent();
    // A file that doesn't exist isn't an unreadable one: the first name is then used, and a new id
    // goes there.
    return folder.exists(file) && !folder.firstLine(file) ? meanwhile : file;
}

// Another window may have written its own meanwhile. The next start goes by that one, and this run stays who it is.
Folder::Writing writeId() {
    return Folder::persistent().update(idFile(), [](const auto &there) {
        // A missing file and an empty one are treated alike: both get this run's id.
        return there.value_or("").empty() ? std::optional(state->id) : std::nullopt;
    });
}

// In the order of POSIX, `LC_ALL` overrules `LC_MESSAGES`, and that overrules `LANG`. An empty
// variable counts as not set.
std::string systemLocale() {
    for (const char *variable : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char *value = std::getenv(variable); value && *value)
            return value;
    return "C";
}

// Some languages go by an older or a joint name.
std::string languageName(const icu::Locale &locale) {
    const std::string_view code = locale.getLanguage();
    // The plain "C" locale, also the fallback of `systemLocale`, names no language; ICU hands it
    // over in lower case.
    if (code.empty() || code == "c")
        return "Unknown";
    if (code == "nb" || code == "nn" || code == "no")
        return "Norwegian";
    if (code == "sr" || code == "hr" || code == "bs")
        return "SerboCroatian";
    if (code == "zh") {
        // "zh_TW.UTF-8" has the country TW and is traditional; "zh_CN", or "zh" without a country,
        // is simplified.
        const std::string_view country = locale.getCountry();
        const bool isTraditional = country == "TW" || country == "HK" || country == "MO";
        return isTraditional ? "ChineseTraditional" : "ChineseSimplified";
    }
    // ICU's English name serves for the rest, so "de_DE.UTF-8" becomes "German".
    icu::UnicodeString name;
    std::string text;
    return locale.getDisplayLanguage(icu::Locale::getEnglish(), name).toUTF8String(text);
}

} // namespace

// From 0 to 1, as 57 percent gives 0.57, or -1 when SDL can't tell the charge.
float Device::battery() {
    int percent = -1;
    SDL_GetPowerInfo(nullptr, &percent);
    return percent < 0 ? -1 : float(percent) / 100;
}

BatteryStatus Device::batteryStatus() {
    switch (SDL_GetPowerInfo(nullptr, nullptr)) {
    case SDL_POWERSTATE_ON_BATTERY:
        return BatteryStatus::Discharging;
    case SDL_POWERSTATE_CHARGING:
        return BatteryStatus::Charging;
    case SDL_POWERSTATE_CHARGED:
        return BatteryStatus::Full;
    // This also covers a device without a battery.
    default:
        return BatteryStatus::Unknown;
    }
}

std::string Device::model() {
    // Linux shows the firmware's product name here. Machines without such a table give "Unknown".
    return Folder("/sys/devices/virtual/dmi/id").firstLine("product_name").value_or("Unknown");
}

std::string Device::name() {
    // A host name that is cut short may come without its terminator. The zeroed array, of which
    // the last byte is never offered, supplies one.
    char name[256] = {};
    return ::gethostname(name, sizeof name - 1) == 0 ? name : "";
}

DeviceKind Device::kind() {
    return SDL_IsTablet() ? DeviceKind::Handheld : DeviceKind::Desktop;
}

std::string Device::operatingSystem() {
    utsname system = {};
    return ::uname(&system) == 0 ? std::string(system.sysname) + " " + system.release : "Linux";
}

int Device::memory() {
    // SDL counts in megabytes.
    return SDL_GetSystemRAM();
}

std::string Device::uniqueId() {
    if (state->id.empty())
        state->id = Folder::persistent().firstLine(idFile()).value_or("");
    if (state->id.empty()) {
        // The id has to be in the state before `writeId` is called, since that writes what the
        // state holds.
        state->id = makeId();
        // The first writing begins right here, when the capture is initialised. The callback
        // begins another whenever the last one tests false.
        every(10, nobody, [writing = writeId()]() mutable {
            if (!writing)
                writing = writeId();
            return true;
        });
    }
    return state->id;
}

std::string Device::language() {
    return state->language;
}
void Device::setLanguage(std::string name) {
    state->language = std::move(name);
}
std::string Device::systemLanguage() {
    return languageName(icu::Locale(systemLocale().c_str()));
}

// Summer time is included, and the result may be a fraction: an offset of 19800 seconds gives 5.5.
// `tzset` looks at the time zone settings again, which `localtime_r` needn't do by itself.
double Device::hoursAheadOfUtc() {
    const std::time_t now = std::time_t(Time::utc());
    std::tm local = {};
    ::tzset();
    ::localtime_r(&now, &local);
    return double(local.tm_gmtoff) / 3600;
}

int Device::verticalSync() {
    return state->verticalSync;
}
void Device::setVerticalSync(int refreshes) {
    // `followPace` is given no value, so the new one is stored before the call. Negative counts
    // become 0.
    state->verticalSync = std::max(refreshes, 0);
    Window::followPace();
}
int Device::targetFrameRate() {
    return state->targetFrameRate;
}
void Device::setTargetFrameRate(int frames) {
    state->targetFrameRate = frames;
    Window::followPace();
}

bool Device::open(const std::string &address) {
    const auto begins = [&](const char *scheme) { return strncasecmp(address.c_str(), scheme, strlen(scheme)) == 0; };
    // Anything else could start a program.
    if (!begins("https://") && !begins("http://") && !begins("mailto:")) {
        log::warning("not an address to open: " + address);
        return false;
    }
    // An opener that was set takes the place of SDL altogether.
    if (state->opener)
        state->opener(address);
    else if (SDL_OpenURL(address.c_str()) != 0)
        log::warning("can't open " + address);
    // True means that the address was of an accepted kind; a failure to open it is merely logged.
    return true;
}

void Device::setOpener(std::function<void(const std::string &)> opener) {
    state->opener = std::move(opener);
}

} // namespace engine
