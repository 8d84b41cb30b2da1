#include "ui/bars/ModalStackMain.h"

#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "data/player/User.h"
#include "data/tables/TypeRow.h"
#include "engine/object/Register.h"
#include "ui/bars/ScreensByName.h"
#include "ui/bars/SharedTopBar.h"
#include "ui/modals/SharedModalStack.h"

using namespace engine;

REGISTER(ModalStackMain, ModalStack) {}

void ModalStackMain::created() {
    makeContainer(CanvasManager::Layer::UI);
    const std::string bar = Helpers::settingString("shared_topbar", "shared/sharedTopBar");
    _topBar = Helpers::create(bar, {}, _container->top())->component<SharedTopBar>();
}

void ModalStackMain::started() {
    listen(_topBar->onBackPressed, [this] { pop(); });
    listen(onBackKey, [this] { _topBar->tapBack(); });
    push(makeLobby());
}

ModalStack::Modal ModalStackMain::makeLobby() {
    lobbyVariant = Game::Me()->getLobby();
    return makeScreen("ModalLobby", {lobbyVariant ? lobbyVariant->getString("lobby_prefab") : ""});
}
