#include "social/lobby/ModalLobby.h"

#include "core/contexts/Game.h"
#include "data/player/Progress.h"
#include "engine/object/Register.h"
#include "ui/binding/TieInDataSource.h"

using namespace engine;

REGISTER(ModalLobby, StackableModal) {
    method("Make", &ModalLobby::Make);
    method("tapPlay", &ModalLobby::tapPlay);
}

Ref<StackableModal> ModalLobby::Make(const std::string &templatePath) {
    return open<ModalLobby>(templatePath.empty() ? "modal/modalLobby" : templatePath,
                            ValueMap{{"level", Helpers::GamesWon() + 1}});
}

void ModalLobby::tapPlay() {
    hookBeforePlay.run([](bool allResumed) {
        if (allResumed)
            Game::Singleton()->reloadScene("contextPlay");
    });
}
