// Holds texts and buttons to docs/words.md.
#include "engine/base/Static.h"
#include "engine/draw/Image.h"
#include "engine/object/Resources.h"
#include "engine/text/Font.h"
#include "engine/text/Text.h"
#include "engine/value/Pattern.h"
#include "tools/checker/Checks.h"
#include "ui/animation/AnimButton.h"
#include "ui/text/Localization.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <map>
#include <set>

using namespace engine;

namespace {

// --- Capitals of English titles and names ---

// What is said or asked is a sentence, however large it is written.
std::string asTitle(std::string text) {
    static const Pattern sentence(R"([!?:.…]$)");
    // Finds a small a to z after a space, an opening bracket or an opening quote, unless one of
    // the listed words starts there: "Queen of hearts" becomes "Queen of Hearts". The \b makes the
    // exception hold for whole words, so "the" stays small and "theme" doesn't. The first letter
    // of the text has nothing before it and is left as it is.
    static const Pattern small(R"((?<=[\s(“])(?!(?:an?|and|as|at|but|by|for|from|in|of|on|or|the|to|with)\b)[a-z])");
    // The search runs on a copy while the loop writes into text. Each capital replaces one byte by
    // one byte, so the positions found stay right.
    if (!sentence.matches(text))
        for (const Pattern::Match &match : small.findAll(std::string(text)))
            text[match.position] = char(std::toupper(text[match.position]));
    return text;
}

// Tables whose rows are things with a name. Those of levels are for the staff, and some missions have none.
constexpr std::array namedThings = {"achievement_groups",
                                    "achievements",
                                    "alliance_ranks",
                                    "card_backs",
                                    "club_collection_items",
                                    "club_collections",
                                    "collection_items",
                                    "collections",
                                    "currencies",
                                    "event_themes",
                                    "iaps",
                                    "power_ups",
                                    "sale_package_themes",
                                    "shop_categories",
                                    "shop_items"};

// Columns are compared whole, so "name.de" is no name here and the rule for capitals touches
// English alone.
bool isName(const TableCell &cell) {
    return std::ranges::count(namedThings, cell.table) > 0 &&
           (cell.column == "name" || cell.column == "name_plural" || cell.column == "event_title");
}

// --- Words and numbers ---

struct Variant {
    std::string language; // the ending of its column; none in English
    Pattern pattern;
    // Only shown in the complaint, as the right spelling or as a sample of it; nothing is
    // replaced.
    std::string instead;
};

const std::vector<Variant> &variants() {
    // Each entry is tried by itself, so a cell can earn several complaints. A language without
    // entries passes. The class [\d}] also catches a number that is put in later, as in "{0} %".
    // English wants no space before the percent sign, German and Spanish want one. Five digits in
    // a row need a separator, while 1234 passes; the German entry also rejects 12,345 and the
    // Spanish one 12.345.
    static const std::vector<Variant> all = {
        {"", Pattern("power-up", Pattern::Letters::AnyCase), "power up"},
        {"", Pattern(R"(\b(common|rare|epic) packs?\b)", Pattern::Letters::AnyCase), "power up"},
        {"", Pattern(R"(neighbour)", Pattern::Letters::AnyCase), "neighbor"},
        {"", Pattern(R"(colour)", Pattern::Letters::AnyCase), "color"},
        {"", Pattern(R"(favourite)", Pattern::Letters::AnyCase), "favorite"},
        {"", Pattern(R"(\btowards\b)", Pattern::Letters::AnyCase), "toward"},
        {"", Pattern(R"([\d}] %)"), "5%"},
        {"de", Pattern(R"([\d}]%)"), "5 %"},
        {"es", Pattern(R"([\d}]%)"), "5 %"},
        {"", Pattern(R"(\b\d{5,}\b)"), "12,345"},
        {"de", Pattern(R"(\b\d{5,}\b|\d,\d{3}\b)"), "12.345"},
        {"es", Pattern(R"(\b\d{5,}\b|\d\.\d{3}\b)"), "12,345"},
    };
    return all;
}

// --- Buttons ---

struct Look {
    std::string sprite;
    std::string file; // of the first template that has such a button
};
// Lasts from one call of checkButtonLook to the next. The first button with certain words sets the
// sprite for all later ones, so the order of the templates decides which of two gets the
// complaint.
Static<std::map<std::string, Look>> looks; // by the English words

} // namespace

