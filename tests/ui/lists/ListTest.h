/*
 * Builds a scrolling list from markup and gives its tests short ways to fill it and read it back.
 * show() replaces screen and tray, so a reference taken before a second show() belongs to the
 * earlier list. rows() makes data whose titles are numbers, and titles() reads the cells back as
 * one string, so a fill can be checked against text such as "1 2 3".
 */
#pragma once

#include "data/rows/DataInstructions.h"
#include "engine/text/Text.h"
#include "engine/value/Json.h"
#include "tests/support/EngineTest.h"
#include "ui/lists/MonoTray.h"

// A list in a window of 400 × 500 in the middle of the screen. Its cells are 100 high and show their "title".
class ListTest : public EngineTest {
protected:
    static constexpr const char *header = "chicklet/chickletHeader";
    static constexpr const char *dot = "chicklet/chickletNavigationDot";

    ListTest()
        : cell(engine::Template::parse(R"(<object name="cell"><MonoChicklet/><TieInDispatcher/>
        <object name="face"><object name="title"><Text/><TieInReceiver/></object></object></object>)",
                                       "cell")) {}
    // The Ref does not delete the template, so the fixture that parsed it does.
    ~ListTest() override { delete cell.get(); }

    // The cell template is set after the build, so it replaces a ChickletTemplateDefault given in
    // trayFields. What is passed as cells is in the content before the first fill.
    void show(const std::string &trayFields = "", const std::string &trayLists = "", const std::string &cells = "") {
        screen = build(R"(<object><Canvas/><object name="list" size="400 500"><ScrollView content="#cells"/>
            <object name="cells" at="fillTop"><VerticalGroup/><ContentFitter fitHeight="true"/>)" +
                       cells + R"(</object>
            <object name="empty"/><object name="loading"/>
            <MonoTray _emptyMessage="#empty" _loadingMessage="#loading" )" +
                       trayFields + ">" + trayLists + "</MonoTray></object></object>");
        tray = screen->componentBelow<MonoTray>();
        tray->ChickletTemplateDefault = cell;
    }

    // Takes one or more JSON objects with commas between them, without the brackets.
    static void serverSays(const std::string &instructions) {
        DataInstructions::apply(engine::json::decode(R"({"ins": [)" + instructions + "]}").map());
    }
    // Titled with their numbers.
    static MonoTray::DataSources rows(int count, int first = 1) {
        MonoTray::DataSources made;
        for (int i = 0; i < count; ++i)
            made.push_back(engine::ValueMap{{"title", first + i}});
        return made;
    }

    // Of the cells that are shown, with "?" for one that has no title.
    std::string titles() {
        std::string all;
        for (const engine::SceneObject *item : tray->chicklets()->rawChildren())
            if (const auto title = item->child("face/title"); item->isShown())
                all += (all.empty() ? "" : " ") + (title ? title->component<engine::Text>()->text() : "?");
        return all;
    }
    // Counts hidden cells and the marker of a lazy fill too, so it can exceed the number of
    // titles.
    std::size_t count() { return tray->chicklets()->childCount(); }
    bool shows(const std::string &look) const { return screen->child("list/" + look)->isShown(); }

    engine::Ref<engine::Template> cell;
    engine::Ref<engine::SceneObject> screen;
    engine::Ref<MonoTray> tray;
};
