#pragma once

#include "engine/object/Component.h"
#include "server/requests/ServerRequest.h"
#include "ui/modals/ModalStack.h"

class AdPlacement;
class PolishingTextTween;
class SharedAnimatedLeaderboard;
namespace engine {
class AnimationController;
}

// The steps that the sequences after a win and after a loss have in common, and their base. Each step is handed the
// next one, and runs it exactly once: when it is over, or at once when it has nothing to show.
//
//     playInterstitial(step(&SharedPostGameAnimation::cashOurRemaingingCards));
//
// A sequence lies on the top layer, in front of its own dialogs, so nothing in its template may take taps.
class PostGameSteps : public engine::Component {
    REGISTERED;

protected:
    using Step = std::function<void()>;
    using Object = engine::Ref<engine::SceneObject>;

    // A callback for others to keep. Only its first call counts, and none once the sequence has gone. While the player
    // reads a page, such as somebody's card, it waits behind that.
    template <class Sequence, class... Arguments>
    std::function<void(Arguments...)> step(void (Sequence::*method)(Arguments...)) {
        const auto waiting = std::make_shared<engine::Ref<Sequence>>(static_cast<Sequence *>(this));
        return [waiting, method](Arguments... arguments) {
            if (const auto sequence = std::exchange(*waiting, nullptr))
                ModalStack::WhenUncovered(sequence.get(), [=] { (sequence.get()->*method)(arguments...); });
        };
    }

    // Takes its place on the screen and finds the game's score display. The result is the placement of that video;
    // null while the service of advertisements isn't ready.
    engine::Ref<AdPlacement> setUp(int videoPlacement);
    bool canOffer(const engine::Ref<AdPlacement> &video) const;

    // Until all coins and points that are still flying, or are shown in front of the table, have been counted.
    void awaitLandings(Step next);
    void playInterstitial(Step next);
    // While the server is slow, the player may leave the sequence for the town. The result ends that.
    Step beginWait();
    // The callback for the game's report, which still counts after the player has left.
    ServerRequest::Callback awaitReport(ServerRequest::Callback next);
    // Keeps the answer to the game's report. A refusal leads to the lobby, and gives false.
    bool accept(const ServerRequest::Ref &answer);

    // --- The score, from the top bar to the leaderboard ---
    void bringScoreTo(const Object &place, Step next);
    void flyDoubleXpTo(const Object &place, Step next);
    void countScoreTo(int points, std::string_view sound, Step next = nullptr);
    void playDoublePointsEvent(Step update, Step next);
    void playLeaderboard(int points, Step next);
    void putScoreAway(Step next);

    // --- Prizes ---
    void playChest(Step next);
    void playPuzzle(Step next);

    Object _pointsArea; // what the score stands on
    engine::Ref<PolishingTextTween> _scoreText;
    ServerRequest::Ref _req;

private:
    void awaitLandings(Step next, double deadline);
    void triggerAnimations();
    void afterLeaderboard(const engine::Ref<SharedAnimatedLeaderboard> &leaderboard, Step next);
    void beforeScrollToNewScore(Step resume);

    std::vector<engine::Ref<engine::AnimationController>> _doubleXpAnimators;
    engine::Ref<SharedAnimatedLeaderboard> _leaderboard;
    engine::Ref<AdPlacement> _interstitial;
    bool _isVideoReady = false;
};
