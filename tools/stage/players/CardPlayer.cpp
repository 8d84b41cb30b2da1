#include "tools/stage/players/CardPlayer.h"

#include "clubs/chat/SharedChatClient.h"
#include "core/contexts/Game.h"
#include "editor/approval/ModalPostGameApproval.h"
#include "engine/object/Scene.h"
#include "game/autoplay/SensiblePlayer.h"
#include "game/cards/DrawPile.h"
#include "game/cards/PlayCard.h"
#include "game/cards/PlayPile.h"
#include "game/cards/RuleSet.h"
#include "game/powerups/PowerupManager.h"
#include "game/powerups/SharedPowerupUI.h"
#include "game/round/ModalGameWait.h"
#include "game/round/PlayState.h"
#include "game/round/SharedObjectManager.h"
#include "game/table/PlayArea.h"
#include "postgame/minigames/ModalPhaseOneReward.h"
#include "postgame/sequence/PostGameChoice.h"
#include "tests/support/Driver.h"
#include "tests/support/Sight.h"
#include "tools/stage/Words.h"
#include "ui/modals/CloseButton.h"

#include <algorithm>

using namespace engine;

namespace stage {

namespace {

constexpr int longestPause = 60;      // game seconds
constexpr int dialogLeavesIn = 4;     // one that goes by itself has gone by then
constexpr double betweenMoves = 0.25; // a quick player
constexpr double longestSequence = 180;
constexpr int mostMoves = 2000;
constexpr int mostVainMoves = 30; // without a card less

// What an impatient player taps between a game and its result.
constexpr const char *waysOn[] = {"modalPostGameAdPlacement/buttonCancel", "sharedPostGameStreakReward"};

// The one in front, announced or not; null if there is none. The cards of a streak's reward wait beside the table, and
// who waits for a slow server leaves by closing that dialog.
Ref<MonoModal> dialogInTheWay() {
    Ref<MonoModal> last;
    for (const Ref<MonoModal> &modal : Scene::all<MonoModal>())
        if (modal && modal->isActive() && !modal.as<ModalPhaseOneReward>() && !modal.as<ModalGameWait>())
            last = modal;
    return last;
}

bool aDialogIsInTheWay() {
    return dialogInTheWay().exists();
}

bool isSeen(std::string_view path) {
    return !sight::find(path, sight::isSeen).empty();
}

} // namespace

void CardPlayer::play(int moves) {
    while (awaitTurn() && moves-- > 0 && makeMove())
        if (moves == 0)
            return;
}

void CardPlayer::playOn() {
    _game = Game::Context<PlayState>();
    while (isTurn() && _driver.until("buttonDraw", 0)) {
        const auto card = SensiblePlayer::choose(*_game->playArea(), *_game->playPile(), *_game->drawPile()).card;
        const int before = _game->playArea()->playCardCount() + _game->drawPile()->pileSize();
        if (card ? !_driver.tapObject(card->cardSceneObject()) : !_driver.tap("buttonDraw"))
            return;
        _driver.step(card ? betweenMoves : 2 * betweenMoves);
        if (isTurn() && _game->playArea()->playCardCount() + _game->drawPile()->pileSize() >= before)
            return;
    }
}

void CardPlayer::playToEnd() {
    for (int moves = 0, vain = 0, before = 0; awaitTurn(); ++moves) {
        const int left = _game->playArea()->playCardCount() + _game->drawPile()->pileSize();
        vain = left == before ? vain + 1 : 0;
        before = left;
        if (moves == mostMoves || vain == mostVainMoves)
            throw Failure("the game doesn't end");
        if (onOccasion() || makeMove())
            continue;
        tap("sharedDeckArea/buttonLeave");
        tap("modalWinStreakEnding/buttonGiveUp");
    }
    awaitResult();
}

void CardPlayer::awaitResult() {
    const auto game = Game::Context<PlayState>();
    // The staff's test of a level has a result of its own.
    const auto hasCome = [&] {
        return !game || Scene::first<PostGameChoice>() || Scene::first<ModalPostGameApproval>();
    };
    for (double waited = 0; !_driver.stepUntil(hasCome, 0.5); waited += 0.5) {
        if (waited > longestSequence)
            throw Failure("what follows the game doesn't end");
        if (const auto chat = SharedChatClient::Singleton(); chat && chat->isOpen()) // it may lie over the ways on
            _driver.tap("chatHandle");
        for (const char *wayOn : waysOn)
            if (isSeen(wayOn))
                _driver.tap(wayOn);
        onOccasion();
    }
    _driver.step(0.5);
}

bool CardPlayer::isTurn() const {
    return _game && _game->isRoundActive() && _game->playArea()->takesTaps() &&
           _game->playArea()->playCardCount() > 0 && !_game->playArea()->areLocksOpening() && !aDialogIsInTheWay();
}

bool CardPlayer::awaitTurn() {
    // Just after the choice of the next game, the last one is still there.
    const auto findGame = [this] {
        _game = Game::Context<PlayState>();
        return _game && _game->inWords() != "StateExiting";
    };
    if (!_game && !_driver.stepUntil(findGame, Driver::patience))
        throw Failure("no card game is open");
    const auto isOver = [this] { return !_game || _game->isDecided(); };
    for (int seconds = 1; seconds <= longestPause; ++seconds) {
        if (_driver.stepUntil([&] { return isOver() || isTurn(); }, 1))
            return !isOver();
        if (onOccasion() || seconds % dialogLeavesIn != 0)
            continue;
        if (aDialogIsInTheWay())
            closeDialog();
        else if (isSeen("sharedFireModeCard"))
            _driver.tap("sharedFireModeCard");
    }
    throw Failure("the game doesn't go on");
}

bool CardPlayer::makeMove() {
    const auto [kind, card] = SensiblePlayer::choose(*_game->playArea(), *_game->playPile(), *_game->drawPile());
    if (card) {
        // What can't be hit may have been covered by a pause or a dialog meanwhile.
        if (!_driver.tapObject(card->cardSceneObject()) && !onOccasion() && _game->playArea()->takesTaps() &&
            !aDialogIsInTheWay())
            throw Failure("a card that fits can't be hit");
    } else if (kind == SensiblePlayer::Move::Draw) {
        draw();
    } else {
        return false;
    }
    _driver.step(betweenMoves);
    return true;
}

// The deck rests for half a second after each tap, and the level's rule may want another card used first.
void CardPlayer::draw() {
    const int before = _game->drawPile()->pileSize();
    const auto hasDrawn = [&] { return _game->drawPile()->pileSize() != before; };
    for (int attempt = 0; attempt < 8 && !hasDrawn(); ++attempt) {
        _driver.tap("buttonDraw");
        if (!hasDrawn())
            _driver.step(0.1);
        if (!hasDrawn() && onOccasion())
            return;
    }
    if (hasDrawn() || _game->ruleSet() == RuleSet::Default || _game->ruleSet() == RuleSet::ForcePlayable)
        return;
    const int pocket = Game::Context<PowerupManager>()->checkPlayablePocket();
    if (pocket == Rank::None || _game->ruleSet() == RuleSet::ForceWild)
        tap("buttonWild");
    else
        _driver.tapObject(
            Game::Context<SharedObjectManager>()->sharedPowerupUI()->pocketCards().at(std::size_t(pocket - 2)));
}

void CardPlayer::closeDialog() {
    const Ref<MonoModal> dialog = dialogInTheWay();
    if (!dialog)
        return;
    const auto button = dialog->object().componentBelow<CloseButton>();
    if ((!button || !_driver.tapObject(&button->object())) && dialog)
        dialog->processBackInput();
}

void CardPlayer::tap(const char *path) {
    if (!_driver.tap(path))
        throw Failure(sight::obstacle(path));
}

} // namespace stage
