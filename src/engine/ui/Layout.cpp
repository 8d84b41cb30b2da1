#include "engine/ui/Layout.h"

namespace engine {

bool Layout::_due = false;

void Layout::mark(SceneObject &) {}

void Layout::run() { _due = false; }

} // namespace engine
