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

int main(int count, char **arguments) {
    const bool hasServer = count == 3 && std::string_view(arguments[1]) == "--server";
    if (count > 1 && !(hasServer && Config::setServer(arguments[2]))) {
        std::fprintf(stderr, "usage: pellwick [--server ADDRESS]\n");
        return 2;
    }
    Folder::setPersistent(Folder::ofUser("pellwick"));
    Device::setLanguage(Device::systemLanguage());
    useDesktopServices();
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
