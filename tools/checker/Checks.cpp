/*
 * Runs all checks over the assets and offers the helpers that they share. Those of components are
 * hooked into the reader of templates, so they run as a side effect of loading; checkAssets
 * therefore sets everything up first and then loads styles, resources and bundles. Checks of files
 * and of sources are called directly, once each. What they find is reported on the way, and the
 * result is merely the number of things gone through.
 */
#include "tools/checker/Checks.h"

#include "engine/device/MappedFile.h"
#include "engine/draw/Material.h"
#include "engine/motion/clips/AnimationStates.h"
#include "engine/object/Resources.h"
#include "engine/object/reading/Styles.h"
#include "engine/object/reading/TemplateReader.h"
#include "engine/text/Translations.h"
#include "engine/value/TabSeparated.h"
#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"
#include "server/bundles/AssetBundle.h"
#include "tools/checker/DataNames.h"
#include "tutorial/playback/TutorialScript.h"
#include "ui/sound/MusicPlayListDefinition.h"

#include <algorithm>

using namespace engine;

namespace {

// Each of these gets every component that is read and has to pass over those it isn't meant for,
// as checkActionStep does. A new check for components takes effect by being added here.
constexpr std::array componentChecks = {checkClips,     checkTween,        checkActionStep,    checkTextKey,
                                        checkTitle,     checkButtonLook,   checkInlineSprites, checkReceiver,
                                        checkDataNames, checkStateObjects, checkSounds,        checkTutorialStep};
constexpr std::array fileChecks = {checkInlineSpritesOfTables, checkTranslationsOfTables, checkWordsOfTables,
                                   checkSoundsOfTables, checkTutorialsOfTables};
// These compare assets with the sources and are skipped when there are none.
constexpr std::array sourceChecks = {checkCommands, checkColumns, checkGameTables, checkNames};

// Null until learnDataNames is given sources. dataNames() lends it out as a plain pointer, which
// the next call of learnDataNames makes invalid.
std::unique_ptr<DataNames> names;

std::size_t loadResources() {
    std::size_t count = 0;
    for (const ClassInfo *kind : {&ClassInfo::of<Template>(), &ClassInfo::of<Material>(), &ClassInfo::of<Clip>(),
                                  &ClassInfo::of<AnimationStates>(), &ClassInfo::of<MusicPlayListDefinition>(),
                                  &ClassInfo::of<TutorialScript>()})
        for (const std::string &path : Resources::paths(*kind)) {
            // Counts each path that is listed, whatever loading it gives.
            ++count;
            Resources::load(*kind, path);
        }
    return count;
}

// Also those that no template has yet.
std::size_t loadStyles() {
    const std::vector<Styles::Style> styles = Styles::all();
    for (const Styles::Style &style : styles) {
        const std::string name = style.element.attribute("name").value();
        // A style is checked by using it: one named "title" for an element Text is read as
        // <object><Text style='title'/></object>. So its component passes through the same checks
        // as those of real templates.
        const std::string xml = "<object><" + std::string(style.element.name()) + " style='" + name + "'/></object>";
        // Only the reading matters, so the template is deleted at once.
        delete Template::parse(xml, "the style " + name).get();
    }
    return styles.size();
}

// They lie in bundles/NAME/VERSION/PLATFORM/NAME/.
std::size_t loadTemplatesOfBundles() {
    constexpr std::string_view ending = ".xml";
    // The five slashes of the path above, counting the one after "bundles". Files that lie less
    // deep belong to no bundle and are passed over.
    constexpr int depth = 5;
    std::size_t count = 0;
    std::map<std::string, std::shared_ptr<AssetBundle>> bundles; // by folder
    for (const std::string &path : Resources::filesBelow("bundles")) {
        if (!path.ends_with(ending) || std::ranges::count(path, '/') < depth)
            continue;
        // For "bundles/a/1/web/a/ui/shop.xml" start ends at 18, behind the fifth slash. The folder
        // is then "bundles/a/1/web/a" and the template, without its ending, "ui/shop".
        std::size_t start = 0;
        for (int level = 0; level < depth; ++level)
            start = path.find('/', start) + 1;
        const std::string folder = path.substr(0, start - 1);
        // Templates of one folder share a bundle, which is opened for the first of them and kept
        // until the function ends.
        if (!bundles.contains(folder))
            bundles[folder] = AssetBundle::ofFolder(folder);
        bundles[folder]->load<Template>(path.substr(start, path.size() - start - ending.size()));
        ++count;
    }
    return count;
}

// Goes down through lists and maps to the single values. Each is reported under the name of the
// outermost field, however deep it lies; keys of maps aren't visited, and an empty list or map
// gives no visit.
void visitValue(const std::string &field, const Value &value, const FieldVisitor &visit) {
    if (value.isList())
        for (const Value &item : value.list())
            visitValue(field, item, visit);
    else if (value.isMap())
        for (const auto &[key, item] : value.map())
            visitValue(field, item, visit);
    else
        visit(field, value);
}

} // namespace

