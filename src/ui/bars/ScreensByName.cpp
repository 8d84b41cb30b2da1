#include "ui/bars/ScreensByName.h"

#include "engine/object/ClassInfo.h"

#include <stdexcept>

using namespace engine;

static const Method *findMake(std::string_view className, std::size_t arguments) {
    const ClassInfo *dialog = ClassInfo::find(className);
    if (!dialog)
        return nullptr;
    const auto fits = [&](const auto &method) {
        return method->name == "Make" && method->isStatic && method->parameters == arguments;
    };
    const auto found = std::ranges::find_if(dialog->methods(), fits);
    return found == dialog->methods().end() ? nullptr : found->get();
}

bool hasDialog(std::string_view className) {
    return ClassInfo::find(className);
}

Ref<MonoModal> makeDialog(std::string_view className, const std::vector<Value> &arguments) {
    Ref<MonoModal> dialog;
    if (const Method *make = findMake(className, arguments.size()))
        guarded([&] { dialog = make->call(nullptr, arguments).object().as<MonoModal>(); });
    return dialog;
}

Ref<StackableModal> makeScreen(std::string_view className, const std::vector<Value> &arguments) {
    if (!findMake(className, arguments.size()))
        throw std::invalid_argument("no screen has registered such a Make as " + std::string(className));
    return makeDialog(className, arguments).as<StackableModal>();
}
