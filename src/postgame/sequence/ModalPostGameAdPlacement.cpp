#include "postgame/sequence/ModalPostGameAdPlacement.h"

#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "game/scoring/ScoreManager.h"
#include "platform/ads/AdPlacement.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/sound/SoundPlayer.h"
#include "ui/text/PolishingTextTween.h"

using namespace engine;
using Self = ModalPostGameAdPlacement;

namespace {

bool hasEverBought() {
    for (const auto &product : *(*Game::Me())["iaps"])
        if (product->getInt("buys") > 0)
            return true;
    return false;
}

} // namespace

struct ModalPostGameAdPlacement::StateWaiting : ParentState<Self> {
    int _waitTime = 0; // seconds

    void enter(const ValueMap &) override {
        _waitTime = Helpers::settingInt("post_game_video_wait_time");
        countDown();
    }

    void countDown() {
        _m->_timerText->setText(std::to_string(_waitTime) + "s");
        after(1, this, [this] {
            if (--_waitTime > 0)
                countDown();
            else
                toState<StateCancel>();
        });
    }
};

REGISTER(ModalPostGameAdPlacement, MonoModal) {
    field("_all", &Self::_all).required();
    field("_characterWon", &Self::_characterWon).required();
    field("_characterLoss", &Self::_characterLoss).required();
    field("_timerText", &Self::_timerText).required();
    field("_displayText", &Self::_displayText).required();
    field("_cancelButton", &Self::_cancelButton).required();
    field("_watchButton", &Self::_watchButton).required();
    field("_playIcon", &Self::_playIcon).required();
    field("_waitingWheel", &Self::_waitingWheel).required();
    method("tapAccept", &Self::tapAccept);
    method("tapCancel", &Self::tapCancel);
    state<StateLoading>("StateLoading");
    state<StateWaiting>("StateWaiting");
    state<StateCancel>("StateCancel");
}

Ref<Self> ModalPostGameAdPlacement::Make(float pointsToDouble, const Ref<PolishingTextTween> &pointsTween,
                                         std::function<void(bool)> callback, bool winning, const Ref<AdPlacement> &ap,
                                         std::function<void()> adPlaying) {
    const auto offer = open<Self>("modal/modalPostGameAdPlacement");
    offer->_pointsToDouble = pointsToDouble;
    offer->_pointsTween = pointsTween;
    offer->_callback = std::move(callback);
    offer->_winning = winning;
    offer->_ap = ap;
    offer->_whileAdPlays = std::move(adPlaying);
    offer->toState<StateLoading>();
    offer->_displayText->setText(
        LocalizationLoader::GetLocalized(winning ? "Source.DOUBLE_YOUR_POINTS" : "Source.SAVE_YOUR_POINTS"));
    offer->_character = winning ? offer->_characterWon : offer->_characterLoss;
    offer->_character->setActive(true);
    offer->_all->setAlpha(0);
    offer->_all->setBlocksTaps(false); // a finger that is still busy with the table starts no video
    after(0.5f, offer.get(), [offer] { offer->setup(); });
    return offer;
}

void ModalPostGameAdPlacement::setup() {
    if (_closed)
        return;
    _all->setBlocksTaps(true);
    fade(_all, 1, 0.5f);
    moveAnchoredY(_character, 0, 0.5f).delay(0.25f);
    if (hasEverBought())
        toState<StateCancel>();
    else
        toState<StateWaiting>();
}

void ModalPostGameAdPlacement::tapAccept() {
    if (_closed || !_watchButton->interactable())
        return;
    _watchButton->setInteractable(false);
    _playIcon->setActive(false);
    _waitingWheel->setActive(true);
    keepOpen(3);
    listen(_ap->onWatchedToEnd, [this] { keepOpen(8); });
    _displayText->setText("");
    if (_whileAdPlays)
        _whileAdPlays();
    _ap->play([offer = Ref(this)](AdPlayer::ViewResult result) {
        if (offer)
            offer->afterPlay(result);
    });
}

void ModalPostGameAdPlacement::keepOpen(float seconds) {
    _cancelButton->setInteractable(false);
    _reopening.cancel();
    _reopening = after(seconds, this, [this] { _cancelButton->setInteractable(true); });
}

void ModalPostGameAdPlacement::afterPlay(AdPlayer::ViewResult result) {
    _success = result == AdPlayer::ViewResult::Watched;
    if (_success && _winning)
        doublePoints();
    if (!_ap->wasRefused())
        return end();
    ModalMessage::Make(LocalizationLoader::GetLocalized(_ap->reasonOfFailure()))->then(this, [this] { end(); });
}

void ModalPostGameAdPlacement::doublePoints() {
    Game::Context<ScoreManager>()->givePoints(int(_pointsToDouble));
    SoundPlayer::PlaySound("PostGame/going_up");
    shakeRotation(_pointsTween, 0.5f, 8.f);
}

void ModalPostGameAdPlacement::end() {
    if (std::exchange(_closed, true))
        return;
    _all->setBlocksTaps(false);
    moveAnchoredY(_character, -1000, 1);
    fade(_all, 0, 0.25f).delay(0.5f).onComplete(this, [this] { close(); });
}

void ModalPostGameAdPlacement::close() {
    const auto callback = std::exchange(_callback, nullptr);
    MonoModal::close();
    if (callback)
        callback(_success);
}

void ModalPostGameAdPlacement::processInput() {
    if (isIn<StateCancel>() && _cancelButton->interactable())
        end();
}
