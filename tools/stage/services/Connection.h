#pragma once

#include <string_view>

namespace stage {

// How the way to the game server is. All but the first two need the server inside the game.
enum class Connection { Good, Gone, Late, Silent, Failing, Refusing, Nonsense };

// By its name in small letters; throws a Failure if there is none.
Connection connectionNamed(std::string_view name);
void setConnection(Connection connection);
Connection connection();
// Puts the connection between the game and the server inside it, which must be serving already.
void connectTo(std::string_view host);

} // namespace stage
