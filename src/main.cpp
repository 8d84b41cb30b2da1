#include "core/Config.h"
#include "engine/device/Folder.h"
#include "engine/device/Window.h"
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "gameserver/LocalPlay.h"

using namespace engine;

int main() {
    Folder::setPersistent(Folder::ofUser("pellwick"));
    gameserver::servePlayersOfThisDevice(Config::HostName);
    Window::open(Config::AppName, {1600, 900});
    Scene::setContent([] { Template::load("scene")->make(); });
    Scene::load();
    Window::run();
}
