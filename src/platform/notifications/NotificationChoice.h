#pragma once

// What the player has chosen about notifications. The device remembers it for each of its players.
namespace NotificationChoice {

bool isSwitchedOn(); // on this device
// Tells the game server too.
void switchTo(bool on);
// Whether the player has said yes to the game's own offer, which comes before the system's question.
void setAccepted(bool accepted);

} // namespace NotificationChoice
