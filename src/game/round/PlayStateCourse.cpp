// The course of a game: the states of `PlayState`, and the ways out of them.
#include "clubs/chat/ChatInvoker.h"
#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/states/WhileIn.h"
#include "data/player/Progress.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "editor/approval/ApprovalPlay.h"
#include "editor/approval/ModalPostGameApproval.h"
#include "engine/device/Preferences.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "events/schedule/EventSync.h"
#include "game/cards/DrawPile.h"
#include "game/levels/LevelLayoutCreator.h"
#include "game/pocket/PocketBoostManager.h"
#include "game/round/GameStateManager.h"
#include "game/round/Hint.h"
#include "game/round/ModalGameWait.h"
#include "game/round/ModalPreGameInfo.h"
#include "game/round/ModalWinStreakEnding.h"
#include "game/round/PlayState.h"
#include "game/round/SharedObjectManager.h"
#include "game/scoring/SharedTopGameBar.h"
#include "game/scoring/StreakManager.h"
#include "game/table/MoveHistory.h"
#include "game/table/PlayArea.h"
#include "game/views/SharedDeckArea.h"
#include "postgame/report/GameReport.h"
#include "postgame/report/KeptReport.h"
#include "postgame/sequence/SharedPostGameAnimation.h"
#include "server/commands/catalogue/GameCommands.h"
#include "tutorial/guides/TableHold.h"
#include "tutorial/playback/Tutorials.h"
#include "ui/dialogs/ModalConfirm.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/popups/SharedPopupText.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

namespace {

// The preference that holds the server's name for it.
constexpr const char *lastDealtGame = "last_dealt_game";

bool aCollectionRuns() {
    // Without an EventSync in the context the answer is no.
    const auto sync = Game::Context<EventSync>();
    return sync && std::ranges::any_of(sync->events(), &EventSync::Event::isPlayersCollection);
}

} // namespace

// --- Up to the play ---

// Whatever fails in these states ends the game: the player would stay at an empty table.
struct PlayState::StateBeforeDeal : ParentState<PlayState> {
    // The work of the state goes here in place of enter.
    virtual void begin() = 0;
    // Final, so that no state before the deal can get around attempt.
    void enter(const ValueMap &) final {
        attempt([this] { begin(); });
    }

    // Work that runs later from a callback is outside enter and its try block, so it has to be
    // wrapped in attempt again.
    template <class Work> void attempt(Work work) {
        try {
            work();
        } catch (const std::exception &failure) {
            log::error("level " + std::to_string(_m->_levelId) + " can't be played: " + failure.what());
            giveUp("Source.LEVEL_BROKEN");
        }
    }

    void giveUp(std::string_view reasonKey) {
        // Deciding first blocks the other ways out, so that the message stays the one end of this
        // game.
        _m->decide();
        // The way out hangs on the closing of the message, so the player can read it first. A test
        // goes back to the editor, a normal game to the main scene.
        ModalMessage::Make(LocalizationLoader::GetLocalized(reasonKey))->onClose.listen(this, [this] {
            if (_m->_levelApprover)
                ApprovalPlay::toEditor(_m->_levelId);
            else
                Game::Singleton()->reloadScene("contextMain");
        });
        // Before the first deal there is nothing to report.
        if (_m->_isDealt && !_m->_levelApprover) // an earlier round was played
            GetComponent<GameReport>()->sendQuit();
    }
};

// Asks the server for the game and builds the table from the answer. The player can leave during
// the wait, so what comes later is wrapped in whileIn.
struct PlayState::StateFetching : StateBeforeDeal {
    std::function<void()> _endWait;

    void begin() override {
        // Leaving from the wait dialog needs no further question: no card is dealt yet, and
        // quitConfirmed then checks merely that the game is undecided.
        _endWait = ModalGameWait::Begin(_m.get(), "Source.GAME_WAITS", [game = _m] { game->quitConfirmed(); });
        // Another window may have won a game that isn't counted yet: the begin of this one would close it.
        KeptReport::send([] {});
        // Along goes the name of the game dealt last, or none if the preference is not set.
        Server::GameBefore(whileIn(*this, [this](const ServerRequest::Ref &answer) { fetchingComplete(*answer); }),
                           Preferences::text(lastDealtGame, "none"));
    }

    // Covers leaving before the answer is in. After fetchingComplete it is the second call, which
    // the function allows.
    void exit() override { _endWait(); }

    void fetchingComplete(const ServerRequest &answer) {
        // The wait ends before anything else opens, so that its dialog doesn't stand among the
        // next ones.
        _endWait();
        if (answer.succeeded())
            attempt([&] { makeTable(answer); });
        else
            giveUp("Source.GAME_NOT_STARTED");
    }

