#pragma once

#include "tools/stage/checks/Losses.h"
#include "tools/stage/players/Hand.h"

#include <deque>
#include <glm/vec2.hpp>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace engine {
class SceneObject;
}

namespace stage {

class Stage;

// A restless player without a plan, who finds what no script thinks of. Points are the engine's: pixels, with y up.
class Wanderer {
public:
    explicit Wanderer(Stage &stage);

    // Plays for so many game seconds, or until there is a complaint, and prints the dialogs that it met. Throws a
    // Failure when nothing could be hit for more than a minute, or in the whole time. With a page, only seconds on it
    // count, and it is opened again when its player has been away for long.
    void wander(double seconds, const std::string &page);

private:
    struct Target {
        std::string path;
        glm::vec2 point;
        bool isField = false; // to write in
    };

    using Question = bool (*)(const engine::SceneObject &);

    std::optional<Target> find(Question counts);
    std::optional<Target> choose();
    void move(const Target &target);
    void tap(const Target &target);
    void tapLikeAPerson(const Target &target);
    void watch();
    void tapBoth(const Target &first, const Target &second);
    void drag(const Target &target);
    void playOn();
    void pressKey();
    void type();
    void pressEditorKey();
    void goBackToLobby();

    // Does nothing until the game has come to rest, if it does, and audits. A card game that is over must then come to
    // its result.
    void rest();
    void awaitResult();

    // Steps, and looks out for dialogs and losses in every frame.
    void pass(double seconds);
    void note(const std::string &move);
    void report(bool withMoves) const;

    Stage &_stage;
    Losses _losses;
    Hand _hand;
    std::deque<std::string> _lastMoves;
    int _moveCount = 0;
    std::map<std::string, int> _timesChosen; // by path
    std::set<std::string> _dialogs;          // and contexts
};

} // namespace stage
