#include "postgame/sequence/ModalPostGameLevel.h"

#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "data/player/Progress.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "ui/binding/TieInDataSource.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;
using Self = ModalPostGameLevel;

REGISTER(ModalPostGameLevel, PostGameChoice) {
    field("_iron", &Self::_iron).required();
    field("_almost", &Self::_almost).required();
    field("_complete", &Self::_complete).required();
    field("_board", &Self::_board).required();
    field("_animationsParent", &Self::_animationsParent).required();
    field("_bigBurst", &Self::_bigBurst).required();
    field("_smallBurst", &Self::_smallBurst).required();
    field("_smoke", &Self::_smoke).required();
    field("_buttons", &Self::_buttons).required();
    field("_buttonDisplay", &Self::_buttonDisplay).required();
    field("_levelLabel", &Self::_levelLabel).required();
    field("_nextLevelLabel", &Self::_nextLevelLabel).required();
    field("_ironUpPosition", &Self::_ironUpPosition);
    field("_ironBoardPosition", &Self::_ironBoardPosition);
}

Ref<ModalPostGameLevel> ModalPostGameLevel::Make(bool won, Action playAgain, Action lobby, ServerRequest::Ref req) {
    const auto modal = open<Self>("modal/modalPostGameLevel");
    modal->processAndDispatch(modal->offer(won, std::move(playAgain), std::move(lobby), std::move(req)));
    modal->make();
    return modal;
}

void ModalPostGameLevel::make() {
    _ironPosition = _iron->transform().localPosition();
    _complete->setActive(false);
    _almost->setActive(false);
    _buttons->setInteractable(false);
    if (IsMadeForPlayer()) {
        _buttonDisplay->setAlpha(0);
        _buttonDisplay->setInteractable(false);
    }
    _levelLabel->setText(std::to_string(Helpers::GamesWon() + (_won ? 0 : 1)));
    _nextLevelLabel->setText(playLabel());
    branding();
}

void ModalPostGameLevel::branding() {
    Sequence show = Sequence::make();
    show.append(moveLocal(_iron, _ironUpPosition, 1))
        .wait(0.3f)
        .append(moveLocal(_iron, _ironBoardPosition, 0.2f))
        .call(this, [this] { strike(); })
        .wait(0.7f)
        .append(moveLocal(_iron, _ironPosition, 0.4f))
        .call(this, [this] { _buttons->setInteractable(true); });
    if (IsMadeForPlayer())
        show.wait(Helpers::settingFloat(SettingId::SecondsOfLevelDialog))
            .append(moveLocalX(_board, -1000, 0.5f))
            .join(moveLocalX(_animationsParent, -1000, 0.5f))
            .call(this, [this] { playAgainUnasked(); });
}

void ModalPostGameLevel::strike() {
    _smoke->play();
    SoundPlayer::PlaySound("PostGame/branding_iron");
    shakeAnchored(_board, 0.3f, 10.f, {.vibrato = 30});
    _levelLabel->object().setActive(true);
    (_won ? _complete : _almost)->setActive(true);
    if (_won) {
        scale(_bigBurst, 1, 0.5f);
        scale(_smallBurst, 1, 0.5f);
    }
}

bool ModalPostGameLevel::takesChoice() const {
    return _buttons->interactable() && _buttonDisplay->interactable();
}

void ModalPostGameLevel::processInput() {
    if (takesChoice())
        tapLobbyWon();
}

void ModalPostGameLevel::processReturnInput() {
    if (takesChoice())
        tapNextLevel();
}
