#pragma once

#include "engine/object/Component.h"
#include "engine/value/Value.h"
#include "progression/timed/RowDeadline.h"

class MarrowenRowSet;
class ServerRequest;
class TypeRow;

// Watches the player's groups of login rewards, each a series that is claimed one reward at a time. A reward of the
// "claim_mode" "Background" that falls due meanwhile is claimed at once; `mainQueue` deals with all that are waiting.
// On the lobby's context.
//
// A group's "prefab" is a key of the table "prefabs", or a dialog's class whose registered "Make" takes `Value`s:
//
//     Make(reward, goOn, none, none)                for the mode "Manual": the dialog claims, with LoginRewardGroups
//     Make(reward, playerRow, release, goOn, true)  for the others: it is paid, and shows once `release` is called
//
// The rows are shared pointers, and `goOn` and `release` callbacks. Both also run when the dialog has gone.
class LoginRewardGroupsSync : public engine::Component {
    REGISTERED;

public:
    using Row = std::shared_ptr<MarrowenRow>;

    // One watched group.
    class LoginRewardGroup : public RowDeadline {
    public:
        LoginRewardGroup(LoginRewardGroupsSync &owner, const Row &row);

        const Row &pRow() const { return _row; }
        const std::shared_ptr<TypeRow> &tRow() const { return _tRow; } // null for a group that the table has lost
        int endTime() const override;

    private:
        bool mayBecomeReady() const override;
        void announceReady() override;
        void afterReady() override;

        engine::Ref<LoginRewardGroupsSync> _loginRewardGroupsSync;
        std::shared_ptr<TypeRow> _tRow;
    };
    using Groups = std::vector<std::shared_ptr<LoginRewardGroup>>;

    // For the start-up: has the game server bring the player's groups up to date. Calls back after any answer.
    static void Sync(std::function<void()> callback);

    void created() override;
    void destroyed() override;

    const Groups &activeGroups() const { return _loginRewardGroups; }
    // As a step of a queue of pop-ups: claims or shows the due groups one after another, and then calls back once.
    // Each group is looked at once in this component's life.
    void mainQueue(std::function<void()> callback);

    engine::Event<Row> onLoginRewardGroupReady; // not for a reward that was due before the watch began

private:
    void loginRewardGroupAdded(const Row &row);
    void onTick();
    void onBeforeDelete(LoginRewardGroup &group);

    void nextGroup();
    std::function<void()> continuation();
    void showManual();
    void claim();
    void afterReward(const ServerRequest &answer);
    void showKind(const std::vector<engine::Value> &arguments, std::function<void()> whenGone);
    void endStep();

    std::vector<int> _passedSteps;
    std::function<void()> _pause; // releases the answers that are held back for the step's claim
    std::function<void()> _callback;
    std::shared_ptr<TickingTimer> _t;
    std::shared_ptr<MarrowenRowSet> _rowSet;
    Groups _loginRewardGroups;
    std::shared_ptr<TypeRow> _currentType;
    Row _currentRow;
};