    void makeTable(const ServerRequest &answer) {
        // Each step needs the one before: the answer brings the level's id, the id finds the row,
        // and the shared objects are made when the level is known.
        _m->readAnswer(answer);
        _m->readLevel();
        const bool teaches = !_m->_levelRow->getString("tutorial").empty();
        teaches ? ChatInvoker::hideChat() : ChatInvoker::showChat();
        _m->_sharedObjectManager->createSharedObjects();
        // The button stays off until StatePreGame is left.
        _m->_sharedObjectManager->sharedTopGameBar()->setLeaveButtonInteractable(false);
        GetComponent<PocketBoostManager>()->init();
        const auto goOn = whileIn(*this, [this] { toState<StatePreGame>(); });
        // With a nonzero setting the dialog comes before every level. With zero it is skipped for
        // tutorial levels and tests, and the game goes straight on.
        if (Helpers::settingInt(SettingId::LevelInPreGameDialog) != 0 || (!teaches && !_m->_levelApprover))
            ModalPreGameInfo::Make(answer, goOn);
        else
            goOn();
    }
};

// Builds the game and waits for the opening animation to finish.
struct PlayState::StatePreGame : StateBeforeDeal {
    void begin() override {
        // The piles and the table must be there before onPreGameBegin tells others to use them.
        _m->setUpGame();
        const auto goOn = [this] { attempt([this] { startPreRound(); }); };
        // Listening starts before the event is raised, so an animation that completes at once is
        // not missed. The callback needs its own attempt.
        _m->_sharedObjectManager->preGameAnimationComplete.listen(this, goOn);
        _m->onPreGameBegin.raise();
    }

    void startPreRound() {
        // A level without a tutorial, or one whose tutorial isn't available now, goes on without
        // holding the table.
        if (const std::string key = _m->_levelRow->getString("tutorial");
            !key.empty() && Helpers::TutorialAvailable(key, ""))
            Vostrand::Tutorial::TableHold::UntilStartOf(PWUtils::PlayTutorial(key));
        toState<StatePreRound>();
    }

    void exit() override {
        // From here the player may leave. Until the first deal onQuit lets him go without a
        // question.
        if (_m)
            _m->_sharedObjectManager->sharedTopGameBar()->setLeaveButtonInteractable(true);
    }
};

// Lays out and announces one round, then deals it. It is entered again for each further round.
struct PlayState::StatePreRound : StateBeforeDeal {
    void begin() override {
        // The first round's deck was made in setUpGame. Later ones carry over the size of the
        // pile: with 12 cards left and 30 on the new table, a deck of 42 is made and the pile gets
        // 12 again. Forced ranks apply to the first round alone.
        if (_m->_currentRound > 0) {
            const int left = _m->_drawPile->pileSize();
            _m->setUpRound(left);
            _m->_drawPile->init(left, {}, _m->_levelApprover);
        }
        const auto cards = _m->_levelLayoutCreator->createLayout(_m->_currentRound);
        _m->_playArea->onDealCompleted.listen(this, [this] { dealCompleted(); });
        _m->_playArea->init(cards);
        // The exchange clears the flag, so the chest is laid out in the first round and not again
        // in later ones.
        if (std::exchange(_m->_chest, false))
            _m->_playArea->addChest();
        after(1, this, [this] { announce(); });
    }

    void announce() {
        SoundPlayer::PlaySound("Core/gun_cock1");
        SharedPopupText::Make(LocalizationLoader::GetLocalized("Source.ROUND", {_m->_currentRound + 1}),
                              whileIn(*this, [this] { deal(); }));
    }

    void deal() {
        // The first deal is the point from which leaving counts as quitting. The name is stored
        // then and goes out with the next game's request; later rounds find the flag set and skip
        // this.
        if (!std::exchange(_m->_isDealt, true))
            Preferences::set(lastDealtGame, _m->_name);
        _m->_playArea->deal();
    }

    void dealCompleted() {
        // Later rounds don't draw a card here.
        if (_m->_currentRound == 0)
            _m->_drawPile->drawCard();
        _m->_sharedObjectManager->sharedDeckArea()->addCardCounter();
        _m->layOutRewards();
        toState<StateRound>();
    }
};

// The part in which the player plays. It lasts until the table is cleared or the game is ended
// from outside.
struct PlayState::StateRound : ParentState<PlayState> {
    std::optional<Hint> _hint;

