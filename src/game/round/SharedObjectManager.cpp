/*
 * Makes the views of a game and ties them to its course. `started` subscribes to the play state
 * and sets up a first background; `createSharedObjects` makes the other views once the level's row
 * can be read. Only then may `addPreGameListeners` or the entrance run, since they use the views
 * unchecked. The start of the pre-game runs the entrance queue, whose end raises
 * `preGameAnimationComplete`; the start of the post-game sends the play pile away.
 */
#include "game/round/SharedObjectManager.h"

#include "data/tables/TypeRow.h"
#include "engine/object/Register.h"
#include "engine/object/Template.h"
#include "engine/object/Waiting.h"
#include "game/powerups/SharedPowerupUI.h"
#include "game/round/PlayState.h"
#include "game/round/PreGameAnimations.h"
#include "game/scoring/SharedTopGameBar.h"
#include "game/views/SharedDeckArea.h"
#include "game/views/SharedPlayArea.h"
#include "game/views/SharedPlayPile.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/modals/Afterimage.h"
#include "ui/scenery/SharedBackground.h"

using namespace engine;

REGISTER(SharedObjectManager, Component) {}

void SharedObjectManager::started() {
    _playState = object().component<PlayState>();
    // Kept in a field, unlike the next one, because `removePostGameListeners` ends it by hand.
    _preGameBegin = _playState->onPreGameBegin.add(this, [this] { startPreGameAnimation(); });
    listen(_playState->onPostGameBegin, [this] { startPostGameAnimations(); });
    _sharedBackground = SharedBackground::Make("shared/sharedBackground");
}

void SharedObjectManager::createSharedObjects() {
    if (const std::string path = _playState->levelRow()->getString("background"); !path.empty())
        showScenery(path);
    _sharedTopGameBar = SharedTopGameBar::Make();
    _sharedPowerupUI = SharedPowerupUI::Make();
    _sharedPlayPile = SharedPlayPile::Make();
    _sharedDeckArea = SharedDeckArea::Make();
    _sharedPlayArea = SharedPlayArea::Make();
    // Reading one of these takes a millisecond or two, which no frame in the middle of a game should spend.
    for (const char *later :
         {"shared/sharedPlayCard", "shared/SharedCard", "modal/modalPhaseOneReward", "shared/sharedStampedeBegin"})
        Template::load(later);
}

// Over the first background, which fades away: from a night sky to a bright morning is a long way. A level without
// scenery of its own keeps that one.
void SharedObjectManager::showScenery(const std::string &path) {
    constexpr float fadingTime = 0.8f;
    const auto scenery = SharedBackground::Make(path);
    // Leaves before the exchange, so that the first background stays in place if the new one could
    // not be made.
    if (!scenery)
        return;
    // From here on `sharedBackground()` gives the new scenery, while `first` still reaches the old
    // one for its afterimage and its end.
    const Ref<SharedBackground> first = std::exchange(_sharedBackground, scenery);
    // Must come before the destruction below, as the image is made from the old object. In front,
    // it hides the new scenery until it fades.
    if (const auto picture = Afterimage::Make(first->object(), fadingTime))
        picture->toFront();
    first->object().destroy();
}

void SharedObjectManager::addPreGameListeners() {
    _sharedPowerupUI->addPreGameListeners();
    _sharedTopGameBar->addListeners();
    _sharedDeckArea->addListeners();
    _sharedPlayPile->addListeners();
}

void SharedObjectManager::removePostGameListeners() {
    // After this, another start of the pre-game no longer plays the entrance.
    _preGameBegin.end();
    _sharedPowerupUI->removePostGameListeners();
    _sharedTopGameBar->removeListeners();
    _sharedDeckArea->removeListeners();
    _sharedPlayPile->removeListeners();
}

void SharedObjectManager::startPreGameAnimation() {
    TransformExtensions::SetCanvasLayer(_sharedPlayPile->object(), CanvasManager::Layer::UI);
    // A field, not a local: the animations call back into the queue long after this method has
    // returned.
    _entrance = std::make_shared<PreGameAnimations>();
    _entrance->runAnimation([this] { completePreGame(); });
}

void SharedObjectManager::startPostGameAnimations() {
    after(0.75f, this, [this] { _sharedPlayPile->animateOut(); });
}
