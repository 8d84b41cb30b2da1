// What the sources name between quotes and only look for when the game runs: assets, objects of templates, texts.
#include "engine/base/Log.h"
#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Texture.h"
#include "engine/motion/clips/AnimationStates.h"
#include "engine/object/Resources.h"
#include "engine/object/Template.h"
#include "engine/object/TextAsset.h"
#include "engine/value/Pattern.h"
#include "engine/value/Unicode.h"
#include "tools/checker/Checks.h"
#include "tools/checker/DataNames.h"
#include "tutorial/playback/TutorialScript.h"
#include "ui/sound/MusicPlayListDefinition.h"
#include "ui/sound/SoundPlayer.h"
#include "ui/text/Localization.h"

#include <algorithm>

using namespace engine;

namespace {

using Names = DataNames::Names;
using Token = SourceFile::Token;

// The paths of all assets in lower case, also with the folder of their kind in front.
Names assetPaths() {
    const std::pair<const ClassInfo *, const char *> kinds[] = {
        {&ClassInfo::of<Template>(), "templates/"},       {&ClassInfo::of<Sprite>(), "sprites/"},
        {&ClassInfo::of<Texture>(), "textures/"},         {&ClassInfo::of<Clip>(), "clips/"},
        {&ClassInfo::of<AudioClip>(), "sounds/"},         {&ClassInfo::of<AnimationStates>(), "controllers/"},
        {&ClassInfo::of<Material>(), "fonts/"},           {&ClassInfo::of<MusicPlayListDefinition>(), "playlists/"},
        {&ClassInfo::of<TutorialScript>(), "tutorials/"}, {&ClassInfo::of<TextAsset>(), "texts/"}};
    Names paths;
    for (const auto &[kind, folder] : kinds)
        for (const std::string &path : Resources::paths(*kind)) {
            // A sprite "coin" is entered as "coin" and as "sprites/coin". Since both are in lower
            // case, whoever looks a name up has to lower it too.
            paths.insert(unicode::lowerAscii(path));
            paths.insert(folder + unicode::lowerAscii(path));
        }
    return paths;
}

// The objects of all templates, each by its name and by the paths that lead to it from any object above it.
Names objectPaths() {
    Names paths;
    // The lambda gets itself as self, because it can't call itself by name. above holds all paths
    // that end at the parent, the bare name first. For "title" in "header" in "panel" they are
    // "header" and "panel/header", which gives "title", "header/title" and "panel/header/title".
    const auto enter = [&](const auto &self, const SceneObject &object, const std::vector<std::string> &above) -> void {
        std::vector<std::string> here = {std::string(object.name())};
        for (const std::string &path : above)
            here.push_back(path + "/" + here[0]);
        paths.insert(here.begin(), here.end());
        for (const SceneObject *child : object.rawChildren())
            self(self, *child, here);
    };
    // A template that doesn't load, or has no prototype, adds no objects and is passed over
    // without a message.
    for (const std::string &path : Resources::paths(ClassInfo::of<Template>()))
        if (const Ref<Template> authored = Template::load(path); authored && authored->prototype())
            enter(enter, *authored->prototype(), {});
    return paths;
}

// What game and tables call the tutorials.
Names tutorialNames() {
    Names names;
    forEachCell([&](const TableCell &cell) {
        if (cell.table == "tutorials" && (cell.column == "key_name" || cell.column == "asset_name"))
            names.insert(cell.text);
    });
    return names;
}

// Holds the sets of known names, which are costly to collect, and runs each text of a source
// through five checks. Each check decides by the form of the text, or by the call around it,
// whether the text concerns it; most of them stay silent in doubt.
class NameCheck {
public:
    void read(const SourceFile &file) const {
        const std::vector<Token> &tokens = file.tokens();
        // The checks get the index and not the token, since they look at the neighbours: back for
        // the call, ahead for a "+".
        for (std::size_t i = 0; i < tokens.size(); ++i)
            if (tokens[i].kind == Token::Text) {
                checkKey(file, i);
                checkPath(file, i);
                checkCall(file, i);
                checkState(file, i);
                checkTutorial(file, i);
            }
    }

private:
    // What takes a text as its first argument, such as `open<ModalGift>` in open<ModalGift>("…").
    struct Call {
        std::string_view function, kind; // empty for none
    };
    // Both parts are empty unless the text comes right after "(". For open<ModalGift>("…") the
    // token before the bracket is ">", so the loop walks back to "<" and takes the token in front
    // of it, "open", while i - 3 is "ModalGift". Without ">" the token before the bracket is the
    // function itself.
    static Call callOf(const SourceFile &file, std::size_t i) {
        const std::vector<Token> &tokens = file.tokens();
        if (i < 2 || !tokens[i - 1].is("("))
            return {};
        std::size_t function = i - 2;
        if (!tokens[function].is(">"))
            return {tokens[function].text, {}};
        while (function > 1 && !tokens[function].is("<"))
            --function;
        return {tokens[function - 1].text, tokens[i - 3].text};
    }

