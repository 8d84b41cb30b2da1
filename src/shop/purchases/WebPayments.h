#pragma once

#include "engine/base/Owner.h"
#include "engine/value/ValueMap.h"

#include <functional>

// The social network's payment dialog, for the web build; it pays at the `Checkout`. The dialog gives its result once
// and never again. So this also tells the game server of each payment by itself, until the server has accepted it.
namespace WebPayments {

inline constexpr int cancelled = 1, declined = 2; // error codes

// Tells the server what was paid in earlier runs, and from now on what is paid late.
void Start();
// One of that row of "iaps". The result has "error_code", or a "status": "completed" or "initiated".
void Pay(int typeId, engine::Owner owner, std::function<void(const engine::ValueMap &result)> answer);
// The server has granted that payment. Until then `Pay` answers with it again, and charges nothing.
void Confirm(const engine::ValueMap &result);
// What the server takes as proof of that result.
std::string Proof(const engine::ValueMap &result);

} // namespace WebPayments
