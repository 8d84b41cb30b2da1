/*
 * Moves one page between a calm and a stampede look, keeping the background, the music and two
 * sets of theme objects in step. Opening the page runs the calm path, which makes the background
 * that the stampede path then uses. Dealing cards doesn't depend on the look.
 */
#include "dev/SceneryPage.h"

#include "dev/SharedStatesTest.h"
#include "dev/SharedStyleGuide.h"
#include "engine/object/Register.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/scenery/GridController.h"
#include "ui/scenery/SharedBackground.h"
#include "ui/sound/Music.h"

using namespace engine;

REGISTER(SceneryPage, Component) {
    field("_cards", &SceneryPage::_cards).required();
    field("_calm", &SceneryPage::_calm);
    field("_stampede", &SceneryPage::_stampede);
    method("tapStampede", &SceneryPage::tapStampede);
    method("tapCalm", &SceneryPage::tapCalm);
    method("tapDeal", &SceneryPage::tapDeal);
    method("tapStyleGuide", &SceneryPage::tapStyleGuide);
}

void SceneryPage::started() {
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::UI);
    SharedStatesTest::Make();
    tapCalm();
}

void SceneryPage::showTheme(bool isStampede) {
    _calm.setActive(!isStampede);
    _stampede.setActive(isStampede);
}

void SceneryPage::tapStampede() {
    _background->stampedeBegin();
    Helpers::MusicStartNew("stampede");
    showTheme(true);
}

void SceneryPage::tapCalm() {
    // Null on the first call, from started(). Later the old background goes and a new one is made,
    // which is how a stampede ends.
    if (_background)
        _background->object().destroy();
    _background = SharedBackground::Make("shared/sharedBackground");
    Helpers::MusicRestartMain();
    showTheme(false);
}

// One more card, and from the start when the table is full.
void SceneryPage::tapDeal() {
    constexpr std::size_t fewest = 4, most = 12;
    SceneObject &grid = _cards->object();
    // With 7 cards the copy is of child 3. At 12, children 11 down to 4 go, from the back, so that
    // no removal shifts an index still to come.
    if (grid.childCount() < most)
        SceneObject::copy(grid.child(grid.childCount() % fewest), &grid);
    else
        for (std::size_t index = most; index > fewest; --index)
            grid.child(index - 1)->destroy();
    _cards->updateGridConstaint();
}

void SceneryPage::tapStyleGuide() {
    SharedStyleGuide::Make();
}
