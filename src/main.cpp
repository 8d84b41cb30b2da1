/*
 * Starts the game on a desktop: it reads the options, prepares the device, and runs the window
 * with the scene. Unless a server address is given, a game server for this device's players is
 * started first and closed after the window is done. The exit code is 2 for options that aren't
 * understood and 1 for a failure while the window is opened or running.
 */
#include "core/config/Config.h"
#include "engine/device/Device.h"
#include "engine/device/Folder.h"
#include "engine/device/Memory.h"
#include "engine/device/Window.h"
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "gameserver/GameServer.h"
#include "gameserver/hosting/LocalPlay.h"
#include "social/network/DesktopServices.h"

#include <cstdio>
#include <exception>
#include <optional>
#include <string_view>

using namespace engine;

static constexpr const char *usage = R"(usage: pellwick [--server ADDRESS | --staff | --no-staff] [--link ADDRESS]
    --server    plays on that game server, such as http://NAME:8080, instead of the one inside the game
    --staff     makes this device's player one of the staff, who may edit levels
    --no-staff  takes that back
    --link      starts as the web build in the page of that address, such as a friend's referral link
)";

// Reading stops at the first option that isn't understood, which includes one whose value is
// missing and an address that the configuration refuses. Of several staff options the last one
// holds; with none, the player's standing isn't touched.
int main(int count, char **arguments) {
    bool hasServer = false, isUnderstood = true;
    std::optional<bool> isStaff;
    const char *link = nullptr;
    for (int i = 1; i < count && isUnderstood; ++i) {
        const std::string_view option = arguments[i];
        if (option == "--staff" || option == "--no-staff")
            isStaff = option == "--staff";
        else if (option == "--link" && i + 1 < count)
            link = arguments[++i];
        else if (option == "--server" && i + 1 < count && Config::setServer(arguments[++i]))
            hasServer = true;
        else
            isUnderstood = false;
    }
    // The staff options act on the server inside the game, so they can't go with another one.
    if (!isUnderstood || (hasServer && isStaff.has_value())) {
        std::fputs(usage, stderr);
        return 2;
    }
    fetchMemory();
    Folder::setPersistent(Folder::ofUser("pellwick"));
    Device::setLanguage(Device::systemLanguage());
    useDesktopServices();
    if (link)
        pretendWebPage(link);
    // Declared outside the try block, so it is still there while a failure is being told. Null
    // when playing on another server.
    const auto server = hasServer ? nullptr : gameserver::servePlayersOfThisDevice(Config::HostName);
    if (server && isStaff.has_value())
        gameserver::setOwnPlayerStaff(*server, *isStaff);
    try {
        Window::open(Config::AppName, {1600, 900});
        // The content is set before the load and made from its template when the scene calls for
        // it.
        Scene::setContent([] { Template::load("scene")->make(); });
        Scene::load();
        Window::run();
        if (server)
            server->close();
    } catch (const std::exception &failure) {
        Window::tellFailure(Config::AppName, failure.what());
        return 1;
    }
}
