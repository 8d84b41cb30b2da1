/*
 * Watches the player's experience row and turns each level that falls due into a dialog. An update
 * leads to a check, the check to a short delay, and the delay to polling until the lobby is free.
 * When the dialog closes, the check runs again, so levels that were earned together are celebrated
 * one after another. A tap on Play meanwhile is kept in `_hook` and resumed after a dialog has
 * closed.
 */
#include "postgame/experience/LevelUpListener.h"

#include "contract/Currency.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "engine/object/Waiting.h"
#include "postgame/experience/ModalPlayerLevelUp.h"
#include "social/lobby/MainQueue.h"
#include "social/lobby/MainState.h"
#include "social/lobby/ModalLobby.h"
#include "tutorial/guides/SharedTutorialDialog.h"

using namespace engine;

REGISTER(LevelUpListener, Component) {}

void LevelUpListener::started() {
    if (const auto experience = Game::Me()->getRowSet("currencies")->get({Currency::Experience}))
        listen(experience->onUpdate, [this](const auto &) { xpChange(); });
    // After the converter's step, whose bubbles may bring the level.
    if (const auto lobby = Scene::first<ModalLobby>())
        lobby->hookBeforePlay.add(
            this,
            [this](const Hook::Ref &run) {
                if (_pending)
                    _hook = run;
                else
                    run->resume();
            },
            -1);
}

void LevelUpListener::xpChange() {
    if (!object().component<MainQueue>()->completed() || _pending || _refused || !ModalPlayerLevelUp::IsDue())
        return;
    // Set before the delay, not when the dialog opens: further updates within that second would
    // otherwise each start a dialog of their own.
    _pending = true;
    after(1, this, [this] { showWhenFree(); });
}

// Not over a page that the player has opened, nor under what a tutorial says, unless Play waits for it.
void LevelUpListener::showWhenFree() {
    if (_hook || (object().component<MainState>()->isLobbyInFront() && !Scene::first<SharedTutorialDialog>()))
        doLevelUp();
    else
        after(0.2f, this, [this] { showWhenFree(); });
}

void LevelUpListener::doLevelUp() {
    const int level = Game::Me()->level();
    ModalPlayerLevelUp::Make()->then(this, [this, level] { closed(level); });
}

void LevelUpListener::closed(int levelBefore) {
    _pending = false;
    // Still the old level means that the dialog ended without a grant. The next line would then
    // find the same level due and reopen it endlessly; nothing clears the flag again.
    _refused = Game::Me()->level() <= levelBefore;
    xpChange();
    if (const Hook::Ref run = std::exchange(_hook, nullptr))
        run->resume();
}
