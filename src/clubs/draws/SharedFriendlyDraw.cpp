/*
 * Plays a queue of draws as a chain of animations in which each step starts the next when it
 * completes. Make() fills the queue, started() grows the view, and then nextEntry() leads through
 * showWhoPlayed(), pullCard(), makeCard() and moveCard() for the front entry. That entry stays at
 * the front until its card has landed, because the later steps read it again from there. Once the
 * queue is empty, the view shrinks, calls back and destroys itself.
 */
#include "clubs/draws/SharedFriendlyDraw.h"

#include "clubs/draws/ClubStacks.h"
#include "clubs/draws/LiftedCards.h"
#include "clubs/event/ModalClub.h"
#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "core/creation/PlayerPicture.h"
#include "core/states/Continuation.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthority.h"
#include "data/rows/MarrowenRow.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/text/Text.h"
#include "game/views/SharedCard.h"
#include "server/downloads/RemoteImageLoader.h"
#include "social/profile/SharedAvatar.h"
#include "ui/animation/ABAnimation.h"
#include "ui/binding/SharedItemSwapper.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/sound/CardSounds.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

namespace {

constexpr auto topMost = CanvasManager::Layer::TopMost;

std::shared_ptr<User> userOf(const std::string &id) {
    return Game::Me()->authority().get<User>(id);
}

std::string nameOf(const User &user) {
    const std::string name = user.name();
    return name == "0" ? LocalizationLoader::GetLocalized("Source.FORMER_MEMBER") : name; // "0" is a row without one
}

// Values up to 10 print as digits; 11, 12 and 13 become the indexes 0, 1 and 2 into "JQK", so 12
// gives "Q". The value must not exceed 13, the last one with a letter.
std::string rankText(int value) {
    return value > 10 ? std::string(1, "JQK"[value - 11]) : std::to_string(value);
}

} // namespace

REGISTER(SharedFriendlyDraw, Component) {
    field("_buttonSkip", &SharedFriendlyDraw::_buttonSkip).required();
    field("_avatar", &SharedFriendlyDraw::_avatar).required();
    field("_cardReceiver", &SharedFriendlyDraw::_cardReceiver).required();
    field("_drawText", &SharedFriendlyDraw::_drawText).required();
    method("tapSkip", &SharedFriendlyDraw::tapSkip);
}

Ref<SharedFriendlyDraw> SharedFriendlyDraw::Make(std::function<void()> callback) {
    const auto replay = Helpers::create<SharedFriendlyDraw>("shared/sharedFriendlyDraw");
    replay->make(std::move(callback));
    return replay;
}

void SharedFriendlyDraw::make(std::function<void()> callback) {
    // The queue holds its own copies, and the pictures of all entries are requested now, ahead of
    // the moment at which each is shown.
    for (const auto &draw : ClubDraws::friendly()) {
        _accepts.push_back(draw);
        RemoteImageLoader::Preload(Helpers::imageURL(userOf(draw.userId)));
    }
    _callback = Continuation::Make(object(), nobody, std::move(callback));
    // Almost nothing to see yet; started() grows it from here to full size.
    object().transform().setScale(0.001f);
}

void SharedFriendlyDraw::started() {
    TransformExtensions::SetCanvasLayer(object(), topMost);
    _drawText->setText("");
    fade(_drawText, 0, 0.01f * timescale());
    _avatar->transform().setScale(0.01f);
    // The first entry waits until the view has its full size.
    scale(this, 1, 0.5f * timescale()).ease(Ease::OutBack).onComplete(this, [this] { nextEntry(); });
}

// This also runs when the view goes before the replay has ended. The card on show and the lifted
// cards that no entry has used yet are removed with it.
void SharedFriendlyDraw::destroyed() {
    if (_card)
        _card->object().destroy();
    for (const char *name : LiftedCards::friendly)
        ABAnimation::PDestroy(name);
}

void SharedFriendlyDraw::tapSkip() {
    _buttonSkip->setActive(false);
    // It is not reset, so every later call of timescale() gives 0.1: a flight of 0.5 seconds then
    // takes 0.05.
    _skipped = true;
}

