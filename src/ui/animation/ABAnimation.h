#pragma once

#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"
#include "ui/canvas/ScreenPosition.h"

namespace engine {
class Template;
}

// Flies things from A to B: a coin to its counter, a card to its slot. Each kind of flight adds its steps to the
// caller's sequence and gives that back, so that more steps and a callback can follow:
//
//     Anim_ArcUp(Sequence::make(), card, slot, 0.5f).onComplete(this, [this] { turnOver(); });
//     Burst_Sprite(Sequence::make(), Anim_BurstSuck, "icons/coin", chest, "coinCounter", 10, 1, 0.1f);
//
// A destination is read once, when the flight is built, and again only when the window changes its shape meanwhile;
// lengths are pixels. Not every kind takes exactly its duration: the others say how much of it, as D.
namespace ABAnimation {

using Sequence = engine::Sequence;
using Piece = engine::Ref<engine::SceneObject>;
using Flight = Sequence(Sequence s, const engine::Movable &t, const ScreenPosition &destination, float duration);

// --- The kinds of flight ---

Flight Anim_SimpleMove; // straight; 0.33 D
Flight Anim_ArcUp;      // first up or down, then across
Flight Anim_ArcDown;    // first across, then up or down
Flight Anim_TossUp;     // the same, with a sharper bend
Flight Anim_CurveUp;    // evenly across, slowing in height
Flight Anim_TossArcUp;  // over a peak above the destination, fading on the way down
Flight Anim_SlideFade;  // straight, growing, and faded after a third of the way

Flight Anim_LiftMovePlace; // grows, moves, shrinks away; 0.76 D
Flight Anim_BurstSuck;     // scatters, then is sucked in, and has shrunk away after 0.76 D
Flight Anim_BurstSuckFade; // the same, fading; 1.43 D
Flight Anim_BurstFade;     // scatters and fades, and never flies to the destination; 1.1 D

Flight Anim_PopFly;        // swells and tilts, then darts off; 0.99 D
Flight Anim_PopFly3D;      // small and whirling, then darts off; 0.99 D
Flight Anim_PopFly3D_Mild; // small, two turns, then straight
Flight Anim_FountainFly3D; // whirls and bounces, then shrinks into the destination; 1.3 D

// For a flight of one's own: straight, or along one axis.
engine::Tween Fly(const engine::Movable &t, const ScreenPosition &destination, float duration);
engine::Tween FlyX(const engine::Movable &t, const ScreenPosition &destination, float duration);
engine::Tween FlyY(const engine::Movable &t, const ScreenPosition &destination, float duration);

// --- Many pieces, one after another ---

using OnDestroy = std::function<void(const Piece &)>;

// Makes that many pieces at `from`, hidden until their turn, and flies one every `interval` seconds while it grows or
// shrinks to `toScale`. The burst begins together with the step added last. At the end of its flight a piece is handed
// to `onDestroy`, or else destroyed. Those of a sequence that is killed are destroyed.
Sequence Burst(Sequence s, const std::function<Flight> &animationMethod, const std::function<Piece()> &artGenerator,
               const ScreenPosition &from, const ScreenPosition &to, int amount, float duration, float interval,
               float toScale = 1, const OnDestroy &onDestroy = {});
Sequence Burst_Sprite(Sequence s, const std::function<Flight> &animationMethod, const engine::Value &sprite,
                      const ScreenPosition &from, const ScreenPosition &to, int amount, float duration, float interval,
                      float toScale = 1, const OnDestroy &onDestroy = {});
Sequence Burst_Model(Sequence s, const std::function<Flight> &animationMethod, const std::string &modelPath,
                     const ScreenPosition &from, const ScreenPosition &to, int amount, float duration, float interval,
                     float toScale = 1, const OnDestroy &onDestroy = {});

// Puts the piece there and hides it. The new sequence shows it with its first step.
Sequence SetUpArt(const Piece &piece, const ScreenPosition &from);
// A picture of 100 by 100 in front of everything, from a sprite or a content (see Content.h). It is invisible for as
// long as it has no picture.
Piece SpriteMaker(const engine::Value &sprite);
// A template in front of everything; null when there is no such template.
Piece ModelMaker(const std::string &modelPath);

// --- Objects that one screen hands to the next, by name ---

// An entry outlives its object and scene loads: test what `PGet` gives.
void PRegister(const std::string &name, const Piece &object);
Piece PGet(const std::string &name);
bool PExists(const std::string &name);
void PDeregister(const std::string &name); // the object stays
void PDestroy(const std::string &name);
Piece PGetOrCreate(const std::string &name, const engine::Ref<engine::Template> &source);

} // namespace ABAnimation