    // Whether the text is only the beginning of a name, as in "prize_" + number.
    static bool goesOn(const SourceFile &file, std::size_t i) {
        return i + 1 < file.tokens().size() && file.tokens()[i + 1].is("+");
    }

    // "Source.OKAY", wherever it stands, setKey("OKAY") and GetLocalized("club_full")
    static void checkKey(const SourceFile &file, std::size_t i) {
        // The last character must be a capital or a digit, so a beginning such as "Source.PRIZE_"
        // isn't taken for a whole key.
        static const Pattern complete("^Source\\.[A-Z0-9_]*[A-Z0-9]$");
        const std::string text(file.tokens()[i].text);
        const std::string_view function = callOf(file, i).function;
        if ((function != "setKey" && function != "GetLocalized" && !complete.matches(text)) || goesOn(file, i))
            return;
        // Only setKey takes a short key that has to be completed; GetLocalized and the texts that
        // begin with "Source." are looked up as they stand.
        if (const std::string key = function == "setKey" ? Localization::fullKey(text) : text;
            !Localization::shippedText(key))
            complain(file, i, "no file of gameserver/tables/localizations has the key " + key);
    }

    // "icons/coin" is an asset, "panel/title" an object below another. One that ends in "/" or "_" is the beginning of
    // such a path. Elsewhere than in the calls that need one, a text may have a "/" for other reasons.
    void checkPath(const SourceFile &file, std::size_t i) const {
        static const std::set<std::string_view> loaders{"open", "create", "load", "PlaySound", "child", "find"};
        // At least one "/" with something behind it is needed. Texts with dots or colons, and
        // those that end in "/", don't match and are left alone.
        static const Pattern form("^[A-Za-z]\\w*(/[\\w -]+)+$");
        const std::string text(file.tokens()[i].text), path = unicode::lowerAscii(text);
        // Assets are compared in lower case, but names of objects exactly. A text that is a file
        // or a folder of the resources is fine as well.
        if (!form.matches(text) || _assets.contains(path) || _objects.contains(text) ||
            !Resources::file(text).empty() || !Resources::filesBelow(text).empty())
            return;
        // A view into path, which must stay unchanged as long as top is used.
        const std::string_view top = std::string_view(path).substr(0, path.find('/'));
        // Outside the loaders a text is only suspected when its first part is a known folder or a
        // slip of one: "spirtes/coin" is told because "sprites" is close, while "yes/no" passes if
        // nothing is called like that.
        if (!loaders.contains(callOf(file, i).function) && !_folders.contains(top) &&
            DataNames::closest(top, _folders).empty())
            return;
        // All paths with the same beginning stand together in the set, and lower_bound finds the
        // first of them, so one look is enough. "cards/back_" is excused if there is a
        // "cards/back_red".
        if (const auto next = _assets.lower_bound(path); next != _assets.end() && next->starts_with(path))
            if (goesOn(file, i) || path.ends_with('_'))
                return;
        complain(file, i, "there is no asset or object " + text);
    }

    void checkCall(const SourceFile &file, std::size_t i) const {
        const std::string_view name = file.tokens()[i].text;
        const auto [called, kind] = callOf(file, i);
        const bool isPath = name.find('/') != name.npos; // it is checked wherever it stands
        // Only with a type in angle brackets; a plain open("…") may be about something else, such
        // as a file.
        const bool isDialog = !kind.empty() && (called == "open" || called == "create");
        // The first branch that fits decides, so the order counts. A dialog whose template has a
        // path, or is known, is tested for its component; one that is unknown and has no "/" falls
        // through to the message about a missing asset. Assets, objects and row sets must exist
        // exactly, whereas tables, settings and columns are only told when they are close to a
        // known name.
        if (isDialog && (isPath || _assets.contains(unicode::lowerAscii(name))))
            checkTemplate(file, i, kind);
        else if ((called == "child" || (called == "find" && !kind.empty())) && !isPath && !_objects.contains(name))
            complain(file, i, "no template has an object " + std::string(name));
        else if ((isDialog || called == "PlaySound" || (called == "load" && !kind.empty() && kind != "TextAsset")) &&
                 !isPath && !_assets.contains(unicode::lowerAscii(name)))
            complain(file, i, "there is no asset " + std::string(name));
        else if ((called == "getRowSet" || isRowSetOfPlayer(file, i)) && !_data.rowSets().contains(name))
            complain(file, i, "gameserver/objects.json has no row set " + std::string(name));
        else if (called == "Select")
            checkSlip(file, i, "table", _data.tables());
        else if (called.starts_with("setting"))
            checkSlip(file, i, "setting", _data.settings());
        else if (called.starts_with("get"))
            checkSlip(file, i, "column", _data.columns());
    }

