#include "game/pocket/SharedPocketCardConverter.h"

#include "contract/PowerupId.h"
#include "core/creation/Creation.h"
#include "engine/object/Callbacks.h"
#include "engine/object/Register.h"
#include "game/cards/NumSuit.h"
#include "game/pocket/Pockets.h"
#include "game/powerups/SharedPowerupUI.h"
#include "game/views/SharedCard.h"
#include "ui/animation/ABAnimation.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

REGISTER(SharedPocketCardConverter, Component) {
    field("_iconHolder", &SharedPocketCardConverter::_iconHolder).required();
    field("_cardHolder", &SharedPocketCardConverter::_cardHolder).required();
}

Ref<SharedPocketCardConverter> SharedPocketCardConverter::Make(int pocketNum, Callback callback, bool playOnAwake) {
    const auto converter = Helpers::create<SharedPocketCardConverter>("shared/sharedPocketCardConverter");
    converter->make(pocketNum, std::move(callback), playOnAwake);
    return converter;
}

void SharedPocketCardConverter::make(int pocketNum, Callback callback, bool playOnAwake) {
    _callback = std::move(callback);
    _pocketNum = pocketNum;
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::TopMost);
    const auto card = SharedCard::Make(Suit::Pocket, pocketNum, true);
    card->setContainer(_cardHolder);
    card->object().setSiblingIndex(0);
    _cardHolder->transform().setLocalScale({0, 1, 1});
    if (playOnAwake)
        moveLocalY(this, 0, 0.75f).onComplete(this, [this] { playFlip(); });
}

void SharedPocketCardConverter::playFlip() {
    Sequence::make()
        .delay(0.1f)
        .append(scaleX(_iconHolder, 0, 0.25f))
        .call(this, [this] { playSound(); })
        .append(scaleX(_cardHolder, 1, 0.25f))
        .onComplete(this, [this] { animateOut(); });
}

void SharedPocketCardConverter::playSound() {
    SoundPlayer::PlaySound("Core/cards/flip");
}

void SharedPocketCardConverter::animateOut() {
    ScreenPosition destination = glm::vec3(0);
    if (const auto panel = Pockets::panel()) {
        destination = panel->pocketCards().at(std::size_t(_pocketNum - PowerupId::FirstPocketCard));
        _callback = inTurn(std::move(_callback), [panel, rank = _pocketNum] {
            if (panel)
                panel->updatePocketCard(rank);
        });
    }
    ABAnimation::Anim_TossUp(Sequence::make(), _cardHolder, destination, 0.5f)
        .insert(0, scale(_cardHolder, 0.4f, 0.5f))
        .onComplete(this, [this] { done(); });
}

void SharedPocketCardConverter::done() {
    const Callback callback = std::exchange(_callback, nullptr);
    object().destroy();
    if (callback)
        callback();
}
