/*
 * Runs the dialog in which the player picks a card: the cards float in, go to their slots, and a
 * tapped one is shown and sent off, until no pick is left. Two flags decide whether a tap counts:
 * `_waitsForPick` is down while cards move, and `_blocked` is up while a shot is pending. The
 * `MinigamesManager` holds the choices and the cards taken. Coins that replace a puzzle piece are
 * owed from the tap until the card has left, or until the game quits.
 */
#include "postgame/minigames/ModalPhaseOneReward.h"

#include "contract/EventType.h"
#include "contract/PhaseOnePrize.h"
#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/reporting/Logging.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/Progress.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/AnimationLength.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/draw/Mask.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "engine/object/Waiting.h"
#include "engine/text/Text.h"
#include "events/puzzles/Puzzle.h"
#include "game/powerups/PowerupManager.h"
#include "game/powerups/SharedPowerupUI.h"
#include "game/round/PlayState.h"
#include "game/round/SharedObjectManager.h"
#include "game/table/PlayArea.h"
#include "postgame/minigames/MinigamesManager.h"
#include "postgame/minigames/PhaseOneCard.h"
#include "shop/currencies/LocalCoinManager.h"
#include "ui/input/TapPause.h"
#include "ui/sound/CardSounds.h"
#include "ui/sound/SoundPlayer.h"
#include "ui/text/Localization.h"

using namespace engine;
using namespace PhaseOnePrize;

namespace {

constexpr float secondsBetweenCards = 0.2f;
constexpr float longestShow = 10; // of cards over the buttons
constexpr Localization::FixedText gunShotBonus{"GUN_SHOT_BONUS"};

// A missing setting counts as 0, and a fraction is cut off.
int amountOf(int setting) {
    const auto reward = Helpers::settingMML(setting);
    return reward ? int(reward->target()) : 0;
}

// Without a running puzzle, and before the lobby shows it, a piece is of as little use as with a finished one.
bool isPuzzleClaimed() {
    const auto puzzle = EventSync::Current(EventType::Puzzle);
    return !puzzle || !Helpers::FeatureIsUnlocked(Feature::Puzzles) || Puzzle(*puzzle).hasClaimed();
}

} // namespace

REGISTER(ModalPhaseOneReward, MonoModal) {
    field("_rewardText", &ModalPhaseOneReward::_rewardText).required();
    field("_rewardArea", &ModalPhaseOneReward::_rewardArea).required();
    field("_animateOutArea", &ModalPhaseOneReward::_animateOutArea).required();
    field("_deckCard", &ModalPhaseOneReward::_deckCard).required();
    field("_clubCard", &ModalPhaseOneReward::_clubCard).required();
    field("_gunCard", &ModalPhaseOneReward::_gunCard).required();
    field("_clubCardFloatingSecondary", &ModalPhaseOneReward::_clubCardFloatingSecondary).required();
    field("_chooseText", &ModalPhaseOneReward::_chooseText).required();
    field("_cardHidden", &ModalPhaseOneReward::_cardHidden).required();
    field("_burst", &ModalPhaseOneReward::_burst).required();
    field("_mask", &ModalPhaseOneReward::_mask).required();
    field("_puzzleStateMachine", &ModalPhaseOneReward::_puzzleStateMachine).required();
    method("tapReward", &ModalPhaseOneReward::tapReward);
    method("playCardSound", &ModalPhaseOneReward::playCardSound);
    state<StateClub>("StateClub");
    state<StateNoClub>("StateNoClub");
    state<StateLoading>("StateLoading");
    state<StatePuzzleReward>("StatePuzzleReward");
    state<StateCoinReward>("StateCoinReward");
}

Ref<ModalPhaseOneReward> ModalPhaseOneReward::Make() {
    const auto modal = open<ModalPhaseOneReward>("modal/modalPhaseOneReward");
    modal->setUp();
    return modal;
}

