/*
 * Prepares the player, the tracks and the helpers on which the milestone tests stand. The
 * constructor builds the player's row sets before it takes the coins row from them; after that a
 * test writes a ladder with targets() and sets the player's place on it with stand(). Both act on
 * track 1, while 2 and 3 serve the special cases.
 */
#pragma once

#include "progression/milestones/RewardMilestones.h"
#include "tests/ui/binding/BindingTest.h"

// A player with the reward track 1, which counts coins and repeats its looping rows every ten.
class TrackTest : public BindingTest {
protected:
    struct Target {
        int first;
        int step = 0;
        int highest = 0;
    };

    TrackTest() {
        apply(R"({"ins": [{"0": "ObjDef", "object": "user", "rowSets":
            {"users": [], "currencies": ["type"], "reward_milestones": ["type"]}}]})");
        Game::setMe(user("8"));
        coins = user("8")->getRowSet("currencies")->getOrCreate({2});
        // At least one coin of currency 2. The same condition measures the progress of track 1 and
        // guards the entry to track 3.
        const std::string coin = R"([{"type": "cell", "rowSet": "currencies", "rowKey": "2", "column": "amount",
                                      "operator": ">=", "target": 1}])";
        table("reward_milestones", R"({"1": {"id": 1, "active": 1, "loop_modulus": 10, "req_ml": [], "progress_ml": )" +
                                       coin + R"(}, "2": {"id": 2, "active": 0, "req_ml": [], "progress_ml": []},
            "3": {"id": 3, "active": 1, "target_overrides": [1], "progress_ml": [], "req_ml": )" +
                                       coin + R"(,
                  "display_content": {"sprite": "icons/star", "_targets_display": {"tint": "red"}}}})");
    }

    // Their ids count from 1.
    static void targets(const std::vector<Target> &ladder) {
        engine::ValueMap rows;
        // A step above 0 makes the row loop: {10, 5, 25} stands for 10, 15, 20 and 25. A highest
        // of 0 sets no limit.
        for (const auto [first, step, highest] : ladder) {
            const int id = int(rows.size()) + 1;
            rows.set(std::to_string(id), engine::ValueMap{{"id", id},
                                                          {"reward_milestone", 1},
                                                          {"target", first},
                                                          {"loop_target", step},
                                                          {"looping", int(step > 0)},
                                                          {"target_max", highest},
                                                          {"payout", "[]"}});
        }
        table("reward_milestone_targets", engine::json::encode(rows));
    }
    void stand(int lastClaim, int progress) {
        // The claim is written before the progress, so listeners hear of them in this order.
        RewardMilestones::OwnRow(1)->set("last_claim", lastClaim);
        coins->set("amount", progress);
    }
};
