#include "ui/modals/MonoModal.h"

#include "core/creation/Creation.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(MonoModal, MonoStateMachine) {
    method("close", &MonoModal::close);
}

Ref<SceneObject> MonoModal::createObject(std::string_view path, CanvasManager::Layer layer) {
    return Helpers::create(path, {}, CanvasManager::GetLayer(layer));
}

void MonoModal::close() {
    if (!handle().exists())
        return; // closed already
    object().destroy();
    onClose.raise();
}