    void enter(const ValueMap &) override {
        _m->_moveHistory->resetMoves();
        _m->_playArea->setPause(false);
        if (Hint::IsWanted())
            _hint.emplace(*_m);
        _m->_playArea->onRoundCompleted.listen(this, [this] { toState<StatePostRound>(); });
        _m->onRoundBegin.raise();
        // The draw pile listens during rounds alone, which is why GameStateManager leaves it out
        // of its block.
        _m->_drawPile->addListeners();
    }

    void onFrame() override {
        if (_hint)
            _hint->onFrame();
    }

    void exit() override {
        // The hint belongs to this round; the next one builds its own with a fresh timer.
        _hint.reset();
        // The game may already be gone when the scene is unloaded.
        if (_m)
            _m->_drawPile->removeListeners();
    }
};

// --- The end ---

struct PlayState::StatePostRound : ParentState<PlayState> {
    void enter(const ValueMap &) override {
        // Listeners of this event still see the number of the round just played; the count goes up
        // afterwards.
        _m->onRoundEnd.raise();
        _m->_playArea->setPause(true);
        // The number counts from 0: with three rounds, going from 0 to 1 or from 1 to 2 leads to
        // another deal, and going from 2 to 3 leads to the verdict.
        _m->onCurrentRoundUpdated.raise(++_m->_currentRound);
        if (_m->_currentRound < _m->_rounds)
            toState<StatePreRound>();
        else
            judge();
    }

    void judge() {
        // Clearing the last table decides the game, so quitting is shut off before the result is
        // worked out.
        _m->decide();
        const auto streaks = GetComponent<StreakManager>();
        // The check comes before minStreakCompleted is asked, which is the verdict: clearing every
        // table still loses if the streak goal was missed.
        streaks->checkMinStreak();
        streaks->logStreak();
        const bool won = streaks->minStreakCompleted();
        // Kept before any popup or animation, so that a game killed during them still has its
        // result.
        _m->keepResult(won);
        if (won) {
            toState<StatePostGame>({{"win", true}});
            return;
        }
        SoundPlayer::PlaySound("Core/cards/falling_whistle");
        const auto lose = [this] { toState<StatePostGame>({{"win", false}}); };
        // The loss goes on when the popup is done, and a win goes on at once.
        SharedPopupText::Make(LocalizationLoader::GetLocalized("Source.STREAK_GOAL_NOT_REACHED"), whileIn(*this, lose));
    }
};

struct PlayState::StatePostGame : ParentState<PlayState> {
    ValueMap _parameters;

    void enter(const ValueMap &parameters) override {
        // Copied, because step2 may run again long after enter has returned.
        _parameters = parameters;
        step2();
    }

    void step2() {
        // A tutorial can hold the end back. It is looked at again every quarter of a second until
        // preventPostGameOff is called.
        if (_m->_preventPostGame) {
            after(0.25f, this, [this] { step2(); });
            return;
        }
        // What follows toState uses this reference and not the state's own _m, since the state is
        // being left by then.
        const Ref<PlayState> game = _m;
        game->_quitListener.end();
        // Set before onPostGameBegin goes out, so its listeners can ask won().
        game->_won = _parameters["win"].flag();
        // A test has no rewards to show and goes directly to its exit.
        if (game->_levelApprover)
            toState<StateExiting>({{"playAgain", true}});
        else
            toState<StatePostGameAnimation>();
        game->onPostGameBegin.raise();
    }
};

struct PlayState::StatePostGameAnimation : ParentState<PlayState> {
    void enter(const ValueMap &) override {
        // The callback holds the game and not this state, and does nothing if the scene has gone
        // meanwhile.
        SharedPostGameAnimation::Make([game = _m](bool playAgain) {
            if (game)
                game->toState<StateExiting>({{"playAgain", playAgain}});
        });
    }
};

// The last state, reached from every end but giveUp. It takes the listeners off and leaves the
// scene a frame later.
struct PlayState::StateExiting : ParentState<PlayState> {
    void enter(const ValueMap &parameters) override {
        GetComponent<GameStateManager>()->toIdle();
        Game::WaitOneFrame(whileIn(*this, [this, playAgain = parameters["playAgain"].flag()] { leave(playAgain); }));
    }

    void leave(bool playAgain) {
        // A test left before its first deal has nothing to judge and returns to the editor. One
        // that was dealt opens the approval dialog with its draws and longest streak.
        if (_m->_levelApprover && !_m->_isDealt)
            ApprovalPlay::toEditor(_m->_levelId);
        else if (_m->_levelApprover)
            ModalPostGameApproval::Make(_m->_levelId, _m->drawCount, GetComponent<StreakManager>()->longestStreak());
        else
            Game::Singleton()->reloadScene(playAgain ? "contextPlay" : "contextMain");
    }
};

