#include "platform/notices/ModalConnectionError.h"

#include "core/config/Config.h"
#include "core/states/Continuation.h"
#include "engine/base/Static.h"
#include "engine/net/Network.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "server/requests/RequestMaker.h"

using namespace engine;

static Static<Event<>> onOpen;
static Static<Ref<ModalConnectionError>> shown; // while it waits for the player

REGISTER(ModalConnectionError, MonoModal) {
    method("tapRetry", &ModalConnectionError::tapRetry);
}

Event<> &ModalConnectionError::OnOpen() {
    return *onOpen;
}

static std::string_view noticeOfReason() {
    const bool isServerInsideGame = Network::server(Config::HostName);
    if (!ServerRequest::RequestMaker::CanServerKeep()) // only inside the game can the player make room
        return isServerInsideGame ? "modal/modalNoRoom" : "modal/modalFullTown";
    return ServerRequest::RequestMaker::IsServerTrusted() ? "modal/modalConnectionError" : "modal/modalUnknownTown";
}

Ref<ModalConnectionError> ModalConnectionError::Make(std::function<void()> retry) {
    onOpen->raise();
    if (!*shown) {
        *shown = create<ModalConnectionError>(noticeOfReason(), CanvasManager::Layer::TopMost);
        (*shown)->onClosing.listen(nobody, [] { *shown = nullptr; }); // what fails again at once gets a new one
    }
    const Ref<ModalConnectionError> modal = *shown;
    const auto tryAgain = [modal, retry = std::move(retry)] {
        if (modal)
            retry();
        else
            nextFrame(retry); // the scene is going, and would take the try's own dialog with it
    };
    modal->onClosing.listen(nobody, Continuation::Make(modal->object(), nobody, tryAgain));
    return modal;
}
