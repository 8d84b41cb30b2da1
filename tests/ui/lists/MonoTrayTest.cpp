/*
 * Checks the list through its ways of filling: at once, from a pool, lazily in blocks, and in the
 * background with or without a cache. It also covers which template a row gets, scrolling to a
 * cell, and keeping the view steady while cells come and go. A typical test calls show(), starts a
 * fill and lets time pass with frame() or play(), because much of the work is spread over later
 * frames. The outcome is read from titles, child counts and the order of callbacks.
 */
#include "tests/ui/lists/ListTest.h"

#include "data/tables/TypeSelect.h"
#include "engine/draw/rendering/DrawList.h"
#include "engine/input/Input.h"
#include "engine/ui/ScrollView.h"
#include "ui/lists/LazyFiller.h"
#include "ui/lists/MonoChicklet.h"
#include "ui/lists/MonoPoolable.h"
#include "ui/lists/MonoPooler.h"

using namespace engine;

class MonoTrayTest : public ListTest {
protected:
    // Position 0 is the end of the list and 1 its start. The short play gives the list time to
    // react to the new position.
    void scrollToEnd() {
        screen->componentBelow<ScrollView>()->setPosition({0, 0});
        play(0.1);
    }
};

TEST_F(MonoTrayTest, TellsOfItsCellsAndShowsTheEmptyLookAFrameAfterTheLast) {
    show();
    std::string told;
    tray->OnAdd.listen(nobody, [&](const auto &) { told += "add "; });
    tray->OnRemove.listen(nobody, [&](const auto &) { told += "remove "; });
    tray->OnChange.listen(nobody, [&] { told += "change "; });
    // A fill without rows calls back and shows the empty look at once, and tells of no change.
    tray->fillWith(rows(0), [&] { told += "done "; });
    EXPECT_TRUE(shows("empty"));
    // The 7 is not a map of fields, so it gets no cell.
    tray->fillWith(ValueList{ValueMap{{"title", "a"}}, 7});
    EXPECT_EQ(titles(), "a");
    EXPECT_FALSE(shows("empty"));

    const auto item = tray->chicklets()->child(0);
    const glm::vec3 place = item->transform().worldPosition();
    // The removed cell is not destroyed and stays where it was on the screen. The empty look waits
    // for the next frame here, unlike after an empty fill.
    tray->remove(item);
    EXPECT_NEAR(item->transform().worldPosition().y, place.y, 0.01);
    EXPECT_FALSE(shows("empty"));
    frame();
    EXPECT_TRUE(shows("empty"));
    tray->fillWith(rows(1));
    tray->clear();
    EXPECT_EQ(count(), 0u);
    // The last "change" is from clear(), which tells no "remove" for the cell it takes away.
    EXPECT_EQ(told, "done add change remove change add change change ");
}

TEST_F(MonoTrayTest, UsesTheCellsOfItsTemplateFirstAndInPlace) {
    const std::string own = "<use template='chicklet/chickletHeader'/>";
    show("_dispatchToChildren='true'", "", own + own + own);
    const auto second = tray->chicklets()->child(1);
    // The first three rows go into the cells that are already there, and two new cells are made
    // for 4 and 5. The next fill has no clear before it, so it overwrites the first two and leaves
    // 3 4 5 standing.
    tray->fillWith(rows(5));
    tray->fillWith(rows(2, 8));
    EXPECT_EQ(titles(), "8 9 3 4 5");
    EXPECT_EQ(second->siblingIndex(), 1u);
}

TEST_F(MonoTrayTest, ALayoutGroupInsideACellIsNotTheLists) {
    // The only layout group sits below a TieInDispatcher and so belongs to a cell. The tray then
    // has no content object, and new cells go directly under its own.
    tray =
        build("<object><MonoTray/><object><TieInDispatcher/><VerticalGroup/></object></object>")->component<MonoTray>();
    tray->ChickletTemplateDefault = cell;
    EXPECT_EQ(tray->chicklets(), nullptr);
    EXPECT_EQ(tray->addDefaultChicklet()->rawParent(), &tray->object());
}

