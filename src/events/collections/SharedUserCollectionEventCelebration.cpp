// The celebration of a turn-in. All that moves lies inside the dialog, so it ends when that closes.
#include "data/tables/LocalizationLoader.h"
#include "engine/draw/Image.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/layout/Layout.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "events/collections/ChickletCollectionItem.h"
#include "events/collections/SharedUserCollectionEvent.h"
#include "ui/animation/ABAnimation.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/MonoModal.h"
#include "ui/sound/SoundPlayer.h"
#include "ui/text/Teletype.h"

using namespace engine;
using Self = SharedUserCollectionEvent;

// Plays the celebration of a turn-in as a chain of steps, each started by the completion of the
// one before, or by a direct call from stepThree to stepFour. Pieces of the panel are first lifted
// in front of the dimmer, and their old places are kept in _lifted until stepSix puts them back.
// What the steps fade, scale or disable must be restored by the end, because the panel may offer
// another turn-in.
static std::function<void()> playing(const char *sound) {
    return [sound] { SoundPlayer::PlaySound(sound); };
}

// Gives the object a CanvasGroup if it has none, so that a reward can be faded whatever its layout
// brings along.
static Ref<CanvasGroup> groupOf(const Ref<SceneObject> &object) {
    const auto group = object->component<CanvasGroup>();
    return group ? group : object->add<CanvasGroup>();
}

void Self::animateCollection() {
    // Set before anything moves: from here until stepFive, closing the dialog presents the payout.
    _celebrating = true;
    reportPrizeClaim(1);
    fade(_buttonsArea, 0, 0.3f);
    fade(_rewardsArea, 0, 0.3f);
    _buttonsArea->setInteractable(false);
    // The rewards start invisible and at double size; stepFour brings them to full alpha and scale
    // 1.
    for (std::size_t i = 0; i < _rewardsDrawn->childCount(); ++i) {
        groupOf(_rewardsDrawn->child(i))->setAlpha(0);
        _rewardsDrawn->child(i)->transform().setScale(2);
    }
    _completedLabel->object().component<Text>()->setText("");
    // The pieces must be lifted before stepOne sets them moving, since lift records the places
    // they are to return to.
    dim();
    stepOne();
}

void Self::dim() {
    // Without a dialog or its dimScreen child, _dimArea is null. The pieces are then recorded but
    // keep their parents, and the celebration runs inside the panel.
    const auto dialog = object().componentAbove<MonoModal>();
    const Object dimmer = dialog ? dialog->object().child("dimScreen") : nullptr;
    _dimArea = dimmer ? dimmer->component<Image>() : nullptr;
    if (_dimArea) {
        dimmer->setActive(true);
        fade(_dimArea, 1, 0.4f);
    }
    for (const Object &piece :
         {_burst_light, Object(&_promoImage->object()), Object(&_collectionPiecesGrid->object()),
          Object(&_particles->object()), Object(&_completedAreaAnimations->object()), Object(&_giantSparkle->object())})
        lift(piece);
}

void Self::lift(const Object &piece) {
    // Parent, index and place are read before the move, as they describe the piece under its old
    // parent.
    _lifted.push_back({piece, piece->parent(), piece->siblingIndex(), piece->transform().anchoredPosition()});
    if (_dimArea)
        piece->setParent(&_dimArea->object());
}

void Self::putBack() {
    // Goes backwards through the moves, as an index was recorded after the earlier pieces had
    // left. Take siblings 2 and 3: the first leaves with index 2, and the second then also records
    // 2. Returning the second to 2 and then the first to 2 pushes the second back to 3.
    for (; !_lifted.empty(); _lifted.pop_back()) {
        const auto &[piece, parent, index, place] = _lifted.back();
        // The parent comes first, since index and anchored position are relative to it.
        piece->setParent(parent);
        piece->setSiblingIndex(index);
        piece->transform().setAnchoredPosition(place);
    }
    if (_dimArea)
        _dimArea->object().setActive(false);
}

std::vector<Ref<ChickletCollectionItem>> Self::cells() const {
    return _collectionPiecesGrid->object().componentsBelow<ChickletCollectionItem>(true);
}

Sequence Self::flyToPromo(const Ref<ChickletCollectionItem> &cell, float delay) {
    const auto leave = [cell] {
        SoundPlayer::PlaySound("woosh");
        cell->hideAmount();
        cell->fadeBackground();
    };
    const auto land = [this, cell] {
        // Stopped first, so that a landing starts the burst afresh even if the one before is still
        // playing.
        _particles->stop();
        _particles->play();
        cell->fadeItem();
        SoundPlayer::PlaySound("sfxPlayerCollection");
    };
    constexpr float seconds = 0.6f;
    // The arc depends on where the cell stands: half its world y is the height of the jump.
    const float height = cell->object().transform().worldPosition().y / 2;
    Sequence flight = Sequence::make().delay(delay);
    flight.call(this, leave).join(jump(cell, middle(), height, 1, seconds)).join(spin(cell, -360, seconds));
    if (cell->ownedState)
        flight.join(scale(cell->ownedState, 1, seconds));
    // On landing the picture swells to 1.15 and shrinks back within 0.2 seconds, as if the item
    // had gone into it.
    return flight.call(this, land).join(scale(_promoImage, 1.15f, 0.1f)).append(scale(_promoImage, 1, 0.1f));
}

