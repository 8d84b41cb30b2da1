/*
 * Turns the server's answer and the level's row into a playable game and answers questions about
 * the level. The order is fixed: readAnswer supplies the level's id, readLevel loads its row and
 * layout, and setUpGame builds deck, piles and table from them. setUpRound is used again for each
 * later round. Errors in the data are thrown as exceptions, which the states before the deal catch
 * to end the game with a message.
 */
#include "game/round/PlayState.h"

#include "contract/Currency.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/values/Chance.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/TypeSelect.h"
#include "engine/value/Convert.h"
#include "game/cards/DrawPile.h"
#include "game/cards/PlayPile.h"
#include "game/cards/RuleSet.h"
#include "game/levels/LevelLayoutCreator.h"
#include "game/levels/RandomizedDeckManager.h"
#include "game/powerups/PowerupManager.h"
#include "game/round/GameStateManager.h"
#include "game/round/SharedObjectManager.h"
#include "game/round/TableCoins.h"
#include "game/scoring/SharedTopGameBar.h"
#include "game/scoring/StreakManager.h"
#include "game/table/MoveHistory.h"
#include "game/table/PlayArea.h"
#include "postgame/report/GameReport.h"
#include "postgame/report/RewardManager.h"
#include "server/commands/catalogue/EditorCommands.h"
#include "server/requests/ServerRequest.h"

using namespace engine;

namespace {

int phaseLength(const TypeRow &level, std::string_view column, std::string_view setting) {
    // A zero in the level's row means that it sets no length of its own, and the general setting
    // applies.
    const int length = level.getInt(column);
    return length != 0 ? length : Helpers::settingInt(setting);
}

std::vector<int> forcedRanks(const TypeRow &level) {
    std::vector<int> ranks;
    for (const Value &rank : level.getJsonList("forced_cards").list()) {
        ranks.push_back(convert::toInt32(rank));
        // Both ends are allowed, so a wild card can be forced as well as a king. A bad rank is
        // caught here, before the table is built.
        if (ranks.back() < Rank::Wild || ranks.back() > Rank::King)
            throw std::runtime_error("there is no rank " + std::to_string(ranks.back()));
    }
    return ranks;
}

} // namespace

void PlayState::readAnswer(const ServerRequest &answer) {
    const Value &told = answer.parsed();
    // An empty payout becomes an empty list, so that the markup parser gets valid text.
    const std::string payout = convert::toText(told["firemodePayout"]);
    object().component<RewardManager>()->spiltStampedeReward(MarrowenML::Make(Value(payout.empty() ? "[]" : payout)));
    _name = convert::toText(told["started"]);
    object().component<GameReport>()->setGame(_name);
    collectionData = told["collectionPieces"];
    for (const Value &pair : collectionData.list())
        if (const CollectionItem piece{convert::toInt32(pair[0]), convert::toInt32(pair[1])};
            piece.collectionID != 0 && piece.collectionPieceID != 0)
            existingCollectionIDs.push_back(piece);
    // A test keeps the level that levelApprovalOverride chose, whatever level the server names.
    if (!_levelApprover)
        _levelId = convert::toInt32(told["level_type"]);
    _chest = _trackingChest;
}

void PlayState::readLevel() {
    _levelRow = TypeSelect::Select("levels", _levelId);
    if (!_levelRow)
        throw std::runtime_error("there is no such level");
    _levelLayoutCreator = std::make_shared<LevelLayoutCreator>();
    // init returns the number of rounds. Zero means that the layout can't be used, and problem()
    // holds the reason.
    _rounds = _levelLayoutCreator->init(_levelRow->getString("layout"));
    if (_rounds == 0)
        throw std::runtime_error(_levelLayoutCreator->problem());
    _forcedRanks = forcedRanks(*_levelRow);
}

void PlayState::setUpGame() {
    const double owned = (*Game::Me())["currencies"]->getOrCreate({Currency::Coins})->getDouble("amount");
    const std::vector<int> coins = Helpers::distibuteValue(TableCoins::choose(owned), _rounds, 0);
    _coinSpread.assign(coins.begin(), coins.end());
    // The conversion drops the fraction: a stack of 15 with a multiplier of 1.5 gives 22 cards.
    const int drawPileSize = int(_levelRow->getFloat("face_down_stack") * Helpers::settingFloat("stack_multiplier"));
    // An unknown or empty name falls back to the default rules and does not stop the game.
    _ruleSet = parseEnum<RuleSet>(_levelRow->getString("rule_set")).value_or(RuleSet::Default);
    setUpRound(drawPileSize);

    _drawPile = std::make_shared<DrawPile>();
    _playPile = std::make_shared<PlayPile>();
    _playArea = std::make_shared<PlayArea>();
    _moveHistory = std::make_shared<MoveHistory>();
    const Ref<SharedTopGameBar> bar = _sharedObjectManager->sharedTopGameBar();
    _quitListener = bar->onQuit.add(this, [this] { onQuit(); });
    // The play area, play pile and history must exist by now, because toGame subscribes their
    // listeners at once. The draw pile's own listeners wait for StateRound.
    object().component<GameStateManager>()->toGame();
    _drawPile->init(drawPileSize, _forcedRanks, _levelApprover);

    if (_chest)
        bar->addChest();
    if (Game::Me()->isDev())
        bar->setDebugArea(_levelId);
    object().component<StreakManager>()->init(minStreak(),
                                              phaseLength(*_levelRow, "phase_one_length", "phase_one_default_length"),
                                              phaseLength(*_levelRow, "phase_two_length", "phase_two_default_length"));
}

// The table's cards and then the draw pile's come from one deck.
void PlayState::setUpRound(int drawPileSize) {
    // The deck holds exactly what the round needs: 28 cards on the table and 22 in the pile make
    // 50. In later rounds the pile's part is what was left of it.
    object().component<RandomizedDeckManager>()->initalizeRandomizedDeck(
        _levelLayoutCreator->getCardCount(_currentRound) + drawPileSize);
    _levelLayoutCreator->setUpCards(_currentRound);
}

void PlayState::levelApprovalOverride(int levelId) {
    // The flag makes readAnswer keep the level chosen here. It also keeps the test out of the
    // reports and sends its end to the editor's side.
    _levelApprover = true;
    Server::EditorTestBegin(nullptr);
    object().component<PowerupManager>()->setUnlimitedPowerups();
    _levelId = levelId;
    if (levelId == -1)
        if (const auto pending = TypeSelect::Select("levels")->where("status", "=", "Pending")->first())
            _levelId = pending->id();
}

// --- What others ask of the level ---

int PlayState::minStreak() const {
    return _levelRow ? _levelRow->getInt("min_streak") : -1;
}

int PlayState::highestZindex() const {
    return _levelLayoutCreator->highestZindex();
}

int PlayState::getRemainingCardCount() const {
    // Needs a play area. In the first of three rounds with 5 cards left on the table, the result
    // is 5 plus the full layouts of the second and third.
    int count = _playArea->playCardCount();
    for (int round = _currentRound + 1; round < _rounds; ++round)
        count += _levelLayoutCreator->getCardCount(round);
    return count;
}
