#pragma once

#include "engine/value/Value.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class MarrowenML;
class MarrowenMLLeaf;
class MarrowenMLNode;
class ServerRequest;

// Expressions from what the game has at hand, and how their tokens are shown.
namespace Helpers {

// From a list of tokens, one token, or a text; an expression as it is; none for anything else.
std::shared_ptr<MarrowenMLNode> GetMML(const engine::Value &value, int funcLevel = 1);
// The tokens that count; of a single token itself, and of null none.
std::vector<std::shared_ptr<MarrowenML>> TokensOf(const std::shared_ptr<MarrowenML> &ml);
// The first of them; null when there is none.
std::shared_ptr<MarrowenMLLeaf> FirstToken(const std::shared_ptr<MarrowenML> &ml);
// Only the tokens that are meant to be seen.
std::shared_ptr<MarrowenMLNode> MMlHuman(const std::shared_ptr<MarrowenML> &ml);
// What an answer grants; an empty expression without such an entry.
std::shared_ptr<MarrowenMLNode> ServerRequestPayout(const ServerRequest &request, std::string_view key);

// Of the token itself, or else of the game table's row that it is about. Empty when neither has one.
std::string GetSprite(const MarrowenMLLeaf &token);
std::string GetName(const MarrowenMLLeaf &token, bool plural = false);

// The value that a table has under a name.
engine::Value NamingService(std::string_view name, std::string_view table);

} // namespace Helpers
