#pragma once

#include <memory>

class MarrowenRow;

// The club cards that the player holds and may draw.
namespace ClubDraws {

std::shared_ptr<MarrowenRow> row(); // of "currencies"
int held();

} // namespace ClubDraws
