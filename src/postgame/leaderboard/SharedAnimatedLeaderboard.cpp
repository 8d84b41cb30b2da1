/*
 * Plays the climb as a chain of stages: the end of one animation runs a hook, and the hook starts
 * the next stage. `Climb` supplies the rows, and the player's own row leaves the list while it
 * travels on a higher layer. Two transparent cells hold its old and new places meanwhile, and in
 * the end the row takes over the place of one of them. Where nobody is passed there is no cell for
 * the new place, and the later stages test for that.
 */
#include "postgame/leaderboard/SharedAnimatedLeaderboard.h"

#include "core/creation/Creation.h"
#include "data/rows/Reading.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "postgame/leaderboard/ChickletAnimatedLeaderboard.h"
#include "server/commands/catalogue/EventCommands.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/Afterimage.h"
#include "ui/modals/ModalStack.h"
#include "ui/sound/SoundPlayer.h"

#include <glm/geometric.hpp>

using namespace engine;

static constexpr int rowsInWindow = 7;

REGISTER(SharedAnimatedLeaderboard, Component) {
    field("_grid", &SharedAnimatedLeaderboard::_grid).required();
    field("_container", &SharedAnimatedLeaderboard::_container).required();
    field("_shade", &SharedAnimatedLeaderboard::_shade).required();
}

// Null for an answer that lacks something.
static Ref<SharedAnimatedLeaderboard> boardOf(const Value &answer) {
    const auto before = reading::number(answer["prevScore"]), now = reading::number(answer["currentScore"]);
    if (!answer["scores"].isList() || !before || !now || !answer.map().has("objectId"))
        return nullptr;
    return SharedAnimatedLeaderboard::Make(answer["scores"].list(), *before, *now, convert::toText(answer["objectId"]),
                                           convert::toText(answer["name"]));
}

// Only the alpha changes, so the cell stays in the list and keeps its place free.
static void makeUnseen(SceneObject &cell) {
    const auto group = cell.component<CanvasGroup>();
    (group ? group : cell.add<CanvasGroup>())->setAlpha(0);
}

void SharedAnimatedLeaderboard::MakeForCurrentEvent(int eventTypeId, float pointsEarned, Owner owner, Callback callback,
                                                    std::function<void()> withoutBoard) {
    // A failed request and an incomplete answer end the same way, in `withoutBoard`.
    const auto answered = [=](const ServerRequest::Ref &request) {
        if (const auto board = request->succeeded() ? boardOf(request->parsed()) : nullptr)
            callback(board);
        else
            withoutBoard();
    };
    ServerBase::EventAnimatedLeaderboard(eventTypeId, pointsEarned, {owner, answered});
}

Ref<SharedAnimatedLeaderboard> SharedAnimatedLeaderboard::Make(const ValueList &scores, double myPreviousScore,
                                                               double myNewScore, std::string myUserId,
                                                               std::string myName) {
    const auto board =
        Helpers::create("shared/SharedAnimatedLeaderboard", {}, CanvasManager::GetLayer(CanvasManager::Layer::Modal))
            ->component<SharedAnimatedLeaderboard>();
    if (myName.empty())
        myName = LocalizationLoader::GetLocalized("Source.CLIMB_YOU");
    // The climb must be in place before started() runs, which does nothing without it.
    board->_climb.emplace(scores, Climb::Climber{std::move(myUserId), std::move(myName), myPreviousScore, myNewScore});
    board->_myNewScore = myNewScore;
    return board;
}

void SharedAnimatedLeaderboard::removeShade() {
    _shade->object().setActive(false);
}

void SharedAnimatedLeaderboard::started() {
    if (!_climb)
        return;
    fillGrid();
    // The grid is filled first, so that listeners of this hook already find myChicklet().
    through(hookBeforeSlideIn, &SharedAnimatedLeaderboard::slideIn)();
}

void SharedAnimatedLeaderboard::destroyed() {
    if (_myChicklet) // while it is lifted it lies on another layer
        _myChicklet->object().destroy();
}

// What a stage ends with: the hook runs, and the next stage follows unless somebody halts.
std::function<void()> SharedAnimatedLeaderboard::through(Hook &hook, Stage next) {
    // The board may be destroyed while a listener holds the hook. The reference is then null, and
    // a late resume does nothing.
    return [self = Ref(this), &hook, next] {
        hook.run([self, next](bool resumed) {
            if (self && resumed)
                (self.get()->*next)();
        });
    };
}

void SharedAnimatedLeaderboard::fillGrid() {
    for (const ValueMap &row : _climb->rows) {
        const Cell cell = _grid->addDefaultChicklet(row);
        if (row.has("myold")) {
            _myChicklet = cell->component<ChickletAnimatedLeaderboard>();
        } else if (row.has("mynew")) {
            _myNewChicklet = cell;
            makeUnseen(*cell);
        }
    }
}

