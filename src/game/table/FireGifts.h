#pragma once

#include <memory>
#include <vector>

class MarrowenML;

// Splits the fire mode's payout into gifts of one token each, for that many cards (and never for fewer than ten). Gems,
// coins and tournament points are shared out over the cards that the other tokens leave; those stay whole and come
// first. The payout itself is left as it is.
std::vector<std::shared_ptr<MarrowenML>> splitIntoGifts(MarrowenML &payout, int cardCount);
