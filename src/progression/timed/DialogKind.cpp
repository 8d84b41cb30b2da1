/*
 * Opens a dialog from a class name held as data: it looks the class up, picks its static "Make" by
 * the number of arguments, and calls it.
 */
#include "progression/timed/DialogKind.h"

#include "engine/object/ClassInfo.h"
#include "ui/modals/MonoModal.h"

using namespace engine;

Ref<MonoModal> DialogKind::Make(std::string_view name, const std::vector<Value> &arguments) {
    Ref<MonoModal> dialog;
    if (const ClassInfo *kind = ClassInfo::find(name))
        for (const auto &method : kind->methods())
            if (method->name == "Make" && method->isStatic && method->parameters == arguments.size()) {
                guarded([&] { dialog = method->call(nullptr, arguments).object().as<MonoModal>(); });
                break;
            }
    return dialog;
}