TEST_F(MonoTrayTest, TheFirstFilterWhoseConditionsAllHoldChoosesTheTemplate) {
    serverSays(R"({"0": "TypeSet", "table": "hats", "data": {"1": {"kind": "felt", "size": 9},
        "2": {"kind": "straw", "size": 10}, "3": {"kind": "felt", "size": 10}, "4": {"size": 10}}})");
    // The first filter has no conditions and must not match, or hat 3 would never reach the second
    // one. Hat 1 fails because 9 is not above 9, hat 2 because it is straw, and hat 4 because it
    // has no kind, for which "!=" does not hold either. Hat 3 passes with 10 above 9, compared as
    // numbers.
    show("", R"(<_filters><Filter _templateOverride="ui/tile"/>
        <Filter _templateOverride="chicklet/chickletNavigationDot"><_conditions>
            <Condition _column="kind" _oper="!=" _value="straw"/><Condition _column="size" _oper=">" _value="9"/>
        </_conditions></Filter></_filters>)");
    std::string chosen;
    tray->fillWith<MonoChicklet>(TypeSelect::Select("hats")->rows(), [&](const Ref<MonoChicklet> &made) {
        chosen += made->find("face") ? "cell " : "dot ";
    });
    EXPECT_EQ(chosen, "cell cell dot cell ");
}

TEST_F(MonoTrayTest, ACellWithoutATemplateIsLeftOutAndTheFillGoesOn) {
    for (const std::string loadType : {"None", "MonoPooled"}) {
        show("_loadType='" + loadType + "'");
        bool done = false;
        tray->fillWith(
            {ValueMap{{"_prefab", "no/such"}}, ValueMap{{"_prefab", dot}, {"active", 1}}, ValueMap{{"title", 1}}},
            [&] { done = true; });
        // The row with the unknown template has no cell. The dot has no title and reads as "?",
        // and the third row falls back to the default template.
        EXPECT_EQ(titles(), "? 1") << loadType;
        EXPECT_TRUE(tray->chicklets()->child(0)->child("StateActive")->isShown());
        EXPECT_TRUE(done);
    }
    complaints.clear();
    // Without a default template three rows give one complaint, not three.
    tray->ChickletTemplateDefault = nullptr;
    tray->fillWith(rows(3));
    EXPECT_EQ(complaints.size(), 1u);
}

// --- Pools ---

TEST_F(MonoTrayTest, PooledCellsComeBackAlsoAfterASceneLoad) {
    show();
    tray->fillWithPooled(rows(2), header);
    const auto reused = tray->chicklets()->child(1)->component<MonoPoolable>();
    const auto lost = tray->chicklets()->child(0);
    std::string told;
    reused->onPoolEnter.listen(nobody, [&] { told += "enter "; });
    reused->onPoolExit.listen(nobody, [&] { told += "exit "; });
    // Clearing sends both cells to the pool, where they are switched off but stay alive.
    tray->clear();
    EXPECT_EQ(MonoPooler::PoolSize(header), 2);
    EXPECT_FALSE(reused->object().isActive());
    // A cell that dies while it is in the pool must be passed over when the next fill takes cells
    // out.
    lost->destroy();
    Scene::setContent([this] { show(); });
    Scene::load();
    frame();

    // One cell comes from the pool, which has outlived the scene load, and the other is made anew.
    // For the reused cell this is the second use, hence an age of 2.
    tray->fillWithPooled(rows(2, 5), header);
    EXPECT_EQ(titles(), "5 6");
    EXPECT_EQ(reused->poolAge(), 2);
    EXPECT_EQ(told, "enter exit ");
    Scene::load();
    frame();
    EXPECT_FALSE(reused) << "a cell that is in use goes with its scene";
}

