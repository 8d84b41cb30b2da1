#include "ui/bars/ModalStackGame.h"

#include "engine/object/Register.h"
#include "ui/bars/SharedTopGameStackBar.h"
#include "ui/modals/SharedModalStack.h"

using namespace engine;

REGISTER(ModalStackGame, ModalStack) {}

void ModalStackGame::created() {
    makeContainer(CanvasManager::Layer::TopMost);
    _container->background()->setActive(false);
    _topBar = SharedTopGameStackBar::Make();
    _topBar->object().setParent(_container->top(), false);
}

void ModalStackGame::started() {
    listen(_topBar->onBackPressed, [this] { pop(); });
    listen(onBackKey, [this] { _topBar->tapBack(); });
}
