#include "core/config/Config.h"
#include "engine/device/Device.h"
#include "engine/device/Folder.h"
#include "engine/device/Window.h"
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "gameserver/hosting/LocalPlay.h"
#include "social/network/DesktopServices.h"

#include <cstdio>
#include <exception>
#include <string_view>

using namespace engine;

static constexpr const char *usage = R"(usage: pellwick [--server ADDRESS] [--link ADDRESS]
    --server  plays on that game server instead of the one inside the game
    --link    starts as the web build in the page of that address, such as a friend's referral link
)";

int main(int count, char **arguments) {
    bool hasServer = false;
    const char *link = nullptr;
    for (int i = 1; i < count; i += 2) {
        const std::string_view option = i + 1 < count ? arguments[i] : "";
        if (option == "--link") {
            link = arguments[i + 1];
        } else if (option == "--server" && Config::setServer(arguments[i + 1])) {
            hasServer = true;
        } else {
            std::fputs(usage, stderr);
            return 2;
        }
    }
    Folder::setPersistent(Folder::ofUser("pellwick"));
    Device::setLanguage(Device::systemLanguage());
    useDesktopServices();
    if (link)
        pretendWebPage(link);
    if (!hasServer)
        gameserver::servePlayersOfThisDevice(Config::HostName);
    try {
        Window::open(Config::AppName, {1600, 900});
        Scene::setContent([] { Template::load("scene")->make(); });
        Scene::load();
        Window::run();
    } catch (const std::exception &failure) {
        Window::tellFailure(Config::AppName, failure.what());
        return 1;
    }
}
