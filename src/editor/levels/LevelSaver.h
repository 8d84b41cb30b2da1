#pragma once

#include "contract/Levels.h"
#include "editor/levels/Level.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class CardStack;
class ServerRequest;
class TypeRow;
namespace engine {
class Component;
}

// The whole level that is open in the editor, of which the table shows one round. It takes snapshots of the table,
// rebuilds the table from them, and sends the level to the server. `LevelEditorManager` makes one for each level that
// it opens. The editor takes no input while a save is under way; one that fails is told in a message box, and
// changes nothing.
class LevelSaver : public std::enable_shared_from_this<LevelSaver> {
public:
    // One empty round; so has a layout that can't be read.
    LevelSaver() = default;
    explicit LevelSaver(std::string_view layout) : _level(layout) {}
    explicit LevelSaver(const TypeRow &level);
    LevelSaver(const LevelSaver &) = delete;
    LevelSaver &operator=(const LevelSaver &) = delete;

    int typeId() const { return _typeId; }
    void setTypeId(int typeId) { _typeId = typeId; }
    int roundCount() const { return _level.roundCount(); }
    // Of all rounds, in the order in which their cards come.
    std::vector<int> getStackIds() const { return _level.stackIds(); }
    std::string getLayout() const { return _level.layout(); }

    // As they are saved.
    static Level::Cards CardsOnTable();
    // Takes a snapshot of the table. An index past the last round adds a round.
    void saveRound(int index);
    // Does nothing for a round that no snapshot has stored.
    void deleteRound(int roundIndex) { _level.deleteRound(roundIndex); }
    // Puts the round's stacks on the table.
    std::vector<std::shared_ptr<CardStack>> createEditorLayout(int round) const;
    // The copy lies exactly over the stack, one step higher.
    static std::shared_ptr<CardStack> duplicateStack(const CardStack &origional, int id);

    // Sends the snapshots. A new level is then opened under its id; with `test` the level is played. When somebody else
    // has changed the level since it was opened, the designer is asked first.
    void saveLevel(int minStreak, int faceDownStack, int phaseOneLength, int phaseTwoLength, bool test,
                   const std::string &status);
    // Gets all levels as the server has them now.
    void refreshLevels(std::function<void()> next);
    // After a save: asks whether to save over a level that somebody else has changed meanwhile, and hands its version
    // to `save`. False when that isn't why the server refused.
    static bool AskedToReplace(engine::Component &asker, int levelId, const ServerRequest &answer,
                               std::function<void(const std::string &version)> save);
    // Why the server refused, as a sentence; empty when it didn't say.
    static std::string ReasonOf(const ServerRequest &answer);

private:
    using Step = std::function<void(const ServerRequest &answer)>;

    std::function<void(const std::shared_ptr<ServerRequest> &)> waitFor(Step next);
    bool takeAnswer(const ServerRequest &answer);
    void reopen() const;
    void afterSave(const ServerRequest &answer, bool newLevel);
    void afterSaveTest(const ServerRequest &answer, bool newLevel);
    void askWhetherPending();
    void afterApprovable(const ServerRequest &answer) const;

    Level _level;
    int _typeId = unsavedLevel;
    std::string _version; // that was opened or saved last
};
