/*
 * Draws one club card: asks the server for it while its back flies in from the deck, and goes on
 * when both are done. Request and flight each end in `endThread`, and the later one leads to
 * `flip` or to `slideBack`. A card that was granted is turned, celebrated with matching club
 * mates, moved to its stack and landed; a refused one returns to the deck and a message follows.
 * Stack and rank are read from the stored answer throughout. The caller is called back as the card
 * sets off for its stack, so the next draw may overlap with this one.
 */
#include "clubs/draws/SharedClubCardDraw.h"

#include "clubs/draws/ClubDraws.h"
#include "clubs/draws/ClubStacks.h"
#include "clubs/draws/DrawAreaMachine.h"
#include "clubs/event/ModalClub.h"
#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "core/values/Chance.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/tables/AnimationLength.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/value/Convert.h"
#include "game/views/SharedCard.h"
#include "server/commands/catalogue/ClubCommands.h"
#include "ui/animation/ABAnimation.h"
#include "ui/bars/SharedTopBar.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/effects/SharedPopcorn.h"
#include "ui/input/InputLock.h"
#include "ui/sound/CardSounds.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

namespace {

constexpr auto topMost = CanvasManager::Layer::TopMost;
constexpr glm::vec3 anglesOnDeck{0, 0, 45};
constexpr float roomToPopUp = 280; // so that no face leaves the screen at the top

int numberIn(const ServerRequest &answer, std::string_view key) {
    return int(answer.parsed()[key].integer());
}

// An answer that succeeds without a proper stack and value counts as a refusal too, so `suitOf`
// gets only stacks that have a suit.
bool hasCard(const ServerRequest &answer) {
    return answer.succeeded() && ClubStacks::isCard(numberIn(answer, "stack"), numberIn(answer, "value"));
}

std::vector<std::string> matchesIn(const ServerRequest &answer) {
    std::vector<std::string> userIds;
    for (const Value &userId : answer.parsed()["matches"].list())
        userIds.push_back(convert::toText(userId));
    return userIds;
}

void popUp(const Ref<SceneObject> &piece, glm::vec3 from, float seconds) {
    // The random offset and delay spread the pieces when several pop up at one place.
    const glm::vec3 offset(Helpers::Random(-150, 150), Helpers::Random(100, 150), 0);
    const Sequence waiting = ABAnimation::SetUpArt(piece, from).delay(Helpers::RandomFloat(0, 0.5f));
    ABAnimation::Anim_TossArcUp(waiting, piece, from + offset * CanvasManager::PixelsPerUnit(), seconds)
        .onComplete(piece.get(), [piece] { piece->destroy(); });
}

void celebrateMatch(const std::string &userId, glm::vec3 place, float seconds) {
    // With a safe top of 1000 and 2 pixels per unit the limit is 1000 - 560 = 440: a place at 900
    // is lowered to 440, one at 300 stays.
    place.y = std::min(place.y, CanvasManager::SafeArea().top() - roomToPopUp * CanvasManager::PixelsPerUnit());
    CardSounds::playPlace();
    if (const auto currency = TypeSelect::Select("currencies", Helpers::settingInt(SettingId::MatchCurrency)))
        popUp(ABAnimation::SpriteMaker(currency->getString("sprite")), place, seconds);
    popUp(&SharedPopcorn::Make(userId)->object(), place, seconds);
    SoundPlayer::PlaySound("Generic/coins4");
}

} // namespace

REGISTER(SharedClubCardDraw, Component) {
    field("_card", &SharedClubCardDraw::_card).required();
    field("_cardFront", &SharedClubCardDraw::_cardFront).required();
    field("_revealTime", &SharedClubCardDraw::_revealTime);
    field("_flipTime", &SharedClubCardDraw::_flipTime);
    field("_slideTime", &SharedClubCardDraw::_slideTime);
    field("_stackTime", &SharedClubCardDraw::_stackTime);
}

Ref<SharedClubCardDraw> SharedClubCardDraw::Make(std::function<void()> callback) {
    const auto draw = Helpers::create<SharedClubCardDraw>("shared/sharedClubCardDraw");
    draw->make(std::move(callback));
    return draw;
}

void SharedClubCardDraw::make(std::function<void()> callback) {
    _callback = Continuation::Make(object(), nobody, std::move(callback));
    // Hidden until `showFront`, as the card is unknown before the answer.
    _cardFront->setActive(false);
    ask();
}

void SharedClubCardDraw::ask() {
    // The count is the game's own guess until the server sends the row, which a refusal need not do.
    const auto isGuessed = std::make_shared<bool>(true);
    // Belongs to nobody and is kept alive by the answer's callback, because the count has to be
    // settled even if this draw is gone by then.
    const auto watch = std::make_shared<Subscription>(
        ClubDraws::row()->onUpdate.add(nobody, [isGuessed](const auto &) { *isGuessed = false; }));
    const auto screen = ModalClub::Current();
    const auto drop = [self = Ref(this)] {
        if (self)
            self->object().destroy();
    };
    const auto endWait = screen ? screen->beginWait(drop) : [] {};
    Server::ClubCollectionDraw([self = Ref(this), isGuessed, watch, endWait](const ServerRequest::Ref &answer) {
        watch->end();
        endWait();
        // If 3 were held, the tap made it 2, and a refusal makes it 3 again. If the row was
        // updated in the meantime, its count stands. This comes before the check for `self`, since
        // the draw is owed either way.
        if (!hasCard(*answer) && *isGuessed)
            ClubDraws::row()->set("amount", ClubDraws::held() + 1);
        if (!self)
            return;
        self->_req = answer;
        self->endThread();
    });
}

