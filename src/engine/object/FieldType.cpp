#include "engine/object/FieldType.h"

#include "engine/object/Resources.h"
#include "engine/object/Scene.h"
#include "engine/value/Unicode.h"

namespace engine {

namespace {

std::string_view trim(std::string_view text) {
    constexpr std::string_view blank = " \t\r\n";
    const std::size_t first = text.find_first_not_of(blank);
    return first == std::string_view::npos ? std::string_view()
                                           : text.substr(first, text.find_last_not_of(blank) - first + 1);
}

// "#shop.tapBuy(3)", "#music.setVolume($)" or "#dialog.close".
std::optional<Binding> readBinding(std::string_view text, FieldContext &context) {
    const std::size_t dot = text.find('.');
    if (!text.starts_with('#') || dot == std::string_view::npos)
        return std::nullopt;
    const Ref<SceneObject> object = context.object(text.substr(1, dot - 1));
    if (!object)
        return std::nullopt;

    std::string_view name = text.substr(dot + 1);
    Binding binding;
    if (const std::size_t open = name.find('('); open != std::string_view::npos && name.ends_with(')')) {
        const std::string_view argument = trim(name.substr(open + 1, name.size() - open - 2));
        name = trim(name.substr(0, open));
        binding.passesEvent = argument == "$";
        if (argument.starts_with('#'))
            binding.argument = Value(Ref<Object>(context.object(argument.substr(1))));
        else if (!binding.passesEvent && !argument.empty())
            binding.argument = argument;
    }
    for (std::size_t i = 0; i < object->componentCount(); ++i)
        if (const Ref<Component> component = object->componentAt(i))
            if (const Method *method = component->classInfo().method(name)) {
                binding.target = component;
                binding.method = method;
                return binding;
            }
    if (const Method *method = ClassInfo::of<SceneObject>().method(name)) {
        binding.target = object;
        binding.method = method;
        return binding;
    }
    return std::nullopt;
}

class SceneContext final : public FieldContext {
    Ref<SceneObject> object(std::string_view name) override { return Scene::find(name); }
    Ref<Object> asset(const ClassInfo &kind, std::string_view path) override { return Resources::load(kind, path); }
};

} // namespace

FieldContext &sceneContext() {
    static SceneContext context;
    return context;
}

std::vector<std::string_view> splitFieldText(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    while (!trim(text).empty()) {
        const std::size_t end = text.find(separator);
        parts.push_back(trim(text.substr(0, end)));
        if (end == std::string_view::npos)
            break;
        text.remove_prefix(end + 1);
    }
    return parts;
}

bool readNumbers(const Value &value, std::span<float> numbers) {
    if (value.isText()) {
        const auto parts = splitFieldText(value.text(), ' ');
        std::size_t count = 0;
        for (const std::string_view part : parts) {
            if (part.empty())
                continue;
            const auto number = convert::parseNumber(part);
            if (!number || count == numbers.size())
                return false;
            numbers[count++] = float(*number);
        }
        return count == numbers.size();
    }
    const ValueList list = value.list();
    if (list.size() < numbers.size())
        return false;
    for (std::size_t i = 0; i < numbers.size(); ++i)
        numbers[i] = float(list[i].number());
    return true;
}

Value writeNumbers(std::span<const float> numbers) {
    ValueList list;
    for (const float number : numbers)
        list.add(number);
    return list;
}

bool FieldType<bool>::read(const Value &value, FieldContext &, bool &out) {
    if (value.isText()) {
        const std::string text = unicode::lower(value.text());
        const bool yes = text == "true" || text == "1" || text == "yes";
        if (!yes && text != "false" && text != "0" && text != "no")
            return false;
        out = yes;
        return true;
    }
    out = value.kind() == Value::Kind::Bool ? value.flag() : value.number() != 0;
    return value.kind() == Value::Kind::Bool || value.isNumber();
}

bool FieldType<Colour>::read(const Value &value, FieldContext &, Colour &out) {
    if (const Colour *colour = value.as<Colour>()) {
        out = *colour;
        return true;
    }
    const auto colour = Colour::parse(value.text());
    if (colour)
        out = *colour;
    return colour.has_value();
}

bool readFields(Registered &object, const ValueMap &values, FieldContext &context) {
    const ClassInfo &kind = ClassInfo::of(object);
    bool fits = true;
    for (const auto &[key, value] : values) {
        if (std::string_view(key) == "class")
            continue;
        const Field *field = kind.field(key);
        fits = field && field->set(object, value, context) && fits;
    }
    object.fieldsWritten();
    return fits;
}

bool readBindings(const Value &value, FieldContext &context, std::vector<Binding> &out) {
    std::vector<Binding> bindings;
    for (const std::string_view part : splitFieldText(value.text(), ';')) {
        auto binding = readBinding(part, context);
        if (!binding)
            return false;
        bindings.push_back(std::move(*binding));
    }
    out = std::move(bindings);
    return true;
}

void Binding::call(const Value &event) const {
    if (!target.exists())
        return;
    const Value &passed = passesEvent ? event : argument;
    method->call(target.get(), {&passed, std::size_t(method->parameters > 0)});
}

} // namespace engine
