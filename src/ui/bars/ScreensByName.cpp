#include "ui/bars/ScreensByName.h"

#include "engine/object/ClassInfo.h"

#include <stdexcept>

using namespace engine;

Ref<StackableModal> makeScreen(std::string_view className, const std::vector<Value> &arguments) {
    const ClassInfo *screen = ClassInfo::find(className);
    if (const Method *make = screen ? screen->method("Make") : nullptr)
        return make->call(nullptr, arguments).object().as<StackableModal>();
    throw std::invalid_argument("no screen has registered a Make as " + std::string(className));
}
