#pragma once

namespace engine {

class SceneObject;

// Keeps a list of a thousand cells as cheap as one of thirty: drawing and the search for taps pass over a cell of a
// long list, with all below it, while it lies more than a screen away from the screen.
namespace LongList {

bool is(const SceneObject &object); // a layout group with many children
bool isFarAway(const SceneObject &cell);

} // namespace LongList

} // namespace engine