void ModalPhaseOneReward::setUp() {
    setLayer(CanvasManager::Layer::UI);
    _minigameManager = Game::Context<MinigamesManager>();
    toState<StateClub>();
    _puzzleStateMachine->toState<StateLoading>();
    // Judged once for the whole dialog, so that the card's face, its words and what it pays agree
    // even if the puzzle changes meanwhile.
    _puzzleClaimed = isPuzzleClaimed();
    if (_puzzleClaimed)
        _puzzleStateMachine->toState<StateCoinReward>();
    else
        _puzzleStateMachine->toState<StatePuzzleReward>();
    processAndDispatch(ValueMap{{"coins", Helpers::settingInt(SettingId::CoinCardReward)},
                                {"pieces", amountOf(SettingId::PuzzleCardReward)},
                                {"clubCards", amountOf(SettingId::ClubCardReward)},
                                {"shots", Helpers::settingInt(SettingId::ShotsOfPhaseOne)}});
    // A card taken earlier in this game stays hidden, and hasPickLeft() does not count it.
    for (const int reward : {PuzzlePiece, ClubStack, GunShot})
        card(reward)->object().setActive(_minigameManager->rewardAvailable(reward));
    // Comes before refreshCards(), which reads the `_blocked` that is set in here.
    addListeners();
    refreshCards();
    tossCards();
}

void ModalPhaseOneReward::addListeners() {
    const auto game = Game::Context<PlayState>();
    // Makes the listeners for both ends of the shooting; they ignore whatever arguments the events
    // pass.
    const auto block = [this](bool blocked) {
        return [this, blocked](const auto &...) {
            _blocked = blocked;
            giveWay();
            refreshCards();
        };
    };
    // Shots may already be pending when the dialog opens. Their start was announced before anybody
    // listened here, so the state is read directly.
    _blocked = game->playArea()->pendingShots() > 0;
    giveWay();
    // The listeners are kept so that putCardsAway() can drop them together.
    _listeners.push_back(game->playArea()->onShootingStarted.add(this, block(true)));
    _listeners.push_back(game->playArea()->onShootingEnded.add(this, block(false)));
    _listeners.push_back(game->onQuitConfirm.add(this, [this] { quit(); }));
    _listeners.push_back(game->onPostGameBegin.add(this, [this] { quit(); }));
}

// To the line that calls for a shot.
void ModalPhaseOneReward::giveWay() {
    if (_blocked)
        object().toBack();
    else
        object().toFront();
}

const ModalPhaseOneReward::Card &ModalPhaseOneReward::card(int reward) const {
    // Whatever is neither puzzle piece nor club stack gets the gun card, so an unknown reward must
    // be sorted out before; tapReward() does that.
    return reward == PuzzlePiece ? _deckCard : reward == ClubStack ? _clubCard : _gunCard;
}

void ModalPhaseOneReward::playCardSound() {
    SoundPlayer::PlaySound("Core/cardDraw");
}

void ModalPhaseOneReward::processInput() {
    // The dialog does not close here. It hands over to the game, and quit() closes it when
    // onQuitConfirm fires.
    Game::Context<PlayState>()->onQuit();
}

// The cards show themselves over buttons that cost something. Who taps there means a card.
void ModalPhaseOneReward::coverButtons(float seconds) {
    TapPause::On(*Game::Context<SharedObjectManager>()->sharedPowerupUI()->wildAndUndo(), seconds);
}

// --- The cards arrive ---

void ModalPhaseOneReward::tossCards() {
    // A generous limit for the whole show; tossCardsToSlots() sets the shorter pause as the last
    // card leaves.
    coverButtons(longestShow);
    Sequence tosses = Sequence::make();
    float start = 0;
    for (const Card &one : cards()) {
        // The sound has its own timer with the card's start time, so the two fall together: at 0,
        // 0.2 and 0.4 seconds for the first three.
        after(start, this, CardSounds::playSlide);
        tosses.insert(start, one->tossToFloat());
        start += secondsBetweenCards;
    }
    tosses.insert(0.6f, scale(_burst, 1, 0.2f)).call(this, [this] { tossCardsToSlots(); });
}

