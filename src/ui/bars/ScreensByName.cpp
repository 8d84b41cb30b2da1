#include "ui/bars/ScreensByName.h"

#include "core/creation/Creation.h"

using namespace engine;

Ref<StackableModal> makeScreen(std::string_view className, const std::vector<Value> &arguments) {
    const ClassInfo *screen = ClassInfo::find(className);
    if (const Method *make = screen ? screen->method("Make") : nullptr)
        return make->call(nullptr, arguments).object().as<StackableModal>();
    // Stand-in: until the lobby and every screen of the top bar are there.
    return Helpers::create<StackableModal>("modal/modalOpeningSoon")->make();
}
