#pragma once

#include "contract/Clubs.h"
#include "contract/Rank.h"
#include "engine/object/Scene.h"

enum class Suit;

// The four stacks of club cards on the club's screen, for whatever flies cards there.
namespace ClubStacks {

inline constexpr glm::vec2 cardSize{150, 200};
inline constexpr glm::vec3 cardAngles{0, 0, -45};

// Whether a club card can be of that stack and rank.
inline bool isCard(std::int64_t stack, std::int64_t value) {
    return stack >= 1 && stack <= clubStacks && value >= Rank::Ace && value <= Rank::King;
}
inline Suit suitOf(int stack) {
    return Suit(stack - 1);
}
// Null while the screen isn't shown.
inline engine::Ref<engine::SceneObject> find(int stack) {
    return engine::Scene::find("stack" + std::to_string(stack));
}

} // namespace ClubStacks
