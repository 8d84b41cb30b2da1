/*
 * Counts the picks and the cards taken in one game and opens the rewards of both phases. Each call
 * of makePhaseOneReward() adds a choice, which the dialog spends with getPhaseOneReward() and
 * useChoice(). One open dialog can serve several choices.
 */
#include "postgame/minigames/MinigamesManager.h"

#include "contract/PhaseOnePrize.h"
#include "core/config/Settings.h"
#include "data/markup/MarrowenMLNode.h"
#include "engine/object/Register.h"
#include "game/round/PlayState.h"
#include "game/stampede/SharedStampedeBegin.h"
#include "game/table/PlayArea.h"
#include "postgame/minigames/ModalPhaseOneReward.h"
#include "server/commands/catalogue/GameCommands.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

REGISTER(MinigamesManager, Component) {}

void MinigamesManager::created() {
    _streakOneMl = MarrowenML::Make(ValueList());
}

void MinigamesManager::makePhaseOneReward(std::function<void()> callback) {
    ++_phaseOneCount;
    ++_choices;
    // The choice is already counted, so a dialog that is open lets the player pick once more.
    if (modalActive || _phaseOneCount > _phaseOneMax)
        return;
    // Set before the wait for the modal stack, so that a call in the meantime can't queue a second
    // dialog.
    modalActive = true;
    const auto over = [this, callback = std::move(callback)] {
        modalActive = false;
        if (callback)
            callback();
    };
    ModalStack::WhenUncovered(this, [this, over] {
        // The game may have been decided during the wait, and then no dialog opens.
        if (object().component<PlayState>()->isDecided())
            over();
        else
            ModalPhaseOneReward::Make()->then(this, over);
    });
}

void MinigamesManager::makePhaseTwoReward() {
    ++_phaseTwoCount;
    object().component<PlayState>()->playArea()->distributeFireRewards();
    ModalStack::WhenUncovered(this, [] { SharedStampedeBegin::Make(); });
}

void MinigamesManager::getPhaseOneReward(int reward) {
    // Coins come from the same card as the puzzle piece, so that card counts as taken either way.
    _phaseOnePrizes.push_back(reward == PhaseOnePrize::CoinBonus ? PhaseOnePrize::PuzzlePiece : reward);
    if (reward < PhaseOnePrize::CoinBonus || reward > PhaseOnePrize::GunShot)
        return;
    Server::GamePhase1Prize(reward, nullptr);
    // Only these two cards add to the payout that streakOneML() returns.
    if (reward == PhaseOnePrize::PuzzlePiece || reward == PhaseOnePrize::ClubStack)
        if (const auto paid = Helpers::settingMML(reward == PhaseOnePrize::PuzzlePiece ? "phase_one_puzzle_reward"
                                                                                       : "phase_one_stack_reward"))
            _streakOneMl->merge(paid);
}

bool MinigamesManager::rewardAvailable(int reward) const {
    return std::ranges::count(_phaseOnePrizes, reward) == 0;
}
