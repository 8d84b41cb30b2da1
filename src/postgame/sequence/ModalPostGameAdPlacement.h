#pragma once

#include "engine/object/Waiting.h"
#include "platform/ads/AdPlayer.h"
#include "ui/modals/MonoModal.h"

class PolishingTextTween;
namespace engine {
class Button;
class Text;
} // namespace engine

// Offers a video that doubles the points of a win, or saves those of a loss. It leaves the middle of the screen to the
// score, which lies in front of it. Players who never bought anything can decline only after a few seconds.
class ModalPostGameAdPlacement : public MonoModal {
    REGISTERED;

public:
    // The callback runs exactly once, however the dialog closes. After a win a watched video has by then added
    // `pointsToDouble` to the game's score. `adPlaying` runs when the video starts.
    static engine::Ref<ModalPostGameAdPlacement> Make(float pointsToDouble,
                                                      const engine::Ref<PolishingTextTween> &pointsTween,
                                                      std::function<void(bool watched)> callback, bool winning,
                                                      const engine::Ref<AdPlacement> &ap,
                                                      std::function<void()> adPlaying = nullptr);

    void tapAccept();
    void tapCancel() { end(); }
    void end(); // fades out, then closes

    void close() override;
    void processInput() override;

private:
    struct StateLoading : MonoState {};
    struct StateWaiting;
    struct StateCancel : MonoState {};

    void setup();
    void keepOpen(float seconds); // neither "No, thanks" nor the back key ends it meanwhile
    void afterPlay(AdPlayer::ViewResult result);
    void doublePoints();

    engine::Ref<engine::CanvasGroup> _all;
    Object _characterWon;
    Object _characterLoss;
    engine::Ref<engine::Text> _timerText;
    engine::Ref<engine::Text> _displayText;
    engine::Ref<engine::Button> _cancelButton;
    engine::Ref<engine::Button> _watchButton;
    Object _playIcon;     // on that button,
    Object _waitingWheel; // which takes its place once the video was asked for

    std::function<void(bool)> _callback;
    std::function<void()> _whileAdPlays;
    engine::Ref<PolishingTextTween> _pointsTween;
    engine::Ref<AdPlacement> _ap;
    Object _character; // the one of the two that is shown
    float _pointsToDouble = 0;
    bool _winning = false;
    bool _success = false;
    bool _closed = false;
    engine::Delay _reopening; // of the way out
};
