#include "engine/object/Resources.h"

namespace engine {

Ref<Object> Resources::load(const ClassInfo &, std::string_view) { return nullptr; }

} // namespace engine
