#pragma once

#include "core/states/MonoStateMachine.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/modals/ModalScaleMode.h"

// The base of every dialog.
class MonoModal : public MonoStateMachine {
    REGISTERED;

public:
    using ScaleMode = ModalScaleMode;

    engine::Event<> onClose;

    virtual void close();

protected:
    // A new dialog from its template, in front of what that layer shows.
    template <class T> static engine::Ref<T> create(std::string_view path, CanvasManager::Layer layer) {
        return createObject(path, layer)->component<T>();
    }

private:
    static engine::Ref<engine::SceneObject> createObject(std::string_view path, CanvasManager::Layer layer);
};
