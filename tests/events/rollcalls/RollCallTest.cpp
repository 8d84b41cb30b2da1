/*
 * Checks which roll calls a location shows, in what order, and what moves it on to the next.
 * Locations and roll calls are rows that the fixture registers, and a kind named "Note" stands for
 * every dialog: it writes down the row's id and keeps the callback. visit() then plays the player,
 * ending each showing until nothing new comes. The resulting string of ids is what most tests
 * compare.
 */
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "events/rollcalls/RollCallLocationBase.h"
#include "events/rollcalls/RollCallModal.h"
#include "tests/support/AssetTest.h"

using namespace engine;

namespace {

// These are the ids of the rows below: the first shows one roll call for each visit, the second
// all, the third is inactive, and the fourth has no row.
enum Location { One = 1, All, Closed, Missing };

// A dialog of a template. It shows and says what the kind "Note" does.
class Postcard : public RollCallModal {
    REGISTERED;

public:
    void init(const ValueMap &data, std::function<void()> callback, const Object &location) override {
        // Hands everything on to the fixture's kind, so a dialog from a template leaves the same
        // notes; at() throws if no fixture has set that kind.
        RollCall::Kinds().at("Note")(data, std::move(callback), location);
    }
};
// Lets a template name the class as an element, as postcard.xml does below.
REGISTER(Postcard, RollCallModal) {}

class RollCallTest : public AssetTest {
protected:
    RollCallTest() {
        TypeSelect::registerTable(std::make_shared<TypeTable>("roll_call_locations", json::decode(R"({
            "1": {"id": 1, "active": 1, "behavior": "PopOne"},
            "2": {"id": 2, "active": 1, "behavior": "PopAll"},
            "3": {"id": 3, "active": 0, "behavior": "PopAll"}})")
                                                                                         .map()));
        // Set anew by every fixture, since the function holds a pointer to it and must not be used
        // after its test.
        RollCall::Kinds()["Note"] = [this](const ValueMap &data, RollCall::Action done, const RollCall::Object &) {
            notes += convert::toText(data["row_id"]) + " ";
            _done = std::move(done);
            return _shown = SceneObject::make("note");
        };
    }

    // A roll call without limits at every location, but for these cells.
    void add(int id, int priority, std::string_view cells = "{}") {
        ValueMap row = json::decode(R"({"active": "[]", "req_ml": "[]", "active_locations": "[1,2,3]",
            "roll_call_type": "Make", "roll_call_data": "{\"class\": \"Note\"}", "cooldown_time": 0, "force_time": -1,
            "cooldown_attempts": 0, "force_attempts": -1, "max_roll_calls": -1, "max_roll_calls_session": -1})")
                           .map();
        row.set("id", id);
        row.set("priority", priority);
        const Value changed = json::decode(cells);
        // The given cells come last, so they can replace any of the defaults, even the id and
        // priority.
        for (const auto &[column, cell] : changed.map())
            row.set(column, cell);
        TypeSelect::append("roll_calls", {{std::to_string(id), row}});
    }
    // The ids of what it shows to a player who is done twice with each and then sees it destroyed, and "end".
    std::string visit(int location, const RollCallLocationBase::Filter &filter = {}) {
        // Nothing here holds the location after fire(), so it has to stay alive by itself until
        // its last showing is over.
        std::make_shared<RollCallLocationBase>(
            location, [this] { notes += "end"; }, nullptr)
            ->fire(filter);
        for (play(1); _done; play(1)) {
            // Both are taken out before done() is called, because the next showing may begin
            // inside that call and set them again; clearing them later would lose it.
            const auto shown = _shown;
            const RollCall::Action done = std::exchange(_done, nullptr);
            if (saysDone) {
                done();
                // The second call must have no effect, or a roll call would be skipped or "end"
                // written twice.
                done();
            }
            // Destroying the object has to move things on as well, which is all that happens when
            // saysDone is false.
            if (shown)
                shown->destroy();
        }
        return takeNotes();
    }

    bool saysDone = true;

private:
    RollCall::Action _done;
    Ref<SceneObject> _shown;
};

TEST_F(RollCallTest, ShowsWhatBelongsToThePlaceByPriority) {
    add(1, 5);
    add(2, 9);
    // The priority in the data outranks the row's own: 7 instead of 1 puts it between 9 and 5.
    add(3, 1, R"({"roll_call_data": "{\"class\": \"Note\", \"priority\": 7}"})");
    add(4, 20, R"({"active_locations": "[3]"})");
    EXPECT_EQ(visit(All), "2 3 1 end");
    EXPECT_EQ(visit(One), "2 end");
    // The filter lets only the ids 1 and 3 through, so the first by priority is left out.
    EXPECT_EQ(visit(All, {{"1", "3"}}), "3 1 end");
    // Row 4 names this location, but an inactive location shows nothing and still reports its end.
    EXPECT_EQ(visit(Closed), "end");
    EXPECT_EQ(visit(Missing), "end");
    saysDone = false;
    EXPECT_EQ(visit(All), "2 3 1 end");
    EXPECT_EQ(visit(One), "2 end");
    // Without limits there is nothing to ask the server.
    EXPECT_EQ(commands(), "");
}

TEST_F(RollCallTest, ALimitAsksTheServerAndCountsOnlyShowings) {
    add(1, 9, R"({"max_roll_calls_session": 2})");
    add(2, 1);
    // The server refuses the first request, so the other roll call is shown and the limit of two
    // stays untouched. The next two visits use it up, and the fourth doesn't ask any more: three
    // requests in all.
    answer(R"({"code": 0})");
    for (const char *shown : {"2 end", "1 end", "1 end", "2 end"})
        EXPECT_EQ(visit(One), shown);
    EXPECT_EQ(commands(), "RollCall RollCall RollCall");
}

TEST_F(RollCallTest, ATemplatesDialogSaysWhenItIsDone) {
    put("templates/postcard.xml", "<object><Postcard/></object>");
    add(1, 9, R"({"roll_call_type": "Prefab", "roll_call_data": "{\"prefab\": \"postcard\"}"})");
    add(2, 1);
    EXPECT_EQ(visit(All), "1 2 end");
    // visit() destroys only the note, so the first postcard is still there. In the second visit
    // the dialog is closed once it is done, which leaves one.
    EXPECT_TRUE(Scene::first<Postcard>()) << "where all show, each closes by itself";
    EXPECT_EQ(visit(One), "1 end");
    EXPECT_EQ(Scene::all<Postcard>().size(), 1u);
}

TEST_F(RollCallTest, GoesOnAfterWhatCannotBeShown) {
    // Three that fail, in different ways: a class that is no kind of roll call, a template without
    // a fitting dialog, and data that names no template. Each adds a complaint but doesn't use up
    // the single showing.
    add(1, 9, R"({"roll_call_data": "{\"class\": \"ModalEvents\"}"})");
    add(2, 8, R"({"roll_call_type": "Prefab", "roll_call_data": "{\"prefab\": \"ui/ribbon\"}"})");
    add(3, 7, R"({"roll_call_type": "PrefabKey"})");
    add(4, 1);
    EXPECT_EQ(visit(One), "4 end");
    EXPECT_EQ(complaints.size(), 3u);
}

} // namespace
