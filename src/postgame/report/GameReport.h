#pragma once

#include "server/requests/ServerRequest.h"

// Tells the game server how the game of the live play context has ended, from the counters of its components. Exactly
// one of these is sent for a game. Coins and points that are still flying aren't in it: see
// `LocalCoinManager::allLanded`.
namespace GameReport {

// `cardsRemaining` is the size of the draw pile before its cards were cashed out.
void sendWin(int cardsRemaining, ServerRequest::Callback callback);
void sendLoss(int pointsKept, ServerRequest::Callback callback);
void sendQuit();

} // namespace GameReport
