#include "postgame/sequence/ModalPostGameNext.h"

#include "contract/Currency.h"
#include "contract/TierId.h"
#include "core/contexts/Game.h"
#include "core/values/Formatting.h"
#include "data/markup/Amounts.h"
#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "engine/value/Convert.h"
#include "events/schedule/EventSync.h"
#include "postgame/leaderboard/SharedBonusPoints.h"
#include "postgame/minigames/MinigamesManager.h"
#include "postgame/report/RewardManager.h"
#include "progression/tournaments/TierStanding.h"
#include "server/commands/catalogue/GameCommands.h"
#include "shop/currencies/LocalCoinManager.h"
#include "ui/binding/TieInDataSource.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/rewards/MLDisplay.h"
#include "ui/text/CountdownLabel.h"
#include "ui/text/PolishingTextTween.h"

using namespace engine;
using Self = ModalPostGameNext;
using Counting = PolishingTextTween::AnimationMode;

namespace {

constexpr Colour recordGreen{0.16f, 0.48f, 0.13f, 1}; // dark enough for parchment

std::string cellOf(const std::shared_ptr<TypeRow> &row, std::string_view column) {
    return row ? row->getString(column) : "";
}

std::string nextTierText(const TierStanding &standing) {
    const auto next = standing.nextGoal();
    if (!next)
        return LocalizationLoader::GetLocalized("Source.MAX_TIER_REACHED");
    return Helpers::Grouped(std::max<std::int64_t>(0, next->enterScore - standing.score())) +
           LocalizationLoader::GetLocalized("Source.POINTS_TO") + cellOf(next->type(), "long_name");
}

void highlightText(const Ref<Text> &text) {
    tint(text, recordGreen, 0.75f).ease(Ease::InOutQuad).loops(-1, LoopKind::BackAndForth);
    scale(text, 1.1f, 0.75f).ease(Ease::InOutQuad).loops(-1, LoopKind::BackAndForth);
}

std::int64_t bestDay() {
    const auto record = (*Game::Me())["stats"]->get({"highest_daily_score"});
    return record ? convert::toInt64((*record)["c"]) : 0;
}

// One for each piece whose collection is running.
ValueList tokensOf(const std::vector<CollectionItem> &pieces) {
    const EventSync::Events events = Game::Context<EventSync>()->events();
    ValueList tokens;
    for (const CollectionItem &piece : pieces) {
        const auto event = std::ranges::find_if(events, [&](const EventSync::EventRef &candidate) {
            return candidate->running() && candidate->isPlayersCollection() &&
                   candidate->subType() == piece.collectionID;
        });
        if (event == events.end())
            continue;
        const auto row = (*Game::Me())["collection_items"]->getOrCreate({piece.collectionPieceID, (*event)->id()});
        ValueMap token = Helpers::AmountToken("collection_items", piece.collectionPieceID, 1);
        token.set("rowKey", row->rowKey());
        tokens.add(token);
    }
    return tokens;
}

} // namespace

REGISTER(ModalPostGameNext, PostGameChoice) {
    field("_tierInfoPanel", &Self::_tierInfoPanel).required();
    field("_noTierInfo", &Self::_noTierInfo).required();
    field("_progress", &Self::_progress).required();
    field("_eventTimeLeft", &Self::_eventTimeLeft).required();
    field("_playButtonLabel", &Self::_playButtonLabel).required();
    field("_retryButtonLabel", &Self::_retryButtonLabel).required();
    field("_rewardsDisplay", &Self::_rewardsDisplay).required();
    field("_scoreTween", &Self::_scoreTween).required();
    field("_highScoreTween", &Self::_highScoreTween).required();
    field("_allTimeScoreTween", &Self::_allTimeScoreTween).required();
    field("_highScoreText", &Self::_highScoreText).required();
    field("_scoreText", &Self::_scoreText).required();
    method("tapRetry", &Self::tapRetry);
    method("tapLobbyLost", &Self::tapLobbyLost);
    method("afterAdSuccess", &Self::afterAdSuccess);
    state<StateWon>("StateWon");
    state<StateLost>("StateLost");
}

Ref<ModalPostGameNext> ModalPostGameNext::Make(bool won, Action playAgain, Action lobby, ServerRequest::Ref req) {
    const auto modal = open<Self>("modal/modalPostGameNext");
    modal->make(modal->offer(won, std::move(playAgain), std::move(lobby), std::move(req)));
    return modal;
}

void ModalPostGameNext::make(ValueMap record) {
    const TierStanding standing(_req->parsed()["tierInfo"]);
    const bool hasStanding = standing.current() || standing.nextGoal();
    _tierInfoPanel->setActive(hasStanding);
    _noTierInfo->setActive(!hasStanding);
    const auto event = EventSync::Current(EventType::SoloTournament);
    _eventTimeLeft->object().setActive(event != nullptr);
    if (event)
        _eventTimeLeft->setEnd(event->endTime());
    (_won ? _playButtonLabel : _retryButtonLabel)->setText(playLabel());
    _record = std::move(record);
    showScores(standing.score());
    showTierData(standing);
    fillWonPowerups();
    toStateByName(_won ? "StateWon" : "StateLost");
}

