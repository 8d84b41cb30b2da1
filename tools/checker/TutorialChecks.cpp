/*
 * Checks tutorials in two places: the components of templates, and the tables that name tutorials.
 * For a component it finds out whether it is a step and whether its object holds a Tutorial, then
 * lets the step check itself and report through Complaint. For the tables it gathers names first
 * and compares them afterwards. Problems are reported at the component's field or the table's
 * cell.
 */
#include "engine/object/Resources.h"
#include "engine/value/Json.h"
#include "engine/value/Pattern.h"
#include "engine/value/Unicode.h"
#include "tools/checker/Checks.h"
#include "tools/checker/DataNames.h"
#include "tutorial/playback/Tutorial.h"
#include "tutorial/playback/TutorialPlayer.h"
#include "tutorial/playback/TutorialScript.h"
#include "tutorial/playback/TutorialStep.h"

#include <set>

using namespace engine;

namespace {

// The game takes markup that it can't read for a condition that holds.
void checkMarkup(const AuthoredComponent &authored) {
    for (const char *field : {"mlString", "doPlayMLString", "doNotPlayMLString", "payOnStart", "payOnComplete"})
        if (const std::string text(fieldOf(authored.component(), field).text());
            !text.empty() && !json::decode(text).isList())
            authored.complain(field, "this is no JSON list of markup tokens: " + text);
}

// A scene is put together from many templates, so each name of a path has to exist, but not one below the other.
class Complaint : public TutorialStep::Complain {
public:
    // Keeps a reference only, so it must not outlive the component that it complains about.
    explicit Complaint(const AuthoredComponent &authored) : _authored(authored) {}

    void operator()(std::string_view field, const std::string &problem) const override {
        _authored.complain(field, problem);
    }

    void unlessFound(std::string_view field, std::string_view path) const override {
        // Cuts the path at /, @ and ?, and keeps the pieces with at least one character that is no
        // digit: "Board/3/Card2" gives Board and Card2. Without data names there is no complaint.
        static const Pattern name("[^/@?]*[^/@?0-9][^/@?]*"); // a number alone is a child's place
        for (const auto &match : name.findAll(path))
            if (const DataNames *data = dataNames(); data && !data->isObject(match.text))
                _authored.complain(field, "nothing in the game is named " + std::string(match.text));
    }

private:
    const AuthoredComponent &_authored;
};

} // namespace

void checkTutorialStep(const AuthoredComponent &authored) {
    Component &component = authored.component();
    // Looks at the component's own object, not at its parents.
    const bool isInTutorial = component.object().component<Tutorial>().exists();
    const TutorialStep *step = castComponent<TutorialStep>(component);
    if (step && isInTutorial)
        step->check(Complaint(authored));
    else if (step)
        authored.complain("", "a step stands beside <Tutorial/>");
    else if (isInTutorial && !castComponent<Tutorial>(component))
        authored.complain("", component.classInfo().name() + " is no step of a tutorial");
    // Markup is checked even for a step in the wrong place, so both mistakes show in one run.
    if (step || castComponent<TutorialPlayer>(component))
        checkMarkup(authored);
}

void checkTutorialsOfTables() {
    // The empty key is there from the start, so a level with an empty tutorial cell passes.
    std::set<std::string> files, keys{""};
    // Only the part after the last slash counts, in lower case: asset names are compared without
    // regard to ASCII case, key names exactly.
    for (const std::string &path : Resources::paths(ClassInfo::of<TutorialScript>()))
        files.insert(unicode::lowerAscii(path.substr(path.rfind('/') + 1)));
    // Set aside until all cells are seen, since a level may be visited before the tutorials row
    // that it names.
    std::vector<TableCell> ofLevels;
    forEachCell([&](const TableCell &cell) {
        if (cell.table == "levels" && cell.column == "tutorial")
            ofLevels.push_back(cell);
        else if (cell.table == "tutorials" && cell.column == "key_name")
            keys.insert(cell.text);
        else if (cell.table == "tutorials" && cell.column == "asset_name" &&
                 !files.contains(unicode::lowerAscii(cell.text)))
            cell.complain("there is no tutorial " + cell.text);
    });
    for (const TableCell &cell : ofLevels)
        if (!keys.contains(cell.text))
            cell.complain("no row of tutorials has the key_name " + cell.text);
}