void ModalPhaseOneReward::tossCardsToSlots() {
    SoundPlayer::PlaySound("Core/powerUps/doublePoints");
    // Everything here starts only after the floating time, so that the cards hover for a while
    // first.
    float start = Helpers::animationLength("modal_phase_one_float_time");
    Sequence tosses = Sequence::make();
    tosses.insert(start, scale(_burst, 0, 0.2f)).insert(start, scale(_chooseText, 1, 0.5f).ease(Ease::OutBack));
    for (const Card &one : cards()) {
        after(start, this, CardSounds::playSlide);
        tosses.insert(start, one->tossToSlot());
        start += secondsBetweenCards;
    }
    // The loop leaves `start` one step past the last card, so one step is taken back. With a
    // floating time of 1 second and three cards, it ends at 1.6, and the last card leaves at 1.4.
    after(start - secondsBetweenCards, this, [this] { coverButtons(TapPause::costly); });
    // Picking begins only when all the tosses have ended, so no card can be tapped in flight.
    tosses.call(this, [this] {
        for (const Card &one : cards())
            one->restInSlot();
        _waitsForPick = true;
        refreshCards();
    });
}

void ModalPhaseOneReward::refreshCards() {
    for (const Card &one : cards())
        one->setPickable(_waitsForPick && !_blocked);
}

// --- A pick ---

void ModalPhaseOneReward::tapReward(int reward) {
    // Checks the flags again for a tap that arrives although the cards aren't pickable. A card
    // that was already taken must not use up another choice.
    if (!_waitsForPick || _blocked || !_minigameManager->rewardAvailable(reward))
        return;
    // The manager hears of the coin bonus at once, but the coins themselves wait in this flag
    // until payCoinBonus().
    _owesCoins = reward == PuzzlePiece && _puzzleClaimed;
    _minigameManager->getPhaseOneReward(_owesCoins ? CoinBonus : reward);
    _minigameManager->useChoice();
    // An unknown reward has used up a choice but has no card to show. The dialog stays open if
    // another pick is left.
    if (reward < PuzzlePiece || reward > GunShot) {
        Helpers::LogError("Unrecognized RewardCard type: " + std::to_string(reward));
        if (!hasPickLeft())
            putCardsAway();
        return;
    }
    // Lowered before the card moves, so that a second tap can't take another card during the show.
    _waitsForPick = false;
    refreshCards();
    present(reward);
}

std::string ModalPhaseOneReward::rewardWords(int reward) const {
    using namespace Localization;
    if (reward == GunShot)
        return LocalizationLoader::GetLocalized(gunShotBonus);
    if (reward == ClubStack)
        return LocalizationLoader::GetLocalized(ADD_CLUB_CARD, {amountOf(SettingId::ClubCardReward)});
    // Only the puzzle card gets this far; its words depend on whether it brings coins or pieces.
    if (_puzzleClaimed)
        return LocalizationLoader::GetLocalized(COIN_BONUS);
    const int pieces = amountOf(SettingId::PuzzleCardReward);
    return LocalizationLoader::GetLocalized(pieces == 1 ? ADD_PUZZLE_PIECE : ADD_PUZZLE_PIECES, {pieces});
}

void ModalPhaseOneReward::present(int reward) {
    coverButtons(longestShow);
    CardSounds::playSlide();
    _rewardText->setText(rewardWords(reward));
    const float seconds = Helpers::animationLength("club_card_float_time");
    scale(_rewardArea, 1, seconds).ease(Ease::OutBack);
    // The stages follow one another: the card arrives, glints, and the end of the glint sends it
    // off.
    card(reward)->toss(_clubCardFloatingSecondary, seconds, true).onComplete(this, [this, reward] {
        // The card glints on in front of the dialog, and may outlast it by a frame.
        card(reward)->glint([self = Ref(this), reward] {
            if (self)
                self->sendOff(reward);
        });
    });
}