TEST_F(MonoTrayTest, PoolsAreFilledAheadAndAMissingTemplateDoesNotHoldThatUp) {
    int calls = 0;
    // The unknown template stands in the middle, so the pool for the dots shows that the work went
    // on after it. The callback comes once for the whole order.
    Helpers::CreatePooledObjects({{header, 3}, {"no/such", 1}, {dot, 1}}, [&] { ++calls; });
    play(30);
    EXPECT_EQ(MonoPooler::PoolSize(header), 3);
    EXPECT_EQ(MonoPooler::PoolSize(dot), 1);
    EXPECT_EQ(calls, 1);
}

// --- Lazy fills ---

TEST_F(MonoTrayTest, ALazyFillAddsABlockWheneverItsEndComesIntoView) {
    show("_loadType='Lazy'");
    // The callback comes before the first cell is made, so it does not mean that the rows are in
    // the list.
    tray->fillWith(rows(75), [&] { EXPECT_EQ(count(), 0u); });
    EXPECT_TRUE(shows("loading") && !shows("empty"));
    // Blocks are 30 rows, and a marker follows them while rows are waiting: 30 + 1, 60 + 1, then
    // 75 without a marker. Scrolling to the end asks for the next block.
    for (const std::size_t withMarker : {31, 61, 75}) {
        play(0.1);
        EXPECT_EQ(count(), withMarker);
        scrollToEnd();
    }
    EXPECT_FALSE(shows("loading"));
    EXPECT_EQ(titles().find('?'), std::string::npos);
}

TEST_F(MonoTrayTest, ALazyBlockCanBeSpreadOverFrames) {
    show();
    tray->ChickletTemplateDefault = nullptr;
    // The filler is a temporary, and the fill goes on after it is gone. Four cells a frame give 4
    // + 1 and 8 + 1 children with the marker, and the fill rests at 30 + 1 until the end comes
    // into view.
    MonoTray::LazyFiller(tray).usingChicklet(cell).perFrame(4).fillWith(rows(75)).fill();
    for (const std::size_t withMarker : {5, 9}) {
        frame();
        EXPECT_EQ(count(), withMarker);
    }
    play(0.5);
    EXPECT_EQ(count(), 31u);
}

TEST_F(MonoTrayTest, ALazyListThatGrowsFromNothingKeepsToItsFirstBlockUntilAsked) {
    show();
    // At a hundredth of its size the list must not take its end for visible and build block after
    // block.
    tray->object().transform().setScale(0.01f);
    MonoTray::LazyFiller filler(tray);
    int rendered = 0;
    filler.OnChickletRendered().listen(nobody, [&](const auto &) { ++rendered; });
    filler.fillWith(rows(100)).fill();
    play(0.2);
    EXPECT_EQ(rendered, 30);
    // Adds the 70 waiting rows at once, without a frame in between, and the marker goes.
    filler.addRemainingQueue();
    EXPECT_EQ(count(), 100u);
    EXPECT_TRUE(filler.queueEmpty());
}

TEST_F(MonoTrayTest, ClearingEndsTheFillsThatAreUnderWay) {
    for (const std::string loadType : {"Lazy", "Background"}) {
        show("_blockSize='3' _loadType='" + loadType + "'");
        int calls = 0;
        tray->fillWith(rows(20), [&] { ++calls; });
        // None of the 20 rows may appear after this, not even from blocks that were still to come.
        // Both callbacks are still due, so code that waits for the ended fill can go on.
        tray->clear();
        tray->fillWith(rows(2, 50), [&] { ++calls; });
        play(0.5);
        EXPECT_EQ(titles(), "50 51") << loadType;
        EXPECT_EQ(calls, 2);
        EXPECT_FALSE(tray->filling());
    }
}

