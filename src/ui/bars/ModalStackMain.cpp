#include "ui/bars/ModalStackMain.h"

#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "data/player/User.h"
#include "data/tables/TypeRow.h"
#include "engine/object/Register.h"
#include "engine/object/Template.h"
#include "engine/object/Waiting.h"
#include "ui/bars/ScreensByName.h"
#include "ui/bars/SharedTopBar.h"
#include "ui/modals/SharedModalStack.h"

using namespace engine;

REGISTER(ModalStackMain, ModalStack) {}

static std::string topBarTemplate() {
    return Helpers::settingString("shared_topbar", "shared/sharedTopBar");
}

static std::string lobbyTemplate(const std::shared_ptr<TypeRow> &variant) {
    return variant ? variant->getString("lobby_prefab") : "";
}

void ModalStackMain::ReadAhead(const Owner &owner) {
    float delay = 0;
    for (const std::string &path :
         {std::string("contexts/contextMain"), topBarTemplate(), lobbyTemplate(Game::Me()->getLobby())})
        after(delay += 0.1f, owner, [path] { Template::load(path); });
}

void ModalStackMain::created() {
    makeContainer(CanvasManager::Layer::UI);
    _topBar = Helpers::create(topBarTemplate(), {}, _container->top())->component<SharedTopBar>()->make();
}

void ModalStackMain::started() {
    listen(_topBar->onBackPressed, [this] { pop(); });
    listen(onBackKey, [this] { _topBar->tapBack(); });
    push(makeLobby());
}

ModalStack::Modal ModalStackMain::makeLobby() {
    lobbyVariant = Game::Me()->getLobby();
    return makeScreen("ModalLobby", {lobbyTemplate(lobbyVariant)});
}