void ModalPhaseOneReward::sendOff(int reward) {
    CardSounds::playSlide();
    const float seconds = Helpers::animationLength("club_card_exit_time");
    scale(_rewardArea, 0, seconds).ease(Ease::InBack);
    // The counter may be missing from the scene. The coin card then leaves like the others, after
    // the usual delay, and cardHasLeft() still pays for it.
    const Object counter = _owesCoins ? Scene::find("coinReceiver") : nullptr;
    const float delay = counter ? 0 : Helpers::animationLength("club_card_exit_delay");
    Sequence flight = counter ? card(reward)->toss(counter, _animateOutArea, seconds, false)
                              : card(reward)->toss(_animateOutArea, seconds, reward == PuzzlePiece);
    flight.delay(delay).onComplete(this, [this, reward] { cardHasLeft(reward); });
    // The long cover ends with the card's departure, not with its arrival.
    after(delay, this, [this] { coverButtons(TapPause::costly); });
}

void ModalPhaseOneReward::cardHasLeft(int reward) {
    // Hidden before hasPickLeft() looks at the cards, or the one just used would still count as a
    // pick.
    card(reward)->object().setActive(false);
    // Goes back to its slot while it is hidden, so the jump isn't seen.
    card(reward)->restInSlot();
    payCoinBonus();
    _waitsForPick = hasPickLeft();
    refreshCards();
    if (!_waitsForPick)
        putCardsAway();
    // Comes last, when it is settled whether the dialog stays. With a pick left, the listeners are
    // still there to block the cards during the shot.
    if (reward == GunShot)
        Game::Context<PowerupManager>()->playPhaseOneGunshotReward();
}

void ModalPhaseOneReward::payCoinBonus() {
    // Both cardHasLeft() and quit() come here. The flag is cleared as it is tested, so whichever
    // is second pays nothing.
    if (!std::exchange(_owesCoins, false))
        return;
    Game::Context<LocalCoinManager>()->foundCoins(Helpers::settingInt(SettingId::CoinCardReward));
    SoundPlayer::PlaySound("Generic/coins1");
    // The coins have been counted by now; without a counter only its reaction is left out.
    if (const Object counter = Scene::find("coinReceiver"))
        counter->send("catchIcon");
}

// --- The end ---

bool ModalPhaseOneReward::hasPickLeft() const {
    // It takes both a choice and a card. With two choices and one card shown there is one more
    // pick; once that card has gone, the remaining choice can't keep the dialog open.
    return _minigameManager->choices() > 0 &&
           std::ranges::any_of(cards(), [](const Card &one) { return one->object().isShown(); });
}

void ModalPhaseOneReward::putCardsAway() {
    _waitsForPick = false;
    // From here on the dialog no longer reacts to shots or to the end of the game, since it is
    // closing anyway.
    _listeners.clear();
    _mask->setEnabled(true);
    const float seconds = Helpers::animationLength("modal_phase_one_close_time");
    // The slides start together but last differently: with a closing time of 0.3 seconds the gun
    // card takes 0.3, the club card 0.4 and the deck card 0.5. The dialog closes after the longest
    // animation.
    Sequence::make()
        .append(scale(_chooseText, 0, 0.5f).ease(Ease::InBack))
        .join(_deckCard->slideTo(_cardHidden, seconds + 0.2f))
        .join(_clubCard->slideTo(_cardHidden, seconds + 0.1f))
        .join(_gunCard->slideTo(_cardHidden, seconds))
        .call(this, [this] { close(); });
}

// Coins that were picked count, even if the game ends before their card has reached the counter.
void ModalPhaseOneReward::quit() {
    payCoinBonus();
    close();
}

void ModalPhaseOneReward::onDestruction() {
    MonoModal::onDestruction();
    // The cards are destroyed one by one, because they may outlast the dialog. The check passes
    // over a card that is not set or has already gone.
    for (const Card &one : cards())
        if (one)
            one->object().destroy();
}