void SharedClubCardDraw::started() {
    lockFor(object(), Scene::first<SharedTopBar>());
    TransformExtensions::SetCanvasLayer(object(), topMost);
    // Without a deck on the scene, the card starts from where its template has it.
    if (const auto deck = Scene::find("drawArea"))
        _card->transform().setWorldPosition(deck->transform().worldPosition());
    _card->transform().setLocalAngles(anglesOnDeck);
    const float seconds = Helpers::animationLength("club_card_draw_time");
    CardSounds::playSlide();
    moveAnchored(_card, {0, 0}, seconds);
    // Move and turn take equally long, so only one of them reports the end of the flight.
    rotate(_card, {0, 0, 0}, seconds).onComplete(this, [this] { endThread(); });
}

// False until the answer has come.
bool SharedClubCardDraw::matchesMe() const {
    return _req && std::ranges::count(matchesIn(*_req), Game::Me()->id()) > 0;
}

// Called by the answer and by the end of the flight, in either order. The answer is stored before
// its call, so `_req` is set when the last one gets past the count.
void SharedClubCardDraw::endThread() {
    if (--_threads > 0)
        return;
    if (hasCard(*_req))
        flip();
    else
        slideBack();
}

void SharedClubCardDraw::slideBack() {
    const float seconds = Helpers::animationLength("club_card_draw_time");
    CardSounds::playSlide();
    if (const auto deck = Scene::find("drawArea"))
        ABAnimation::Fly(_card, deck, seconds);
    rotate(_card, anglesOnDeck, seconds).onComplete(this, [this] {
        // Comes before the check for the screen, so the caller is released even if the screen has
        // closed.
        _callback();
        // What follows uses no member of this object.
        object().destroy();
        const auto screen = ModalClub::Current();
        if (!screen)
            return; // a player who has lost the club is told that instead
        // A club mate may have played the last King meanwhile.
        screen->refreshClubStackValues(true);
        ModalMessage::Make(LocalizationLoader::GetLocalized(
            DrawAreaMachine::stacksComplete() ? "Source.CLUB_DRAW_NEEDLESS" : "Source.CLUB_DRAW_REFUSED"));
    });
}

void SharedClubCardDraw::flip() {
    // Narrows the back to nothing; `showFront` then widens the face from nothing in the same
    // place, so the swap can't be seen.
    scaleX(_card, 0, _revealTime / 2).onComplete(this, [this] { showFront(); });
}

void SharedClubCardDraw::showFront() {
    SoundPlayer::PlaySound("Core/cards/flip");
    _cardFront->transform().setLocalScale({0, 1, 1});
    _cardFront->transform().setAnchoredPosition(_card->transform().anchoredPosition());
    _card->setActive(false);
    _cardFront->setActive(true);
    _art = SharedCard::Make(ClubStacks::suitOf(numberIn(*_req, "stack")), numberIn(*_req, "value"), true);
    _art->setContainer(_cardFront);
    // The celebration comes first because the twin starts from where the face is now.
    scale(_cardFront, 1, _flipTime / 2).onComplete(this, [this] {
        celebrateMatches();
        moveToStack();
    });
}

// The card's twin whirls to the club mates. It flies on its own, so the celebration may outlast the draw.
void SharedClubCardDraw::celebrateMatches() const {
    const auto members = Scene::find("buttonMembers");
    if (!members)
        return;
    const glm::vec3 target = ScreenPosition(members).position();
    const Ref<SceneObject> twin = &SharedCard::Make(_art->suit(), _art->num(), true)->object();
    TransformExtensions::SetCanvasLayer(*twin, topMost);
    // Puts the twin behind the face, from which it then seems to come.
    twin->toBack();
    twin->transform().setWorldPosition(_cardFront->transform().worldPosition());
    // Toss, shrinking and three full turns (1080 degrees) share the same second.
    ABAnimation::Anim_TossUp(Sequence::make(), twin, target, 1)
        .join(scale(twin, 0.6f, 1))
        .join(spin(twin, 1080, 1).ease(Ease::Linear))
        .onComplete(twin.get(), [twin, target, matches = matchesIn(*_req), seconds = _slideTime] {
            // Works on copies of the matches and the time, because this draw may have been
            // destroyed by now.
            twin->destroy();
            if (ModalClub::Current())
                for (const std::string &userId : matches)
                    celebrateMatch(userId, target, seconds);
        });
}

void SharedClubCardDraw::moveToStack() {
    // Lets the area take the next tap while this card is still on its way.
    _callback();
    Sequence exit = Sequence::make().wait(0.5f);
    // If the stack isn't on the scene, the card waits half a second and lands without a flight.
    if (const auto stack = ClubStacks::find(numberIn(*_req, "stack"))) {
        exit.call(this, CardSounds::playSlide);
        // The turn takes half as long as the move, so the card lies at its final angle from midway
        // on.
        ABAnimation::Anim_SimpleMove(exit, _cardFront, stack, 2 * _stackTime)
            .join(resize(_cardFront, ClubStacks::cardSize, 2 * _stackTime))
            .join(rotate(_cardFront, ClubStacks::cardAngles, _stackTime));
    }
    exit.onComplete(this, [this] { land(); });
}

// This draw is still on the scene, so a size above 1 means that another is under way. If a 5 lands
// while an 8 for the same stack is in the air, the rows may already say 8, so just this stack is
// set, to 5. The last card to land shows all stacks from the rows.
void SharedClubCardDraw::land() {
    if (const auto screen = ModalClub::Current()) {
        // The player's rows already count the next card, if that is in the air.
        if (Scene::all<SharedClubCardDraw>().size() > 1)
            screen->forceStack(numberIn(*_req, "stack"), numberIn(*_req, "value"));
        else
            screen->refreshClubStackValues(true);
    }
    object().destroy();
}
