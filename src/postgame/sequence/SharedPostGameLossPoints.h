#pragma once

#include "postgame/sequence/PostGameSteps.h"

class ModalPostGameAdPlacement;
namespace engine {
class Text;
}

// What follows a lost game: dynamite blows a part of the points away, unless the player watches a video before its fuse
// has burnt down. Then it reports the loss and shows what that has brought. The steps stand below in their order.
class SharedPostGameLossPoints : public PostGameSteps {
    REGISTERED;

public:
    // The callback gets the answer to the report, when the sequence has gone.
    static engine::Ref<SharedPostGameLossPoints> Make(ServerRequest::Callback callback);

    const Object &pointsLand() const { return _pointsLand; } // of the marker of double points
    void launch(const Object &launchMe);                     // throws it off the screen

    void update() override;

private:
    void startLossFlow();
    void step0(); // the cards fall
    void afterCardsFell();
    void showInterstitial();
    void step1(); // the board appears
    void step2(); // the score comes onto it
    void step3(); // and the dynamite
    void step4(); // the fuse burns
    void holdFuse();
    void step5Ad(bool watched);
    void step5(); // the explosion
    void setExplosion();
    void setLoserPoints();
    void settlePoints();
    void setDoublePoints();
    void doublePoints();
    void step6(); // the report
    void sendReport();
    void step7(const ServerRequest::Ref &answer);
    void showDoublePointsEventXp();
    void doublePointsEvent();
    void drawLeaderboard();
    void afterSlideOut();
    void postgameChestsBucket(const ServerRequest::Ref &answer);
    void postgameChests();
    void showPuzzle();
    void finalAction();

    void shrinkLabels();

    Object _pointsTextOne;
    Object _pointsTextTwo;
    Object _dynamiteArea;
    Object _pointsParent; // where the score stands
    Object _pointsLand;
    std::vector<engine::Ref<engine::AnimationController>> _explosions;
    std::vector<engine::Ref<engine::Text>> _launchPointsText;
    engine::Ref<engine::AnimationController> _dynamiteAnimator; // its clip is as long as the fuse burns

    ServerRequest::Callback _callback;
    engine::Ref<AdPlacement> _gameLossPlacement;
    bool _isOffered = false; // the video
    engine::Ref<ModalPostGameAdPlacement> _offer;
    bool _animPlaying = false; // the fuse is lit, and nothing is decided yet
    bool _adInvoked = false;   // a video holds the fuse up
    std::size_t _explosionIndex = 0;
    int _loserPoints = 0; // what the loss keeps
};
