/*
 * Reloads the scene into the play or editor context and passes the level id on in a callback,
 * which fetches the new context's object when it runs.
 */
#include "editor/approval/ApprovalPlay.h"

#include "core/contexts/Game.h"
#include "editor/table/LevelEditorManager.h"
#include "engine/text/Translations.h"
#include "game/round/PlayState.h"
#include "server/requests/ServerRequest.h"
#include "ui/dialogs/ModalMessage.h"

void ApprovalPlay::start(int levelId) {
    Game::Singleton()->reloadScene("contextPlay",
                                   [levelId] { Game::Context<PlayState>()->levelApprovalOverride(levelId); });
}

void ApprovalPlay::startFound(const ServerRequest &answer) {
    // A missing id and unsavedLevel both mean that no level was found. isNone() is tested first,
    // so integer() isn't asked of a missing value.
    if (const engine::Value level = answer.parsed()["levelId"]; level.isNone() || level.integer() == unsavedLevel)
        ModalMessage::Make(engine::Translations::words("Source.APPROVAL_NONE"));
    else
        start(int(level.integer()));
}

void ApprovalPlay::toEditor(int levelId) {
    Game::Singleton()->reloadScene("contextLevelEditor",
                                   [levelId] { Game::Context<LevelEditorManager>()->init(levelId); });
}
