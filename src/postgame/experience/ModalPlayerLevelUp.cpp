/*
 * Runs the level-up dialog as a chain of animations in which each step starts the next when it
 * ends. The request to the server and the opening animation start together, and
 * `celebrateWhenReady()` joins them: the later of the two sets off the burst of experience, the
 * turning number, the card back if there is one, and the rewards. The rewards unlock the continue
 * button, whose tap plays the closing animation. A refusal leaves that chain and closes the dialog
 * through a message.
 */
#include "postgame/experience/ModalPlayerLevelUp.h"

#include "contract/Currency.h"
#include "core/contexts/Game.h"
#include "core/creation/Content.h"
#include "core/creation/PlayerPicture.h"
#include "core/reporting/MarketingEvents.h"
#include "core/values/Formatting.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "server/commands/catalogue/GameCommands.h"
#include "server/downloads/RemoteImageLoader.h"
#include "ui/animation/ABAnimation.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/rewards/MLDisplay.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

// Looks like nothing, but unlike a scale of zero it leaves a transform that can still be inverted.
static constexpr float tiny = 0.001f;

REGISTER(ModalPlayerLevelUp, MonoModal) {
    field("_payout", &ModalPlayerLevelUp::_payout).required();
    field("_xpBonus", &ModalPlayerLevelUp::_xpBonus).required();
    field("_avatar", &ModalPlayerLevelUp::_avatar).required();
    field("_cardBackImage", &ModalPlayerLevelUp::_cardBackImage).required();
    field("_burst", &ModalPlayerLevelUp::_burst).required();
    field("_levelValueText", &ModalPlayerLevelUp::_levelValueText).required();
    field("_bottomArea", &ModalPlayerLevelUp::_bottomArea).required();
    field("_cardBackArea", &ModalPlayerLevelUp::_cardBackArea).required();
    field("_personalArea", &ModalPlayerLevelUp::_personalArea).required();
    field("_container", &ModalPlayerLevelUp::_container).required();
    field("_pointsPerCardArea", &ModalPlayerLevelUp::_pointsPerCardArea).required();
    method("tapContinue", &ModalPlayerLevelUp::tapContinue);
}

// Compares with `amount_c`, the experience already converted, so bubbles that still drift don't
// count. If the next level requires 200, it is due at 200 but not at 199. Past the last row of the
// table there is no next level, and the answer is false.
bool ModalPlayerLevelUp::IsDue() {
    const auto purse = Game::Me()->getRowSet("currencies");
    const auto experience = purse ? purse->get({Currency::Experience}) : nullptr;
    const auto next = TypeSelect::Select("player_levels", Game::Me()->level() + 1);
    return experience && next && next->getInt("xp_required") <= experience->getInt("amount_c");
}

Ref<ModalPlayerLevelUp> ModalPlayerLevelUp::Make() {
    const auto modal = open<ModalPlayerLevelUp>("modal/modalPlayerLevelUp");
    modal->begin();
    return modal;
}

void ModalPlayerLevelUp::begin() {
    // Kept for the whole dialog, because the player's own level may rise as soon as the server
    // answers, while the old number must stay on show until `turnNumber()`.
    _nextLevel = Game::Me()->level() + 1;
    _level = TypeSelect::Select("player_levels", _nextLevel);
    // Without a row the payout and the bonus stay unfilled and no card back is shown, but the
    // request still goes out. A `card_back` of 0 stands for none.
    if (_level) {
        if (const int cardBack = _level->getInt("card_back"))
            _cardBack = TypeSelect::Select("card_backs", cardBack);
        _payout->show(_level->getMML("payout"));
        _xpBonus->setKey("Source.XP_PER_CARD_PLAYED", {Helpers::Grouped(_level->getInt("xp_per_card"))});
    }
    _cardBackArea->object().setActive(_cardBack != nullptr);
    _levelValueText->setText(std::to_string(_nextLevel - 1));
    RemoteImageLoader::LoadImage(_avatar, Helpers::imageURL(Game::Me()));

    askServer();
    SoundPlayer::PlaySound("Meta/levelup");
    _container->transform().setScale(tiny);
    scale(_container, 1, 0.75f).ease(Ease::OutElastic).onComplete(this, [this] { showPlayer(); });
}