TEST_F(MonoTrayTest, AListThatGoesOnLeavesWhatIsSeenWhereItIs) {
    for (const int length : {2, 100}) { // shorter than the window, and with rows that wait for its end
        show();
        MonoTray::LazyFiller filler(tray);
        filler.fillWith(rows(length, 10)).fill();
        play(0.2);
        // The cell titled 11. It must keep its place on the screen while cells come and go above
        // it.
        const auto seen = tray->chicklets()->child(1);
        const float place = seen->transform().worldPosition().y;
        MonoTray::DataSources changed = rows(length, 10);
        // The rows become 1 10 2 11 and so on. Rows new to the list go to its front one after the
        // other, first 1 and then 2, so the cells read 2 1 10 11 and not in the order of the data.
        changed.insert(changed.begin() + 1, rows(1, 2).front());
        changed.insert(changed.begin(), rows(1).front());
        filler.follow(changed, "title");
        play(1);
        EXPECT_TRUE(titles().starts_with("2 1 10 11")) << titles();
        EXPECT_NEAR(seen->transform().worldPosition().y, place, 0.5) << length;

        changed.erase(changed.begin());
        filler.follow(changed, "title");
        play(1);
        EXPECT_TRUE(titles().starts_with("2 10 11")) << titles();
        EXPECT_NEAR(seen->transform().worldPosition().y, place, 0.5) << length;
    }
}

// --- Background fills ---

TEST_F(MonoTrayTest, ABackgroundFillShowsItsFirstBlockEarlyOrAllAtTheEnd) {
    show();
    std::string told;
    tray->fillWithAsync(
        rows(7), [&] { told += "done"; }, false, 0, false, 2, [&] { told += titles() + " ready "; });
    frame();
    EXPECT_EQ(titles(), "1 2 3 4 5");
    play(0.1);
    // The ready callback comes while three of the seven cells are there, and done comes last.
    EXPECT_EQ(told, "1 2 3 ready done");

    tray->clear();
    // Without a block to show early, the 40 cells are built hidden behind the loading look and
    // appear together a frame later.
    tray->fillWithAsync(rows(40));
    frame();
    EXPECT_EQ(count(), 40u);
    EXPECT_TRUE(titles().empty() && shows("loading"));
    frame();
    EXPECT_TRUE(titles().ends_with("39 40") && !shows("loading"));
}

TEST_F(MonoTrayTest, CachedFillsOvertakeEachOtherAndBuildEveryCellOnce) {
    show();
    std::string done;
    const auto fill = [&](int id, int length, bool refresh = false) {
        tray->fillWithAsync(
            rows(length, id * 10), [&done, id] { done += std::to_string(id); }, true, id, refresh, 1);
    };
    fill(1, 5);
    // Overtakes the fill before it, whose callback never comes. Its cells are still built out of
    // sight, which is why the next fill(1, 5) shows all five at once.
    fill(2, 2);
    play(0.2);
    EXPECT_EQ(titles(), "20 21");
    fill(1, 5);
    EXPECT_EQ(titles(), "10 11 12 13 14");
    fill(3, 5);
    // Asking again for a fill that is under way must neither double its cells nor its callback.
    fill(3, 5);
    play(0.2);
    EXPECT_EQ(titles(), "30 31 32 33 34");
    // A refresh drops the five cached cells and builds two. With two cells of fill 2 and five of
    // fill 3 kept hidden, the list has 2 + 2 + 5 = 9 children.
    fill(1, 2, true);
    play(0.2);
    EXPECT_EQ(titles(), "10 11");
    EXPECT_EQ(tray->cacheCount(1), 2);
    EXPECT_EQ(count(), 9u);
    EXPECT_EQ(done, "231");
}

// --- Scrolling ---

TEST_F(MonoTrayTest, TheFarEndOfALongListIsDrawnAndTappedOnceItIsInView) {
    show();
    tray->fillWithTemplate(rows(200), Template::load("ui/rowCell"));
    const auto last = tray->chicklets()->child(199)->child("face");
    frame();
    scrollToEnd();
    // The point lies 50 in from a corner of the last face, so it is well inside it.
    EXPECT_EQ(Input::under(last->transform().worldCorners()[0] + glm::vec3(50, 50, 0)).front(), last);
    DrawList drawn;
    drawn.fill();
    EXPECT_FALSE(drawn.calls().empty());
}

