#pragma once

#include "postgame/sequence/PostGameChoice.h"

class CountdownLabel;
class MLDisplay;
class PolishingTextTween;
class TierStanding;
namespace engine {
class Image;
class Text;
} // namespace engine

// The usual end of a game: where the player now stands in the day's tournament, what the game has brought, and the ways
// on. Its receivers also get "rank", "currentTierName", "inTier" (the long name), "tierIcon", "tierIconMask" and
// "nextTierText".
class ModalPostGameNext : public PostGameChoice {
    REGISTERED;

public:
    static engine::Ref<ModalPostGameNext> Make(bool won, Action playAgain, Action lobby, ServerRequest::Ref req);

    void tapRetry() { tapNextLevel(); }
    void tapLobbyLost() { close(); }
    // A video was watched here: the server counts the game's points once more.
    void afterAdSuccess();

private:
    struct StateWon : MonoState {};
    struct StateLost : MonoState {};

    void make(engine::ValueMap record);
    void showScores(std::int64_t score);
    void animateHighscore(std::int64_t best);
    void showTierData(const TierStanding &standing);
    void fillWonPowerups();
    void PostGameAdRewards(const ServerRequest &answer);
    void addBonus(int points);

    Object _tierInfoPanel;
    Object _noTierInfo; // in its place when the answer tells of no tournament
    engine::Ref<engine::Image> _progress;
    engine::Ref<CountdownLabel> _eventTimeLeft;
    engine::Ref<engine::Text> _playButtonLabel;
    engine::Ref<engine::Text> _retryButtonLabel;
    engine::Ref<MLDisplay> _rewardsDisplay;
    engine::ValueMap _record; // what the receivers show
    engine::Ref<PolishingTextTween> _scoreTween;
    engine::Ref<PolishingTextTween> _highScoreTween;
    engine::Ref<PolishingTextTween> _allTimeScoreTween;
    engine::Ref<engine::Text> _highScoreText;
    engine::Ref<engine::Text> _scoreText;
};