std::size_t checkAssets(const std::string &folder) {
    // Without a folder the list stays empty and no names are learned, which also keeps
    // checkDataNames silent.
    const std::vector<SourceFile> sources = folder.empty() ? std::vector<SourceFile>() : SourceFile::below(folder);
    if (!sources.empty())
        learnDataNames(sources);
    // A missing key is named by its check, with its place, and not once more while the template loads.
    Translations::setSource(
        [](std::string_view, const std::vector<Value> &) { return std::optional<std::string>(""); });
    // This has to be set before anything is loaded, since templates read earlier would go
    // unchecked. The names must be known by then too.
    TemplateReader::inspectWith([](const AuthoredComponent &component) {
        for (const auto check : componentChecks)
            check(component);
    });
    for (const auto check : fileChecks)
        check();
    for (const auto check : sourceChecks)
        if (!sources.empty())
            check(sources);
    // C++ leaves open which of the three is called first, so none of them may count on another
    // having run.
    return loadStyles() + loadResources() + loadTemplatesOfBundles();
}

const DataNames *dataNames() {
    return names.get();
}

// An empty list makes the checks forget what an earlier call learned.
void learnDataNames(const std::vector<SourceFile> &sources) {
    names = sources.empty() ? nullptr : std::make_unique<DataNames>(sources);
}

void forEachValue(const Component &component, const FieldVisitor &visit) {
    for (const Field *field : component.classInfo().allFields())
        visitValue(field->name, field->get(component), visit);
}

// A class without that field gives an empty Value instead of an error, so callers can ask any
// component and needn't test first.
Value fieldOf(const Component &component, std::string_view name) {
    const Field *field = component.classInfo().field(name);
    return field ? field->get(component) : Value();
}

void TableCell::complain(const std::string &problem) const {
    log::error(place + ": " + problem);
}

// A table is the file NAME.tsv and the files of the folder NAME.
void forEachCell(const std::function<void(const TableCell &)> &visit) {
    const std::string folder = "gameserver/tables";
    for (const std::string &path : Resources::filesBelow(folder)) {
        // Both "prices.tsv" and "prices/europe.tsv" belong to the table "prices", as the name ends
        // at the first dot or slash. The 1 skips the slash behind the folder.
        const std::string name = path.substr(folder.size() + 1), table = name.substr(0, name.find_first_of("./"));
        const std::string file = Resources::file(path);
        const std::vector<tsv::Line> lines = tsv::read(MappedFile(file).content());
        for (std::size_t row = 1; row < lines.size(); ++row) {
            const auto &[number, cells] = lines[row];
            // Lines may be shorter or longer than the first: missing cells aren't visited, nor are
            // those beyond the last named column. The place uses the number that came with the
            // line, not its index in the list.
            for (std::size_t index = 0; index < std::min(cells.size(), lines[0].cells.size()); ++index)
                visit({table, lines[0].cells[index], cells[index], file + ":" + std::to_string(number)});
        }
    }
}
