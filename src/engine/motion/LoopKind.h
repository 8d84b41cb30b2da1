#pragma once

namespace engine {

// How a tween or sequence goes round again: from its start, back the way it came, or on from where it ended.
enum class LoopKind : unsigned char { Restart, BackAndForth, AddUp };

} // namespace engine