void SharedFriendlyDraw::nextEntry() {
    if (_accepts.empty()) {
        scale(this, 0.01f, 0.5f * timescale()).ease(Ease::InBack).onComplete(this, [this] {
            // The callback is a member, so it has to run before the object that holds it is
            // destroyed.
            _callback();
            object().destroy();
        });
        return;
    }
    SoundPlayer::PlaySound("Generic/Upper01");
    showWhoPlayed();
    pullCard();
}

void SharedFriendlyDraw::showWhoPlayed() {
    const ClubDraws::FriendlyDraw &entry = _accepts.front();
    const std::string suit = TypeSelect::Select("club_stacks", entry.stack)->getString("emoji");
    _drawText->setText(LocalizationLoader::GetLocalized("Source.PLAYED_THE",
                                                        {nameOf(*userOf(entry.userId)), rankText(entry.value), suit}));
    fade(_drawText, 1, 0.1f * timescale()).ease(Ease::Linear);
    scale(_avatar, 1, 0.1f * timescale());
    // The first entry has the swapper build the avatar; later entries change that same one.
    if (_sharedAvatar)
        _sharedAvatar->changeTo(entry.userId);
    else
        _sharedAvatar = _avatar->component<SharedItemSwapper>()->run({entry.userId})->component<SharedAvatar>();
}

void SharedFriendlyDraw::pullCard() {
    // A name outlives its card when the scene was loaded anew.
    const auto name =
        std::ranges::find_if(LiftedCards::friendly, [](const char *each) { return ABAnimation::PGet(each).exists(); });
    // No lifted card is left for this entry, so its card simply opens at the receiver.
    if (name == std::end(LiftedCards::friendly))
        return makeCard();
    const Ref<SceneObject> lifted = ABAnimation::PGet(*name);
    CardSounds::playSlide();
    lifted->toFront();
    // At normal pace the width is zero after 0.15 seconds, before the move ends at 0.25.
    // makeCard() then opens the face from zero width, so that the two cards look like one turning
    // over.
    ABAnimation::Anim_SimpleMove(Sequence::make(), lifted, _cardReceiver, 0.25f)
        .join(resize(lifted, ClubStacks::cardSize, 0.25f * timescale()))
        .join(scaleX(lifted, 0, 0.15f * timescale()).ease(Ease::Linear))
        .onComplete(this, [this, name] {
            // Destroying the card under this name makes the next entry's search go on to another
            // one.
            ABAnimation::PDestroy(*name);
            makeCard();
        });
}

void SharedFriendlyDraw::makeCard() {
    const ClubDraws::FriendlyDraw &entry = _accepts.front();
    SoundPlayer::PlaySound("Core/cards/flip");
    _card = SharedCard::Make(ClubStacks::suitOf(entry.stack), entry.value, true);
    TransformExtensions::SetCanvasLayer(_card->object(), topMost);
    Transform &place = _card->object().transform();
    place.setSize(ClubStacks::cardSize);
    place.setWorldPosition(_cardReceiver->transform().worldPosition());
    place.setLocalScale({0, 1, 1});
    scaleX(_card, 1, 0.15f * timescale());
    // The second counts from the creation of the card. With 0.15 seconds spent on opening, the
    // face can be read for about 0.85 before it flies off.
    after(timescale(), this, [this] { moveCard(); });
}

void SharedFriendlyDraw::moveCard() {
    const float seconds = 0.5f * timescale();
    CardSounds::playSlide();
    scale(_avatar, 0.01f, 0.1f * timescale());
    fade(_drawText, 0, 0.1f * timescale()).ease(Ease::Linear);
    Sequence flight = Sequence::make().append(rotate(_card, ClubStacks::cardAngles, seconds));
    // Without a stack to fly to, the card only rotates, but the sequence still completes and the
    // replay goes on.
    if (const auto stack = ClubStacks::find(_accepts.front().stack))
        flight.join(ABAnimation::Fly(_card, stack, seconds));
    flight.onComplete(this, [this] {
        // The club's screen may be closed by now; then only the animation is finished. The entry
        // is read here, so it may be popped only afterwards.
        if (const auto screen = ModalClub::Current())
            screen->forceStack(_accepts.front().stack, _accepts.front().value);
        _card->object().destroy();
        _accepts.pop_front();
        nextEntry();
    });
}