// The handwritten face is for titles and buttons alone, and buttons have a material of their own.
void checkTitle(const AuthoredComponent &authored) {
    const Text *text = castComponent<Text>(authored.component());
    // May be null. Then no text is excused as a button's, and every keyed text in the display font
    // is held to the rule for titles.
    const Ref<Material> ofButtons = Resources::load<Material>("button");
    if (!text || text->key().empty() || text->font() != Font::named("display") ||
        (ofButtons && text->material() == ofButtons))
        return;
    // Null when no text is shipped for the key; such a title is passed over.
    const std::string *words = Localization::shippedText(Localization::fullKey(text->key()));
    if (words && asTitle(*words) != *words)
        authored.complain("text", "\"" + *words + "\" is a title; write \"" + asTitle(*words) + "\"");
}

// Compares the sprites of buttons that bear the same words. The text has to be a direct child of
// the object with the AnimButton and the Image. Each step below yields null or an empty name when
// something is missing, and a single test then sorts out all these cases.
void checkButtonLook(const AuthoredComponent &authored) {
    const Text *text = castComponent<Text>(authored.component());
    const Ref<SceneObject> button = text && !text->key().empty() ? text->object().parent() : nullptr;
    const std::string *words = button ? Localization::shippedText(Localization::fullKey(text->key())) : nullptr;
    const Ref<Image> image = button && button->component<AnimButton>() ? button->component<Image>() : nullptr;
    const std::string look = image && image->sprite() ? image->sprite()->name : "";
    if (!words || !look.starts_with("button") || look == "buttonDisabled")
        return;
    // Adds the look only if the words are new, and returns the stored one either way. A first
    // button is thus compared with itself and passes.
    const Look &other = looks->try_emplace(*words, Look{look, authored.templateFile()}).first->second;
    if (look != other.sprite)
        authored.complain("text", "\"" + *words + "\" stands on " + look + " here, and on " + other.sprite + " in " +
                                      other.file + "; one word has one colour");
}

void checkWordsOfTables() {
    // Cuts the row off the place and the language off the column: "shop_items.tsv:12" with
    // "name.de" gives "shop_items.tsv name", the same as for the English cell.
    const auto columnOf = [](const TableCell &cell) { // with its file
        return cell.place.substr(0, cell.place.rfind(':')) + " " + cell.column.substr(0, cell.column.find('.'));
    };
    // This needs a pass of its own: the English cell of a row may be visited before any translated
    // one shows that its column counts.
    std::set<std::string> translated;
    forEachCell([&](const TableCell &cell) {
        if (cell.column.find('.') != std::string::npos)
            translated.insert(columnOf(cell));
    });
    forEachCell([&](const TableCell &cell) {
        if (!translated.contains(columnOf(cell)))
            return;
        // What follows the first dot is the language; without a dot it is empty, which picks the
        // English variants.
        const std::size_t dot = cell.column.find('.');
        const std::string language = dot == std::string::npos ? "" : cell.column.substr(dot + 1);
        for (const Variant &variant : variants())
            if (const auto match = language == variant.language ? variant.pattern.find(cell.text) : std::nullopt)
                cell.complain("\"" + std::string(match->text) + "\" is written \"" + variant.instead + "\"");
        if (isName(cell) && asTitle(cell.text) != cell.text)
            cell.complain("\"" + cell.text + "\" is a name; write \"" + asTitle(cell.text) + "\"");
    });
}
