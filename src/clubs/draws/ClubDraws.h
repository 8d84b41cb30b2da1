#pragma once

#include <memory>
#include <string>
#include <vector>

class MarrowenRow;

// The club cards that the player holds and may draw, and those that club mates have drawn for the player.
namespace ClubDraws {

std::shared_ptr<MarrowenRow> row(); // of "currencies"
int held();

struct FriendlyDraw {
    int stack;
    int value;
    std::string userId; // who drew it
};
// Those that the club's screen has yet to replay, in their order.
std::vector<FriendlyDraw> friendly();

} // namespace ClubDraws