TEST_F(MonoTrayTest, CellsThatMoveUpTakeNoTapForAMoment) {
    show();
    tray->fillWithTemplate(rows(9), Template::load("ui/rowCell"));
    frame();
    const auto hit = [&] {
        const glm::vec3 onFirst = tray->chicklets()->child(0)->transform().worldCorners()[0] + glm::vec3(50, 50, 0);
        return std::string(Input::under(onFirst).front()->name());
    };
    EXPECT_EQ(hit(), "face");
    // Taps are held off for more than 0.4 seconds after a removal, so that one meant for the
    // removed cell does not hit the cell that moves into its place. After the second removal the
    // wait is over within 0.6 seconds.
    for (int i = 0; i < 2; ++i) { // the second begins the moment anew
        const auto first = tray->chicklets()->child(0);
        tray->remove(first);
        first->destroy();
        play(0.4);
        EXPECT_EQ(hit(), "list") << "which can be dragged";
    }
    play(0.2);
    EXPECT_EQ(hit(), "face");
}

TEST_F(MonoTrayTest, ScrollsACellToItsPlaceAndCallsBackAlsoWhenTheCellGoes) {
    show();
    tray->fillWith(rows(20));
    const auto item = tray->chicklets()->child(9);
    const auto height = [&] { return tray->object().transform().toLocal(item->transform().worldPosition()).y; };
    int calls = 0;
    // The window reaches from -250 to 250 around its middle. A cell 100 high has its middle at 250
    // - 50 = 200 when it is at the top, and at 0 when it is centred.
    for (const auto &[placement, expected] :
         {std::pair{MonoTray::PlacementType::Top, 200}, {MonoTray::PlacementType::Center, 0}}) {
        tray->scrollToChicklet(9, placement, [&] { ++calls; });
        play(1.2);
        EXPECT_NEAR(height(), expected, 0.1);
    }
    // The cells are numbered 0 to 19, so 20 has no cell and its callback must not come.
    tray->scrollToChicklet(20, MonoTray::PlacementType::Top, [&] { calls += 100; });
    tray->scrollToChicklet(item, MonoTray::PlacementType::Top, [&] { ++calls; });
    play(0.5);
    // The cell goes while the list is on its way to it, and the callback must come all the same.
    item->destroy();
    play(1);
    EXPECT_EQ(calls, 3);
    EXPECT_TRUE(complaints.empty());
}

TEST_F(MonoTrayTest, AListOnItsWayToACellYieldsToTheFinger) {
    show();
    tray->fillWith(rows(20));
    const auto place = [&] { return tray->chicklets()->transform().anchoredPosition().y; };
    int calls = 0;
    tray->scrollToChicklet(19, MonoTray::PlacementType::Center, [&] { ++calls; });
    play(0.3);
    PointerEvent touch;
    // The drag stops the list where it is. The callback keeps its time and comes later, although
    // the cell was not reached.
    screen->componentBelow<ScrollView>()->beginDrag(touch);
    const float held = place();
    play(0.5);
    EXPECT_EQ(place(), held);
    EXPECT_EQ(calls, 0);
    play(0.5);
    EXPECT_EQ(calls, 1);
}

TEST_F(MonoTrayTest, AListThatIsFilledAnewIsSeenFromItsStart) {
    show();
    tray->fillWith(rows(20));
    scrollToEnd();
    // Without a return to the start, the new rows would be seen from the old position at the end.
    MonoTray::LazyFiller(tray).clear().fillWith(rows(10)).fill();
    play(0.1);
    EXPECT_EQ(screen->componentBelow<ScrollView>()->position().y, 1);
}
