#pragma once

#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"

// The movements that all cards share, wherever they lie.
namespace CardMotion {

// Narrows the card to its edge while it rises a little, calls `atEdge`, and widens it again.
engine::Sequence turnOver(const engine::Movable &card, float seconds, engine::Owner owner,
                          std::function<void()> atEdge);

// Shakes an upright card for a second. It is knocked aside at once, so that a tap is answered in its own frame.
engine::Sequence shake(const engine::Movable &card);
engine::Tween straighten(const engine::Movable &card);

// Turns it by so many whole turns and on until it is upright, at an even pace.
engine::Tween whirl(const engine::Movable &card, int turns, float seconds);

} // namespace CardMotion
