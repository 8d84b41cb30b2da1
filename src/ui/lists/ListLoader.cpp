#include "ui/lists/ListLoader.h"

#include "engine/object/Register.h"
#include "ui/input/TapPause.h"
#include "ui/lists/MonoTray.h"

REGISTER(ListLoader, engine::Component) {
    field("_tray", &ListLoader::_tray).required();
    field("_trayLooks", &ListLoader::_trayLooks).required();
    field("_failedLook", &ListLoader::_failedLook).required();
    method("tapRetry", &ListLoader::tapRetry);
}

void ListLoader::load(std::function<void()> request) {
    _request = request;
    _tray->scrollToStart();
    show(true, false);
    if (!engine::guarded(request))
        failed();
}

MonoTray &ListLoader::loaded() {
    TapPause::On(_tray->cellParent()); // the rows come when they like, and some have buttons
    return show(false, false);
}

void ListLoader::failed() {
    show(false, true);
}

void ListLoader::tapRetry() {
    if (_request && _failedLook->isShown())
        load(_request);
}

MonoTray &ListLoader::show(bool isLoading, bool hasFailed) {
    _tray->clear();
    _tray->setFilling(isLoading);
    _trayLooks->setActive(!hasFailed);
    _failedLook->setActive(hasFailed);
    return *_tray;
}