REGISTER(PlayState, MonoStateMachine) {
    // The names are those by which tutorials call these methods, so renaming one here means
    // changing the tutorials too.
    method("hasBegun", &PlayState::hasBegun);
    method("hasCard", &PlayState::hasCard);
    method("canPlay", &PlayState::canPlay);
    method("isRoundActive", &PlayState::isRoundActive);
    method("isFreeForLesson", &PlayState::isFreeForLesson);
    method("isThisRoundActive", &PlayState::isThisRoundActive);
    method("isNotPlayable", &PlayState::isNotPlayable);
    method("playableCard", &PlayState::playableCard);
    method("removeRuleset", &PlayState::removeRuleset);
    method("wildExplained", &PlayState::wildExplained);
    method("preventPostGameOn", &PlayState::preventPostGameOn);
    method("preventPostGameOff", &PlayState::preventPostGameOff);
    method("isQuickDrawShotReady", &PlayState::isQuickDrawShotReady);
    method("quickDrawTutorialOver", &PlayState::quickDrawTutorialOver);
    state<StateFetching>("StateFetching");
    state<StatePreGame>("StatePreGame");
    state<StatePreRound>("StatePreRound");
    state<StateRound>("StateRound");
    state<StatePostRound>("StatePostRound");
    state<StatePostGame>("StatePostGame");
    state<StatePostGameAnimation>("StatePostGameAnimation");
    state<StateExiting>("StateExiting");
}

void PlayState::started() {
    _sharedObjectManager = object().component<SharedObjectManager>();
    _canDistributeCollectionItems = aCollectionRuns();
    toState<StateFetching>();
    // Unlocked chests can still be switched off with a setting of 1. readAnswer copies the result
    // into _chest.
    _trackingChest = Helpers::FeatureIsUnlocked(Feature::Chests) && Helpers::settingInt("removed_saddle_bag") != 1;
    _trackingStreak = Helpers::FeatureIsUnlocked(Feature::Streaks);
}

bool PlayState::isRoundActive() const {
    return isIn<StateRound>();
}

bool PlayState::canLeave() const {
    // No cards left in an active round means that the last table is cleared, though the state has
    // not changed yet. isRoundActive is asked first because the count needs a play area, which
    // exists by then.
    const bool waitsForFireModeCard = isRoundActive() && getRemainingCardCount() == 0;
    return _playArea && !_decided && !waitsForFireModeCard;
}

void PlayState::onQuit() {
    // A question that is still open is not asked a second time.
    if (!canLeave() || _quitQuestion)
        return;
    if (!_isDealt)
        return quitConfirmed();
    // With an empty pile the player is shown what he can still do, and giving up is one of the
    // choices there.
    if (_drawPile->pileSize() == 0) {
        ModalWinStreakEnding::Make();
        return;
    }
    _quitQuestion =
        ModalConfirm::Make(LocalizationLoader::GetLocalized("Source.QUIT_CONFIRM"), nullptr, [game = Ref(this)] {
            if (game)
                game->quitConfirmed();
        });
}

void PlayState::quitConfirmed() {
    // Before the deal canLeave can't be used: during the wait for the server there is no play area
    // and it would refuse. Until then it is enough that the game is undecided.
    if (_isDealt ? !canLeave() : _decided)
        return;
    decide();
    // A game that was not dealt, or a test, sends no report.
    if (_isDealt && !_levelApprover)
        object().component<GameReport>()->sendQuit();
    toState<StateExiting>({{"playAgain", false}});
    onQuitConfirm.raise();
}

void PlayState::toPostGame() {
    if (!canLeave())
        return;
    // Unlike quitConfirmed, giving up here goes through the post-game states with a loss, so its
    // result is kept and no quit is sent.
    decide();
    _moveHistory->resetMoves();
    _playArea->setPause(true);
    keepResult(false);
    toState<StatePostGame>({{"win", false}});
}

void PlayState::keepResult(bool won) {
    // Tests leave no result behind.
    if (!_levelApprover)
        object().component<GameReport>()->beginKeeping(won);
}

// From here on the game has its one end, and all that offers another goes.
void PlayState::decide() {
    _decided = true;
    // The bar can be missing, because a game can be decided during the wait for the server, before
    // the shared objects are made.
    if (const auto bar = _sharedObjectManager->sharedTopGameBar())
        bar->setLeaveButtonInteractable(false);
    // An open question would offer an end that no longer exists.
    if (_quitQuestion)
        _quitQuestion->close();
    MonoModal::CloseModalsOfType<ModalWinStreakEnding>();
}
