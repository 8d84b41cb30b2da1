#include "ui/lists/MonoTray.h"

#include "engine/object/Register.h"
#include "ui/lists/MonoChicklet.h"

using namespace engine;

REGISTER(MonoTray, Component) {
    field("ChickletTemplateDefault", &MonoTray::ChickletTemplateDefault);
}

Ref<SceneObject> MonoTray::addDefaultChicklet() {
    const auto item = ChickletTemplateDefault->make(&object());
    OnAdd.raise(item);
    if (const auto cell = item->component<MonoChicklet>())
        cell->wasAddedToTray();
    return item;
}
