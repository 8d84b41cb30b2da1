#include "postgame/sequence/SharedPostGameAnimation.h"

#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "data/markup/Amounts.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/Currency.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/base/Time.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/value/Convert.h"
#include "game/cards/DrawPile.h"
#include "game/round/PlayState.h"
#include "game/scoring/ScoreManager.h"
#include "game/table/PlayArea.h"
#include "postgame/report/GameReport.h"
#include "postgame/sequence/ModalGameResult.h"
#include "server/requests/ServerRequest.h"
#include "shop/currencies/LocalCoinManager.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/dialogs/ModalMessage.h"

using namespace engine;

namespace {

constexpr float lastCardFlies = 1.2f; // seconds
constexpr float lastCardFalls = 2;
constexpr float longestFlight = 15;

int pointsKeptByLoss(const ScoreManager &score) {
    const int divisor = Helpers::settingInt(SettingId::LossKeepsPointsBy);
    return divisor == 0 ? 0 : score.score() / divisor * (score.xpDoubled() ? 2 : 1);
}

} // namespace

REGISTER(SharedPostGameAnimation, Component) {}

Ref<SharedPostGameAnimation> SharedPostGameAnimation::Make(std::function<void(bool)> callback) {
    const auto made = Helpers::create<SharedPostGameAnimation>("shared/sharedPostGameAnimation");
    made->_callback = std::move(callback);
    TransformExtensions::SetCanvasLayer(made->object(), CanvasManager::Layer::UI);
    return made;
}

void SharedPostGameAnimation::started() {
    object().toFront();
    const auto table = Game::Context<PlayState>()->playArea();
    // Each card falls in its own time, so the one that calls back needn't be the last.
    table->clearLevel(nullptr);
    _lastLanding = Time::game() + longestFlight;
    after(table->playCardCount() > 0 ? lastCardFalls : lastCardFlies, this, [this] { awaitLandings(); });
}

// A key hands its rewards over only at the end of its flight; answers that are under way still change the player's
// rows.
void SharedPostGameAnimation::awaitLandings() {
    const bool allLanded =
        Game::Context<LocalCoinManager>()->allLanded() && !Game::Context<PlayState>()->playArea()->isKeyInFlight();
    if ((allLanded || Time::game() > _lastLanding) && !RequestQueue::Busy())
        submitScore();
    else
        after(0.1f, this, [this] { awaitLandings(); });
}

void SharedPostGameAnimation::submitScore() {
    const auto game = Game::Context<PlayState>();
    const auto score = Game::Context<ScoreManager>();
    const auto answered = [self = Ref(this)](const ServerRequest::Ref &answer) {
        if (self)
            self->afterSubmit(*answer);
    };
    _beforePay = belongings();
    // The coins found are on the counter already.
    _beforePay[{"currencies", Currency::Coins}] = _beforePay[{"currencies", Currency::CoinsFound}];
    _points = game->won() ? score->scoreWithDouble() : pointsKeptByLoss(*score);
    if (game->won())
        GameReport::sendWin(game->drawPile()->pileSize(), answered);
    else
        GameReport::sendLoss(_points, answered);
}

void SharedPostGameAnimation::afterSubmit(const ServerRequest &answer) {
    if (!answer.succeeded()) {
        ModalMessage::Make(LocalizationLoader::GetLocalized("Source.RESULT_NOT_TAKEN"))->then(this, [this] {
            leave();
        });
        return;
    }
    const auto result = ModalGameResult::Make({.won = Game::Context<PlayState>()->won(),
                                               .points = _points,
                                               .coinsFound = Game::Context<LocalCoinManager>()->coinCount(),
                                               .paid = paid()});
    listen(result->onChosen, [this](bool playAgain) { end(playAgain); });
}

SharedPostGameAnimation::Belongings SharedPostGameAnimation::belongings() {
    Belongings amounts;
    for (const char *rowSet : {"currencies", "power_ups"})
        for (const auto &row : *(*Game::Me())[rowSet])
            amounts[{rowSet, convert::toInt32(row->rowKey())}] = row->getInt("amount");
    return amounts;
}

ValueList SharedPostGameAnimation::paid() const {
    ValueList tokens;
    for (const auto &[what, amount] : belongings()) {
        const auto before = _beforePay.find(what);
        if (const int gain = amount - (before == _beforePay.end() ? 0 : before->second); gain > 0)
            tokens.add(Helpers::AmountToken(what.first, what.second, gain));
    }
    return tokens;
}

void SharedPostGameAnimation::end(bool playAgain) {
    if (const auto callback = std::exchange(_callback, nullptr))
        callback(playAgain);
}