// Brings the cell as near to the middle as the list's ends allow.
void SharedAnimatedLeaderboard::scrollTo(const SceneObject &cell, std::function<void()> then) {
    const int aside = rowsInWindow / 2, count = int(_climb->rows.size());
    // A list that fits needs no scrolling. It would also break the clamp below: five rows would
    // give the bounds 3 and 1, and std::clamp needs them in order.
    if (count <= rowsInWindow)
        return then();
    // With 20 rows the centre stays between 3 and 16: row 1 scrolls to 3, row 18 to 16.
    _grid->scrollToChicklet(std::clamp(int(cell.siblingIndex()), aside, count - 1 - aside),
                            MonoTray::PlacementType::Center, std::move(then));
}

void SharedAnimatedLeaderboard::slideIn() {
    SoundPlayer::PlaySound("Meta/sliding_panel");
    fade(_shade, 0.72f, 0.5f);
    // The next stage hangs on this move, which outlasts the fade of the shade.
    movePivot(_container, {1.25f, 0.5f}, 1)
        .ease(Ease::OutQuart)
        .onComplete(this, through(hookBeforeScrollToOldScore, &SharedAnimatedLeaderboard::scrollToOldScore));
}

void SharedAnimatedLeaderboard::scrollToOldScore() {
    scrollTo(_myChicklet->object(), through(hookBeforeLift, &SharedAnimatedLeaderboard::lift));
}

void SharedAnimatedLeaderboard::lift() {
    // The lifted row goes to the topmost layer, where it would lie over an open dialog, so it
    // waits for the modal stack first.
    ModalStack::WhenUncovered(this, [this] { liftMine(); });
}

void SharedAnimatedLeaderboard::liftMine() {
    SceneObject &mine = _myChicklet->object();
    // Read before the row leaves the list. The dummy is added at the end and then moved to this
    // index, so that the rows below don't close the gap.
    const std::size_t place = mine.siblingIndex();
    TransformExtensions::SetCanvasLayer(mine, CanvasManager::Layer::TopMost, true);
    _dummy = _grid->addDefaultChicklet(_climb->myRecord);
    _dummy->setSiblingIndex(place);
    makeUnseen(*_dummy);
    scale(mine, 1.1f, 1).onComplete(this, through(hookBeforeScrollToNewScore, &SharedAnimatedLeaderboard::rise));
}

void SharedAnimatedLeaderboard::rise() {
    SoundPlayer::PlaySound("PostGame/going_up");
    _myChicklet->animateScore(_myNewScore);
    _myChicklet->animateRank(_climb->myNewRank);
    // The row sets off only after the list has finished scrolling and a short pause has passed.
    const auto travelSoon = [this] { after(0.2f, this, [this] { travel(); }); };
    if (_myNewChicklet)
        scrollTo(*_myNewChicklet, travelSoon);
    else
        travelSoon();
}

void SharedAnimatedLeaderboard::travel() {
    const auto arrive = through(hookBeforeLower, &SharedAnimatedLeaderboard::lower);
    // Nobody is passed, so the row is already where it belongs, but the hook before lowering still
    // runs.
    if (!_myNewChicklet)
        return arrive();
    // Read now and not in rise(), because the scrolling has moved the cell.
    const glm::vec3 to = _myNewChicklet->transform().worldPosition();
    const bool isNear = glm::distance(_myChicklet->object().transform().worldPosition(), to) < 10;
    moveWorld(_myChicklet, to, isNear ? 0.1f : 0.5f).onComplete(this, arrive);
}

void SharedAnimatedLeaderboard::lower() {
    scale(_myChicklet, 1, 1).onComplete(this, [this] { settle(); });
}

void SharedAnimatedLeaderboard::settle() {
    // Without a cell for the new place, the row goes back to where the dummy stands. Otherwise the
    // dummy stays at the old place, unseen, until the board goes.
    const Cell place = _myNewChicklet ? _myNewChicklet : _dummy;
    // Parent and index have to be taken over before the placeholder is removed from the grid.
    _myChicklet->object().setParent(place->parent());
    _myChicklet->object().setSiblingIndex(place->siblingIndex());
    _grid->remove(place);
    place->destroy();
    after(0.3f, this, through(hookBeforeSlideOut, &SharedAnimatedLeaderboard::slideOut));
}

void SharedAnimatedLeaderboard::slideOut() {
    SoundPlayer::PlaySound("Meta/sliding_panel");
    movePivot(_container, {-1.25f, 0.5f}, 0.4f).ease(Ease::InQuad).onComplete(this, [this] {
        Afterimage::Make(object(), 0.4f); // of the shade: what follows may dim the screen too
        // A listener may destroy the board itself while this hook runs, hence the check.
        hookEnd.run([self = Ref(this)](bool) {
            if (self)
                self->object().destroy();
        });
    });
}
