#pragma once

#include "core/states/Hook.h"
#include "engine/object/SceneObject.h"
#include "postgame/leaderboard/Climb.h"

#include <optional>

class ChickletAnimatedLeaderboard;
class MonoTray;
namespace engine {
class Image;
}

// The leaderboard that slides in after points were earned: the player's row lifts, counts up, climbs to its new place
// and settles, and the board slides out and destroys itself. Callers join in through the hooks between the stages:
//
//     SharedAnimatedLeaderboard::MakeForCurrentEvent(
//         EventType::SoloTournament, points, this,
//         [this](const Ref<SharedAnimatedLeaderboard> &board) {
//             board->hookEnd.add(this, [this](const Hook::Ref &run) { run->resume(); goOn(); });
//         },
//         [this] { goOn(); });
//
// A hook that halts leaves the board where it is; only `hookEnd` can't keep it.
class SharedAnimatedLeaderboard : public engine::Component {
    REGISTERED;

public:
    using Callback = std::function<void(const engine::Ref<SharedAnimatedLeaderboard> &)>;

    // Asks the server for the standings. Either `callback` gets the board, or, when there is none to show (no such
    // event runs, the server refuses), `withoutBoard` runs. Nothing happens once the owner has gone.
    static void MakeForCurrentEvent(int eventTypeId, float pointsEarned, engine::Owner owner, Callback callback,
                                    std::function<void()> withoutBoard);
    // It begins in the next frame.
    static engine::Ref<SharedAnimatedLeaderboard> Make(const engine::ValueList &scores, double myPreviousScore,
                                                       double myNewScore, std::string myUserId, std::string myName);

    // The row that moves; there from `hookBeforeSlideIn` on.
    const engine::Ref<ChickletAnimatedLeaderboard> &myChicklet() const { return _myChicklet; }
    void removeShade(); // for a caller that dims the screen itself

    void started() override;
    void destroyed() override;

    Hook hookBeforeSlideIn;
    Hook hookBeforeScrollToOldScore;
    Hook hookBeforeLift;
    Hook hookBeforeScrollToNewScore;
    Hook hookBeforeLower;
    Hook hookBeforeSlideOut;
    Hook hookEnd;

private:
    using Stage = void (SharedAnimatedLeaderboard::*)();
    using Cell = engine::Ref<engine::SceneObject>;

    std::function<void()> through(Hook &hook, Stage next);
    void fillGrid();
    void scrollTo(const engine::SceneObject &cell, std::function<void()> then);
    void slideIn();
    void scrollToOldScore();
    void lift();
    void liftMine();
    void rise();
    void travel();
    void lower();
    void settle();
    void slideOut();

    engine::Ref<MonoTray> _grid;
    engine::Ref<engine::SceneObject> _container; // slides by its pivot
    engine::Ref<engine::Image> _shade;

    std::optional<Climb> _climb;
    double _myNewScore = 0;
    engine::Ref<ChickletAnimatedLeaderboard> _myChicklet;
    Cell _myNewChicklet; // keeps the new place free, unseen; null when nobody is passed
    Cell _dummy;         // keeps the old one
};
