#pragma once

#include "server/requests/ServerRequest.h"

// What the player has chosen about notifications. The device remembers it for each of its players.
namespace NotificationChoice {

bool isSwitchedOn(); // on this device
// Once the game server has agreed.
void switchTo(bool on, ServerRequest::Callback answered = nullptr);
// Tells the push service whether it may send: only to a player who has accepted the terms, and hasn't opted out.
void passConsent();
// Whether the player has said yes to the game's own offer, which comes before the system's question.
void setAccepted(bool accepted);

} // namespace NotificationChoice
