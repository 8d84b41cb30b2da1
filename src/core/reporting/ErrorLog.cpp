/*
 * Builds one error report and sends it as the command "ErrorLog". The constructor does all the
 * work: it adds the state of the screen, the device and the game to the caller's details, encodes
 * them as one JSON text, drops bulky entries if that is too long, and starts the request. The
 * helpers before it gather the parts; the log history comes from ErrorReporting, which in turn
 * builds these reports for logged errors.
 */
#include "core/reporting/ErrorLog.h"

#include "contract/Requests.h"
#include "core/config/Config.h"
#include "core/contexts/Context.h"
#include "core/contexts/Game.h"
#include "core/reporting/ErrorReporting.h"
#include "core/states/MonoStateMachine.h"
#include "core/time/ServerTime.h"
#include "data/player/User.h"
#include "engine/base/StackTrace.h"
#include "engine/base/Time.h"
#include "engine/device/Device.h"
#include "engine/draw/Canvas.h"
#include "engine/object/Scene.h"
#include "engine/value/Digest.h"
#include "engine/value/Enum.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"

using namespace engine;

namespace {

// The names of all objects below this one.
ValueMap getHeirarchy(const SceneObject &object) {
    ValueMap names;
    // A branch becomes a nested map and a leaf an empty text: a panel with one button gives
    // {"panel":{"button":""}}. Names are the keys, so siblings of the same name share one entry.
    for (const SceneObject *child : object.rawChildren())
        names.set(child->name(), child->childCount() > 0 ? Value(getHeirarchy(*child)) : Value(""));
    return names;
}

// Stays empty on WebGL; elsewhere each living canvas is the root of its own tree.
ValueMap screen() {
    ValueMap canvases;
    if (Config::HardwarePlatform() != HardwarePlatform::WebGL)
        for (const Ref<Canvas> &canvas : Canvas::all())
            if (canvas) // not destroyed in this frame
                canvases.set(canvas->object().name(), getHeirarchy(canvas->object()));
    return canvases;
}

// In which state everything on the screen is.
ValueMap machines() {
    ValueMap states;
    for (const Ref<MonoStateMachine> &machine : Scene::all<MonoStateMachine>()) {
        const std::string name(machine->object().name());
        const std::string kind = machine->classInfo().name();
        const auto &state = machine->state();
        // An object "lobby" with a machine of class Flow gets the key "lobby:Flow:lobby (Flow)".
        // Two machines with the same name and class share one entry.
        states.set(name + ":" + kind + ":" + name + " (" + kind + ")",
                   state ? ClassInfo::of(*state).shortName() : "none");
    }
    return states;
}

// How often the player has started the game.
Value session() {
    const auto me = Game::Me();
    const auto stats = me ? me->getRowSet("stats") : nullptr;
    // An empty map means that there is no player or no stats table yet, which keeps this case
    // apart from a count of 0.
    return stats ? Value(stats->getOrCreate({"sessions"})->getInt("c")) : Value(ValueMap());
}

ValueList logHistory() {
    ValueList lines;
    for (const std::string &line : ErrorReporting::LogHistory())
        lines.add(line);
    return lines;
}

void describeDevice(ValueMap &details) {
    details.set("_battery", Device::battery());
    details.set("_batteryStatus", enumName(Device::batteryStatus()));
    details.set("_deviceModel", Device::model());
    details.set("_deviceName", Device::name());
    details.set("_deviceType", enumName(Device::kind()));
    details.set("_operatingSystem", Device::operatingSystem());
    details.set("_memory", Device::memory());
}

void describeGame(ValueMap &details) {
    constexpr std::size_t companyLength = 18; // "com.pellwickgames."
    details.set("_version", std::to_string(Config::Version) + "." + std::to_string(Config::SubVersion));
    details.set("_build", std::to_string(Config::Build));
    details.set("_appTime", Time::sinceStart());
    details.set("_localTime", ServerTime::Now());
    // Cuts the common prefix off: a package name of 24 characters leaves its last 6. One shorter
    // than the prefix would make substr throw std::out_of_range.
    details.set("_game", std::string_view(Config::AppPackage).substr(companyLength));
    details.set("_session", session());
    details.set("_systemStackTrace", currentStack());
    details.set("logHistory", json::encode(logHistory()));
    // The caller's trace shows where the error arose, so it is kept, even if empty; the stack of
    // this moment only fills the gap.
    if (!details.has("stackTrace"))
        details.set("stackTrace", currentStack());
}

} // namespace

ServerBase::ErrorLog::ErrorLog(const std::string &command, int value, ValueMap details, Callback callback) {
    const auto context = Scene::first<Context>();
    details.set("distro", enumName(Config::DistributionPlatform()));
    details.set("platform", enumName(Config::HardwarePlatform()));
    details.set("context", context ? context->object().name() : "none");
    // As base64 the nested JSON has no quotes that the outer encoding would have to escape, at the
    // price of four characters for every three bytes.
    details.set("heirarchy", digest::base64Encode(json::encode(screen())));
    details.set("machines", digest::base64Encode(json::encode(machines())));
    describeDevice(details);
    describeGame(details);
    std::string text = json::encode(details);
    // The order matters: the machines go first, and the log history only if the text is still too
    // long without them. The text is encoded anew after each removal, so the second check sees the
    // new size.
    for (const char *bulky : {"machines", "logHistory"})
        if (text.size() > Requests::longestErrorDetails) {
            details.remove(bulky);
            text = json::encode(details);
        }
    syncRequest("ErrorLog", std::move(callback),
                {{"command", command}, {"value", std::to_string(value)}, {"details", text}});
}
