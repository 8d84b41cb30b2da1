/*
 * Turns authored texts and loose values into field contents, references and event bindings.
 * readFields looks up each key in the object's class and leaves the conversion to the field;
 * readBindings cuts a text into listeners and ties each to a method. Names with a # and asset
 * paths are resolved by the FieldContext, which also hears the reasons for a refusal and says
 * whether reading is strict. Failure comes back as false or as an empty optional, and
 * Binding::call later uses what readBinding stored.
 */
#include "engine/object/FieldType.h"

#include "engine/object/Resources.h"
#include "engine/object/Scene.h"
#include "engine/value/Unicode.h"

namespace engine {

namespace {

std::string_view trim(std::string_view text) {
    constexpr std::string_view blank = " \t\r\n";
    const std::size_t first = text.find_first_not_of(blank);
    // For a text of blanks alone `first` is npos, and substr would throw.
    return first == std::string_view::npos ? std::string_view()
                                           : text.substr(first, text.find_last_not_of(blank) - first + 1);
}

// The method of the first component that has it, or else the object's own.
bool findMethod(const Ref<SceneObject> &object, std::string_view name, Binding &binding) {
    for (Component *component : object->rawComponents())
        if ((binding.method = component->classInfo().method(name))) {
            binding.target = component;
            return true;
        }
    binding.target = object;
    binding.method = ClassInfo::of<SceneObject>().method(name);
    return binding.method;
}

// Needs binding.method from findMethod. An empty text suits only a method without parameters;
// otherwise the text is the event's value or one fixed argument.
bool readArgument(std::string_view text, FieldContext &context, const std::optional<Value> &event, Binding &binding) {
    const Method &method = *binding.method;
    if (text.empty())
        return method.parameters == 0 || context.refuse(method.description + " needs an argument");
    if (text == "$") {
        if (!event)
            return context.refuse("this event has no value for $");
        binding.passesEvent = true;
        // Whether a text can be converted is only known when it comes.
        if ((event->isText() && method.parameters == 1) || method.accepts({&*event, 1}, context))
            return true;
        return context.refuse(method.description + " doesn't take the value of this event");
    }
    binding.argument = text;
    // A # can begin a colour as well as an object's name, and the colour wins: what Colour::parse
    // can read stays a text.
    if (text.starts_with('#') && !Colour::parse(text)) {
        const Ref<Object> object = context.object(text.substr(1));
        if (!object)
            return false;
        binding.argument = Value(object);
    }
    return method.accepts({&binding.argument, 1}, context) ||
           context.refuse(method.description + " doesn't take " + std::string(text));
}

// "#shop.tapBuy(3)", "#music.setVolume($)" or "#dialog.close".
bool readBinding(std::string_view text, FieldContext &context, const std::optional<Value> &event, Binding &binding) {
    // In "#shop.tapBuy(3)" the first dot is at 5, so the object is "shop" and the rest
    // "tapBuy(3)". There the bracket opens at 6 of 9 characters, which leaves 9 - 6 - 2 = 1
    // character, "3", as the argument.
    const std::size_t dot = text.find('.');
    if (!text.starts_with('#') || dot == std::string_view::npos)
        return false;
    const Ref<SceneObject> object = context.object(text.substr(1, dot - 1));
    if (!object)
        return false;

    std::string_view name = text.substr(dot + 1);
    std::string_view argument;
    if (const std::size_t open = name.find('('); open != std::string_view::npos && name.ends_with(')')) {
        argument = trim(name.substr(open + 1, name.size() - open - 2));
        name = trim(name.substr(0, open));
    }
    if (!findMethod(object, name, binding))
        return context.refuse(std::string(text.substr(0, dot)) + " has no method " + std::string(name));
    return readArgument(argument, context, event, binding);
}

// Leaves `out` alone when the number is beyond a float's range, where the conversion would be
// undefined.
bool toFloat(double number, float &out) {
    if (std::abs(number) > std::numeric_limits<float>::max())
        return false;
    out = float(number);
    return true;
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

// Empty parts between separators are kept, but blanks at the end add none: "a;;b; " gives "a", ""
// and "b". The parts are views, so the text must outlive them.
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

// A text must hold exactly as many numbers as are wanted, while a list may hold more. Numbers are
// written as they are read, so after a failure the first ones may already have changed.
bool readNumbers(const Value &value, std::span<float> numbers) {
    if (value.isText()) {
        const auto parts = splitFieldText(value.text(), ' ');
        std::size_t count = 0;
        for (const std::string_view part : parts) {
            if (part.empty())
                continue;
            const auto number = convert::parseNumber(part);
            // The count is checked before it serves as an index, so a surplus number ends the
            // reading instead of writing past the span.
            if (!number || count == numbers.size() || !toFloat(*number, numbers[count++]))
                return false;
        }
        return count == numbers.size();
    }
    const ValueList list = value.list();
    if (list.size() < numbers.size())
        return false;
    for (std::size_t i = 0; i < numbers.size(); ++i)
        if (!toFloat(list[i].number(), numbers[i]))
            return false;
    return true;
}

Value writeNumbers(std::span<const float> numbers) {
    ValueList list;
    for (const float number : numbers)
        list.add(number);
    return list;
}

// Names "Left", "" and "TopRight" give "one of left, topRight".
std::string formOfEnumeration(std::span<const std::string_view> names) {
    std::string list;
    for (const std::string_view name : names)
        if (!name.empty())
            list += (list.empty() ? "" : ", ") + unicode::lowerAscii(name.substr(0, 1)) + std::string(name.substr(1));
    return "one of " + list;
}

std::string formOfReference(const ClassInfo &kind) {
    if (&kind == &ClassInfo::of<SceneObject>())
        return "an #object";
    // A kind that doesn't derive from Object is no asset either: it is looked for among an
    // object's components.
    const bool isAsset = kind.is(ClassInfo::of<Object>()) && !kind.is(ClassInfo::of<Component>());
    return isAsset ? "the path of a " + kind.name() : "an #object with a " + kind.name();
}

std::optional<Referred> readReference(const Value &value, FieldContext &context, const ClassInfo &kind,
                                      void *(*cast)(Object &), ComponentCast *componentCast) {
    // An empty Referred is a success that clears the reference; nullopt means that the value
    // couldn't be read.
    if (value.isNone() || (value.isText() && value.text().empty()))
        return Referred();
    const std::string text(value.text());
    Ref<Object> found = value.object();
    if (value.isText())
        found = text.starts_with('#') ? Ref<Object>(context.object(text.substr(1))) : context.asset(kind, text);
    if (!found)
        return std::nullopt;
    // With a componentCast, a scene object stands for its first component that can be cast, and
    // the handle is that component's. Whatever else was found goes through the plain cast.
    if (const Ref<SceneObject> object = componentCast ? found.as<SceneObject>() : nullptr) {
        for (Component *component : object->rawComponents())
            if (void *const place = (*componentCast)(*component))
                return Referred{place, component->handle()};
    } else if (void *const place = cast(*found)) {
        return Referred{place, found.handle()};
    }
    context.refuse("it has no " + kind.name());
    return std::nullopt;
}

// Case doesn't matter. Strict reading takes only "true" and "false" as texts; otherwise 1, 0, yes
// and no will do. For other values `out` is written before the kind is checked, so it counts only
// when the result is true.
bool FieldType<bool>::read(const Value &value, FieldContext &context, bool &out) {
    if (value.isText()) {
        const std::string text = unicode::lower(value.text());
        if (context.isStrict() && text != "true" && text != "false")
            return false;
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

// A value that doesn't fit doesn't end the loop, so one pass reports all misfits. The "class" key
// is passed over because it would be refused as an unknown field. fieldsWritten is called even
// when something didn't fit.
bool readFields(Registered &object, const ValueMap &values, FieldContext &context) {
    const ClassInfo &kind = ClassInfo::of(object);
    bool fits = true;
    for (const auto &[key, value] : values) {
        if (std::string_view(key) == "class")
            continue;
        const Field *field = kind.field(key);
        if (!field)
            fits = context.refuse(kind.name() + " has no field " + std::string(std::string_view(key)));
        else if (!field->set(object, value, context))
            fits = context.refuse(kind.name() + "." + field->name + " takes " + field->form());
    }
    // Looks at the object after writing, not at the map, so a field that the class fills by itself
    // isn't missing.
    if (context.isStrict())
        for (const Field *field : kind.allFields())
            if (field->isMissing(object))
                fits = context.refuse(kind.name() + "." + field->name + " must be set");
    object.fieldsWritten();
    return fits;
}

// A list of exactly one map counts as that map; a list of two gives none.
Value recordIn(const Value &value) {
    const Value record = value.isList() && value.list().size() == 1 ? value.list()[0] : value;
    return record.isMap() ? record : Value();
}

bool readBindings(const Value &value, FieldContext &context, const std::optional<Value> &event,
                  std::vector<Binding> &out) {
    // Collected apart, so that one unreadable listener leaves `out` as it was.
    std::vector<Binding> bindings;
    for (const std::string_view part : splitFieldText(value.text(), ';'))
        if (!part.empty() && !readBinding(part, context, event, bindings.emplace_back()))
            return false;
    out = std::move(bindings);
    return true;
}

void copyBindings(const std::vector<Binding> &from, std::vector<Binding> &to, const Copying &copying) {
    to = from;
    // A fixed argument can be an object too, so it goes through moved just as the target does;
    // otherwise the copy would keep the original's argument.
    for (Binding &binding : to) {
        binding.target = copying.moved(binding.target);
        if (binding.argument.kind() == Value::Kind::Object)
            binding.argument = Value(copying.moved(binding.argument.object()));
    }
}

void Binding::call(const Value &event) const {
    if (!target.exists())
        return;
    const Value &passed = passesEvent ? event : argument;
    // A method without parameters gets an empty span, any other exactly one value.
    method->call(target.get(), {&passed, std::size_t(method->parameters > 0)});
}

} // namespace engine
