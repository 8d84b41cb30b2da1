/*
 * Turns loose values into expressions, picks tokens out of them, and finds the sprite and name to
 * show for a token. Sprites and names come from the token's own data first, and otherwise from a
 * row of the table that it names. Where no table or row is found, the result is an empty text or
 * value.
 */
#include "data/markup/Expressions.h"

#include "data/markup/tokens/MarrowenMLLeaf.h"
#include "data/tables/TypeSelect.h"
#include "data/tables/ValueLookup.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "server/requests/ServerRequest.h"

using namespace engine;

namespace {

// The row of a game table that the token is about.
std::shared_ptr<TypeRow> typeRowOf(const ValueMap &token) {
    const std::string table = convert::toText(token["rowSet"]);
    // `typeRow` goes before `rowKey` when a token has both. Without a bar, `find` below gives
    // npos, and the minimum with the size leaves the id whole.
    std::string id = convert::toText(token.has("typeRow") ? token["typeRow"] : token["rowKey"]);
    // These are kept for each event: "12|3" is the item 12.
    if (table == "club_collection_items" || table == "collection_items")
        id.resize(std::min(id.find('|'), id.size()));
    const auto rows = TypeSelect::Select(table);
    return rows ? rows->row(id) : nullptr;
}

std::string ownText(const Value &entry) {
    if (!entry.isMap())
        return convert::toText(entry);
    return std::string(ValueLookup::Lookup(entry).text());
}

// A single token gets an expression around it.
MarrowenML::Node asNode(const MarrowenML::ML &ml) {
    // Null stays null, and an expression is handed back itself, so merging into the result changes
    // the original.
    auto node = std::dynamic_pointer_cast<MarrowenMLNode>(ml);
    if (ml && !node) {
        node = MarrowenML::Make("[]");
        node->merge(ml);
    }
    return node;
}

} // namespace

// `funcLevel` matters only where a new expression is made; one that exists already keeps its own
// level.
std::shared_ptr<MarrowenMLNode> Helpers::GetMML(const Value &value, int funcLevel) {
    if (const auto *expression = value.as<MarrowenML::Node>())
        return *expression;
    if (const auto *expression = value.as<MarrowenML::ML>())
        return asNode(*expression);
    if (value.isMap())
        return MarrowenML::Make(ValueList{value}, funcLevel);
    return value.isList() || value.isText() ? MarrowenML::Make(value, funcLevel) : nullptr;
}

std::vector<MarrowenML::ML> Helpers::TokensOf(const MarrowenML::ML &ml) {
    // A single token is returned without asking whether it is active, whereas a MarrowenMLNode
    // leaves its inactive tokens out.
    if (std::dynamic_pointer_cast<MarrowenMLLeaf>(ml))
        return {ml};
    return ml ? ml->tokens() : std::vector<MarrowenML::ML>();
}

std::shared_ptr<MarrowenMLLeaf> Helpers::FirstToken(const MarrowenML::ML &ml) {
    const auto tokens = TokensOf(ml);
    // Also null when the first token is no leaf: later ones are not tried.
    return tokens.empty() ? nullptr : std::dynamic_pointer_cast<MarrowenMLLeaf>(tokens[0]);
}

std::shared_ptr<MarrowenMLNode> Helpers::MMlHuman(const std::shared_ptr<MarrowenML> &ml) {
    // Merging copies the leaves, so the result can be changed without touching `ml`. Similar
    // tokens add up, so it may hold fewer than were seen.
    auto seen = MarrowenML::Make("[]");
    for (const auto &token : TokensOf(ml)) {
        const auto leaf = std::dynamic_pointer_cast<MarrowenMLLeaf>(token);
        // Only a `display` of 0 hides a token; one without that entry is shown.
        if (!leaf || !leaf->data().has("display") || convert::toInt32(leaf->data()["display"]) != 0)
            seen->merge(token);
    }
    return seen;
}

std::shared_ptr<MarrowenMLNode> Helpers::ServerRequestPayout(const ServerRequest &request, std::string_view key) {
    const Value payout = request.parsed()[key];
    return MarrowenML::Make(payout.isNone() ? "[]" : json::encode(payout));
}

std::string Helpers::GetSprite(const MarrowenMLLeaf &token) {
    // An entry of its own wins even if its text is empty, and the table is then not asked.
    if (token.data().has("sprite"))
        return ownText(token.data()["sprite"]);
    const auto type = typeRowOf(token.data());
    return type ? type->getString("sprite") : std::string();
}

std::string Helpers::GetName(const MarrowenMLLeaf &token, bool plural) {
    if (token.data().has("name"))
        return ownText(token.data()["name"]);
    const auto type = typeRowOf(token.data());
    if (!type)
        return {};
    return type->getString(plural && type->hasColumn("name_plural") ? "name_plural" : "name");
}

Value Helpers::NamingService(std::string_view name, std::string_view table) {
    const auto rows = TypeSelect::Select(table);
    // When several rows bear the name, the first in the table's order counts.
    const auto row = rows ? rows->where("name", "=", name)->first() : nullptr;
    return row ? row->getRaw("value") : Value();
}
