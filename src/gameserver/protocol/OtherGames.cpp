/*
 * Builds one JSON object whose "products" maps the key of each row to what is shown of that game;
 * the description goes through the translation, while name, picture and link go out as the table
 * has them.
 */
#include "gameserver/protocol/OtherGames.h"

#include "engine/value/Json.h"
#include "gameserver/rules/Tables.h"

namespace gameserver {

using engine::Value;
using engine::ValueMap;

std::string otherGames(const Tables &tables, std::string_view language) {
    ValueMap products;
    for (const auto [id, game] : tables.privateRows("other_games"))
        products.set(game["key"].text(), ValueMap{{"name", game["name"]},
                                                  {"description", translated(game["description"], language)},
                                                  {"picture", game["picture"]},
                                                  {"link", game["link"]}});
    return engine::json::encode(ValueMap{{"products", products}});
}

} // namespace gameserver