    // (*Game::Me())["friends"]
    static bool isRowSetOfPlayer(const SourceFile &file, std::size_t i) {
        const std::vector<Token> &tokens = file.tokens();
        // Counted back from the text, the tokens are "[", ")", ")", "(" and "Me". The test of i
        // comes first, as it keeps the indices from going below zero.
        return i > 5 && tokens[i - 1].is("[") && tokens[i - 2].is(")") && tokens[i - 5].is("Me");
    }

    // "StateIdle", wherever it stands. A machine that isn't registered has its states in the same source.
    void checkState(const SourceFile &file, std::size_t i) const {
        static const Pattern form("^State[A-Z]\\w*$");
        const std::string name(file.tokens()[i].text);
        // An object may have a name of this form too, so names of objects are excused. The classes
        // asked are all that are registered, not just the one that the source belongs to.
        if (form.matches(name) && !goesOn(file, i) && !_objects.contains(name) &&
            std::ranges::none_of(ClassInfo::all(), [&](const ClassInfo *kind) { return kind->state(name); }) &&
            std::ranges::none_of(file.tokens(), [&](const Token &token) { return token.is(name); }))
            complain(file, i, "no class has a state " + name);
    }

    // PlayTutorial("tutorial_lobby"). Elsewhere such a text may also be a column or an event.
    void checkTutorial(const SourceFile &file, std::size_t i) const {
        static const std::set<std::string_view> players{"TutorialAvailable", "TutorialCreate", "PlayTutorial",
                                                        "GetTutorialAssetName"};
        const std::string_view name = file.tokens()[i].text;
        // An empty text is no mistake here, and one that goes on can't be looked up whole.
        if (players.contains(callOf(file, i).function) && !name.empty() && !goesOn(file, i)) {
            // Either name of a row will do, since _tutorials holds both the key_name and the
            // asset_name.
            if (!_tutorials.contains(name))
                complain(file, i, "no row of tutorials has the key_name " + std::string(name));
        } else if (name.starts_with("tutorial_")) {
            // "tutorial_loby" is told when there is a "tutorial_lobby"; a text that is close to no
            // tutorial passes.
            checkSlip(file, i, "tutorial", _tutorials);
        }
    }

    void checkTemplate(const SourceFile &file, std::size_t i, std::string_view kind) const {
        const ClassInfo *wanted = ClassInfo::find(kind);
        const Ref<Template> authored = Template::load(file.tokens()[i].text);
        // Without the class or the template there is nothing to compare. A path that leads nowhere
        // is the business of checkPath().
        if (!wanted || !authored || !authored->prototype())
            return;
        // The component must sit on the prototype itself; one on a child of it doesn't count.
        for (const Component *component : authored->prototype()->rawComponents())
            if (component->classInfo().is(*wanted))
                return;
        complain(file, i, "the template " + std::string(file.tokens()[i].text) + " has no <" + wanted->name() + "/>");
    }

    // Tables, settings and columns may be missing on purpose. A name that is almost another's is a slip.
    static void checkSlip(const SourceFile &file, std::size_t i, const std::string &what, const Names &known) {
        const std::string_view name = file.tokens()[i].text;
        if (known.contains(name))
            return;
        // Tables also get the test for a missing plural, which would be too eager for columns and
        // settings, where one name may well be the plural of another.
        const std::string_view meant =
            what == "table" ? DataNames::closestTable(name, known) : DataNames::closest(name, known);
        if (!meant.empty())
            complain(file, i, "there is no " + what + " " + std::string(name) + "; is it " + std::string(meant) + "?");
    }

    // With what the paths of assets and objects begin.
    Names tops() const {
        // In lower case, because checkPath() compares them with the beginning of a lowered path.
        // Names without a "/" have no folder and add nothing.
        Names tops;
        for (const Names *paths : {&_assets, &_objects})
            for (const std::string &path : *paths)
                if (const std::size_t end = path.find('/'); end != path.npos)
                    tops.insert(unicode::lowerAscii(path.substr(0, end)));
        return tops;
    }

    static void complain(const SourceFile &file, std::size_t i, const std::string &problem) {
        log::error(file.place(file.tokens()[i]) + ": " + problem);
    }

    // The names must have been collected before a NameCheck is made, as the pointer is followed at
    // once.
    const DataNames &_data = *dataNames();
    // The order matters: members are initialized as they are declared, and tops() reads _assets
    // and _objects, so _folders has to come after both.
    const Names _assets = assetPaths(), _objects = objectPaths(), _folders = tops(), _tutorials = tutorialNames();
};

} // namespace

// One NameCheck serves all sources, since making it loads every template and walks through the
// tables twice at most. Sources of the engine and of the game server are left out.
void checkNames(const std::vector<SourceFile> &sources) {
    const NameCheck check;
    for (const SourceFile &file : sources)
        if (!file.isIn("engine") && !file.isIn("gameserver"))
            check.read(file);
}
