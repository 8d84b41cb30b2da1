#pragma once

// A level's rule for drawing: what the player must use before the draw pile gives another card.
enum class RuleSet {
    Default,           // nothing
    ForcePlayable,     // a table card that fits
    ForcePocket,       // a pocket card that leads to one
    ForceWild,         // every wild card that the player owns
    ForcePlayOrPocket, // the first two
    ForcePlay,         // all three; and a table card that fits goes before wild and pocket cards too
};