void ModalPostGameNext::showScores(std::int64_t score) {
    const Value &answer = _req->parsed();
    const std::int64_t best = bestDay();
    const std::int64_t oldTotal = convert::toInt64(answer["oldTotalScore"]);
    // From the player's second day on, the total is no measure for a day's record.
    const Value oldToday = answer["oldTierInfo"]["status"]["score"];
    const std::int64_t before = oldToday.isNone() ? oldTotal : std::min(oldTotal, convert::toInt64(oldToday));
    const bool isRecord = answer.map().has("oldTotalScore") && before < best && score >= best;

    _highScoreTween->setValue(double(isRecord ? before : best), Counting::Never);
    _scoreTween->setValue(double(score), Counting::Always, [=, this] {
        if (isRecord)
            animateHighscore(best);
    });
    if (answer.map().has("totalScore")) {
        _allTimeScoreTween->setValue(double(oldTotal), Counting::Never);
        _allTimeScoreTween->setValue(convert::toDouble(answer["totalScore"]));
    }
}

void ModalPostGameNext::animateHighscore(std::int64_t best) {
    highlightText(_highScoreText);
    highlightText(_scoreText);
    _highScoreTween->setValue(double(best));
}

void ModalPostGameNext::showTierData(const TierStanding &standing) {
    const auto &current = standing.current();
    const auto tier = TypeSelect::Select("tiered_rewards", current ? current->id : TierId::Lowest);
    fill(_progress, standing.progress(), 1);
    _record.set("rank", standing.rank());
    _record.set("currentTierName",
                current ? current->name() : LocalizationLoader::GetLocalized("Source.RESULT_NO_TIER"));
    _record.set("tierIcon", cellOf(tier, "sprite"));
    _record.set("tierIconMask", cellOf(tier, "sprite"));
    _record.set("nextTierText", nextTierText(standing));
    _record.set("inTier", cellOf(tier, "long_name"));
    processAndDispatch(_record);
}

void ModalPostGameNext::fillWonPowerups() {
    const auto rewards = Game::Context<RewardManager>();
    const auto won = MarrowenML::Make(ValueList());
    for (const MarrowenML::ML &part : {Game::Context<MinigamesManager>()->streakOneML(), rewards->powerupRewardML()})
        if (part)
            won->merge(part);
    // Of a stampede's points a loss keeps only a part.
    const auto loot = _won ? rewards->stampedeRewardsOfWin() : rewards->totalStampedeRewardsEarned();
    for (const MarrowenML::ML &token : Helpers::TokensOf(loot))
        if (_won || !Helpers::IsCurrency(*token, Currency::TournamentPoints))
            won->merge(token);
    if (const int coins = Game::Context<LocalCoinManager>()->coinCount(); coins > 0)
        won->merge(MarrowenML::Make(ValueList{Helpers::AmountToken("currencies", Currency::Coins, coins)}));
    if (_won)
        won->merge(MarrowenML::Make(tokensOf(rewards->collectionPieces())));
    // A report that was refused has paid nothing.
    _rewardsDisplay->show(_req->succeeded() ? won : MarrowenML::Make(ValueList()));
    _rewardsDisplay->fitGrid();
}

// --- The video ---

void ModalPostGameNext::afterAdSuccess() {
    Game::Me()->forgetTierInfo();
    Server::GamePointsDoubled(
        Asking::successOrMessage(*this, [this](const ServerRequest::Ref &answer) { PostGameAdRewards(*answer); }));
}

void ModalPostGameNext::PostGameAdRewards(const ServerRequest &answer) {
    const int points = convert::toInt32(answer.parsed()["points"]);
    ModalMessage::Make(LocalizationLoader::GetLocalized("Source.VIDEO_WATCHED_MESSAGE"), nullptr, false,
                       LocalizationLoader::GetLocalized("Source.CLAIM"))
        ->then(this, [this, points] {
            SharedBonusPoints::Make(points);
            addBonus(points);
        });
}

// The panel of the bonus leads back to this dialog.
void ModalPostGameNext::addBonus(int points) {
    _allTimeScoreTween->setValue(_allTimeScoreTween->value() + points);
    Game::Me()->tierInfo([modal = Ref(this)](const ServerRequest::Ref &request) {
        if (!modal || !request->succeeded())
            return;
        const TierStanding standing(request->parsed()["result"]);
        modal->_scoreTween->setValue(double(standing.score()));
        modal->_highScoreTween->setValue(double(bestDay()));
        modal->showTierData(standing);
    });
}
