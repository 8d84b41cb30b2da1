/*
 * Describes a class by making an instance of it and reading each field back, so the defaults shown
 * are what new objects really hold. The sheet then climbs from the class to its bases, and a base
 * that adds no lines gets no heading. Where no instance can be made, fields are listed without
 * defaults.
 */
#include "tools/checker/ClassSheet.h"

#include "engine/object/FieldType.h"
#include "engine/object/SceneObject.h"

using namespace engine;

namespace {

// Empty for what is empty at first, or has no short text.
std::string defaultOf(const Field &field, const Registered &fresh) {
    const Value value = field.get(fresh);
    if (value.kind() == Value::Kind::Bool)
        return value.flag() ? "true" : "false";
    const bool isEvent = field.description.starts_with("Event ");
    const bool isEmpty = (value.isList() && value.list().empty()) || value.isMap();
    return isEvent || isEmpty ? "" : convert::toText(value);
}

std::string lineOf(const Field &field, const Registered *fresh) {
    std::string line = "    " + field.name;
    // Keeps the forms in one column at 28 characters, with at least two spaces before them: a name
    // of 10 letters is padded from 14 to 28, one of 30 from 34 to 36.
    line.resize(std::max<std::size_t>(line.size() + 2, 28), ' ');
    line += field.form();
    if (field.isRequired())
        line += "; required";
    if (const std::string preset = fresh ? defaultOf(field, *fresh) : ""; !preset.empty())
        line += "; at first " + preset;
    return line + '\n';
}

} // namespace

std::string classSheet(const ClassInfo &kind) {
    const std::unique_ptr<Registered> made(kind.make());
    // A component's properties may read its object.
    const Ref<SceneObject> holder = SceneObject::makePrototype("sheet");
    const Registered *const fresh = dynamic_cast<Component *>(made.get()) ? holder->add(kind).get() : made.get();
    std::string sheet = kind.name() + (fresh ? "\n" : " (abstract)\n");
    for (const ClassInfo *each = &kind; each; each = each->base()) {
        std::string members;
        for (const auto &field : each->fields())
            if (!field->isStatic)
                members += lineOf(*field, fresh);
        for (const auto &method : each->methods())
            members += "    " + method->description + '\n';
        if (each != &kind && !members.empty())
            sheet += "  from " + each->name() + '\n';
        sheet += members;
    }
    // For a component, `fresh` points into the holder, so this has to stay behind the last read of
    // a default.
    holder->destroy();
    return sheet;
}