// Until the answer the back key can't close the dialog: whoever waits for that then looks at the player's level.
void ModalPlayerLevelUp::askServer() {
    // The pause begins while the callback is being built, so before the request is sent. Both
    // outcomes end it, as the callback resumes before it looks at the result.
    Server::PlayerLevelUp({this, [this, resume = interactabilityPause()](const ServerRequest::Ref &request) {
                               resume();
                               request->succeeded() ? celebrateWhenReady() : showRefusal(*request);
                           }});
}

void ModalPlayerLevelUp::showRefusal(const ServerRequest &request) {
    // Hides the content but keeps the dialog itself, which has to be there to close once the
    // message is answered. The celebration can't start any more: the fading picture takes
    // `_awaited` from 2 to 1 at most.
    _container->setActive(false);
    ModalMessage::Make(Asking::refusalOf(request))->then(this, [this] { close(); });
}

void ModalPlayerLevelUp::showPlayer() {
    fade(_burst, 0.5f, 1);
    fade(_personalArea, 1, 1).onComplete(this, [this] { celebrateWhenReady(); });
}

// Called once by the server's yes and once by the end of the fade, in either order. An answer
// after 0.4 seconds brings `_awaited` to 1 and returns; the fade, done after 0.75 + 1 seconds,
// brings it to 0 and goes on.
void ModalPlayerLevelUp::celebrateWhenReady() {
    if (--_awaited > 0)
        return;
    Helpers::LogFacebookLevelEvent(_nextLevel);
    burstExperience();
}

void ModalPlayerLevelUp::burstExperience() {
    const auto experience = TypeSelect::Select("currencies", Currency::Experience);
    // Holds a reference that is tested, not a bare `this`, since icons may still be flying when
    // the dialog is gone. The icon is destroyed before that test, so that it doesn't stay on the
    // screen in that case.
    const auto arrive = [self = Ref(this)](const Object &icon) {
        if (icon)
            icon->destroy();
        if (!self)
            return;
        SoundPlayer::PlaySound("Meta/gong");
        for (const Movable &part : {Movable(self->_avatar), Movable(self->_personalArea)})
            shakeAnchored(part, 0.2f, 20, {.vibrato = 30}).delay(0.75f);
    };
    ABAnimation::Burst_Sprite(Sequence::make(), ABAnimation::Anim_BurstSuck,
                              experience ? experience->getString("sprite") : "", _bottomArea, _personalArea, 6, 1,
                              0.25f, 1, arrive)
        .onComplete(this, [this] { turnNumber(); });
}

void ModalPlayerLevelUp::turnNumber() {
    Sequence::make()
        .append(fade(_levelValueText, 0, 0.5f).ease(Ease::Linear))
        .call(this,
              [this] {
                  // Swapped while the old number is faded out, so no jump is seen. Shrinking it
                  // here gives the elastic growth to 1.1 its starting point.
                  _levelValueText->setText(std::to_string(_nextLevel));
                  _levelValueText->object().transform().setScale(tiny);
              })
        .append(fade(_levelValueText, 1, 0.1f))
        .join(scale(_levelValueText, 1.1f, 0.5f).ease(Ease::OutElastic).delay(0.5f))
        .onComplete(this, [this] { _cardBack ? showCardBack() : showRewards(); });
}

void ModalPlayerLevelUp::showCardBack() {
    Helpers::spriteFromBundleAtlas(_cardBackImage, _cardBack->getString("sprite"));
    fade(_cardBackArea, 1, 1).onComplete(this, [this] { showRewards(); });
}

void ModalPlayerLevelUp::showRewards() {
    _pointsPerCardArea->setActive(true);
    scale(_pointsPerCardArea, 1, 0.25f);
    fade(_bottomArea, 1, 1);
    // Opens the gate that `tapContinue()` checks; taps before this moment do nothing.
    _bottomArea->setInteractable(true);
}

void ModalPlayerLevelUp::tapContinue() {
    if (!_bottomArea->interactable())
        return;
    // Locks out further taps during the 1.75 seconds until the dialog closes. A second one would
    // let the payout fly again and start a second closing sequence.
    _bottomArea->setInteractable(false);
    guarded([&] { _payout->aToB(nullptr, 0.6f, 0.1f, true); });
    _payout->clear();
    Sequence::make()
        .wait(0.5f)
        .append(fade(_bottomArea, 0, 1))
        .append(scale(_container, tiny, 0.25f))
        .onComplete(this, [this] { close(); });
}