// Where the finished collection will stand.
glm::vec3 Self::middle() const {
    return _collectionItemAnimPiece->object().transform().worldPosition();
}

// The items under the picture's place are the first to leave theirs.
void Self::stepOne() {
    constexpr float seconds = 0.4f;
    for (const Object &moving : {_burst_light, Object(&_promoImage->object())})
        ABAnimation::Fly(moving, _collectionItemAnimPiece, seconds).ease(Ease::InOutCubic);
    // These two are not visible on their way, so they are set down at the goal without a flight.
    for (const Object &waiting : {Object(&_particles->object()), Object(&_giantSparkle->object())})
        waiting->transform().setWorldPosition(middle());
    scale(_burst_light, 2, 1);
    spin(_burst_light, 720, 10);
    const auto flyers = cells();
    Sequence last = Sequence::make();
    // Flights begin 0.2 seconds apart and are equally long, so the last one begun is the last to
    // end, and stepTwo can wait for it alone. With four cells they start at 0, 0.2, 0.4 and 0.6
    // seconds. The empty sequence stands in when there are no cells.
    for (std::size_t i = 0; i < flyers.size(); ++i)
        last = flyToPromo(flyers[i], 0.2f * float(i));
    last.onComplete(this, [this] { stepTwo(); });
}

void Self::stepTwo() {
    Sequence::make()
        .call(this, playing("bingohall/twinkle"))
        .append(fade(_giantSparkle, 1, 0.2f))
        .join(scale(_giantSparkle, 1, 0.2f))
        .join(spin(_giantSparkle, -90, 0.2f))
        .onComplete(this, [this] { stepThree(); });
}

void Self::stepThree() {
    _sparkles->play();
    Sequence::make()
        .call(this, playing("triple_bingo"))
        .append(fade(_completedAreaAnimations, 1, 0.3f))
        .join(fade(_giantSparkle, 0, 0.3f))
        .join(spin(_giantSparkle, -90, 0.3f))
        .onComplete(this, [this] {
            // At scale 0 both are gone from view; stepOne and stepTwo scale them up again at a
            // further turn-in.
            _giantSparkle->object().transform().setScale(0);
            _burst_light->transform().setScale(0);
            _completedLabel->play(LocalizationLoader::GetLocalized("Source.COMPLETED"));
            stepFour();
        });
}

void Self::stepFour() {
    Sequence last = Sequence::make();
    for (std::size_t i = 0; i < _rewardsDrawn->childCount(); ++i) {
        const Object reward = _rewardsDrawn->child(i);
        // Three rewards start at 0, 0.4 and 0.8 seconds and take 0.7 each, so the last is in place
        // after 1.5. One more second passes before stepFive.
        last = Sequence::make().delay(0.4f * float(i));
        last.call(this, playing("sfxWheelFlyIn")).append(fade(groupOf(reward), 1, 0.7f)).join(scale(reward, 1, 0.7f));
    }
    last.wait(1).onComplete(this, [this] { stepFive(); });
}

void Self::stepFive() {
    if (_dimArea)
        fade(_dimArea, 0, 0.4f);
    fade(_completedAreaAnimations, 0, 0.4f).onComplete(this, [this] { stepSix(); });
    // Cleared before the payout is presented, so that a close from now on does not present it a
    // second time.
    _celebrating = false;
    PresentPayout(_collection);
}

void Self::stepSix() {
    // Comes before the cells are reset and laid out, so that the grid is back under its own parent
    // by then.
    putBack();
    if (_collection.isAtLimit()) {
        showCompleted();
        fade(_rewardsArea, 0.3f, 0.3f);
    } else {
        // The player may own a further full set, in which case the button is offered again.
        offerTurnIn(_collection.hasAllItems());
        for (const auto &cell : cells())
            cell->resetChicklet();
        Layout::childrenChanged(_collectionPiecesGrid->cellParent()); // brings the cells back to their places
        fade(_rewardsArea, 1, 0.3f);
    }
    fade(_buttonsArea, 1, 0.3f);
    _buttonsArea->setInteractable(true);
    // Undoes the lock that tapTurnIn set when the request was sent.
    _buttonTurnIn->setInteractable(true);
}
