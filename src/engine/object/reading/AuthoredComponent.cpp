#include "engine/object/reading/AuthoredComponent.h"

#include "engine/object/FieldType.h"
#include "engine/object/Resources.h"
#include "engine/object/reading/Styles.h"

#include <cctype>

namespace engine {

namespace {

// Finds what the value of one field refers to, and keeps the first reason why it doesn't fit.
class Context final : public FieldContext {
public:
    Context(const FilledText &texts, const TemplateScope &scope, const Template::Assets &assets)
        : _scope(scope), _assets(assets) {
        std::size_t mark = 0;
        for (const TemplateScope *author : texts.authors) {
            mark = texts.text.find('#', mark) + 1;
            const std::string_view rest = std::string_view(texts.text).substr(mark);
            _mentions.emplace_back(rest.substr(0, rest.find_first_of(".,;)\n")), author);
        }
    }

    Ref<SceneObject> object(std::string_view path) override {
        const std::vector<Ref<SceneObject>> found = authorOf(path).objects(path);
        if (found.size() == 1)
            return found.front();
        const std::string name = "#" + std::string(path);
        refuse(found.empty() ? "this template has no " + name : name + " is ambiguous");
        return nullptr;
    }

    Ref<Object> asset(const ClassInfo &kind, std::string_view path) override {
        Ref<Object> found = _assets ? _assets(kind, path) : nullptr;
        if (!found && !(found = Resources::load(kind, path)))
            refuse("there is no " + kind.name() + " " + std::string(path));
        return found;
    }

    bool isStrict() const override { return true; }
    bool refuse(const std::string &why) override {
        if (reason.empty())
            reason = why;
        return false;
    }

    std::string reason;

private:
    // A field asks for its names in the order in which they are written.
    const TemplateScope &authorOf(std::string_view path) {
        const auto mention = std::ranges::find_if(_mentions, [&](const auto &each) {
            return each.first.substr(0, each.first.find_last_not_of(' ') + 1) == path;
        });
        if (mention == _mentions.end())
            return _scope;
        const TemplateScope &author = *mention->second;
        _mentions.erase(mention);
        return author;
    }

    const TemplateScope &_scope;
    const Template::Assets &_assets;
    std::vector<std::pair<std::string_view, const TemplateScope *>> _mentions;
};

// Reads a field that is written as an element. Text alone is a text; <entry key="…"> children are a map; other children
// are a list. An element that is named like a class is a record.
class ValueReader {
public:
    explicit ValueReader(TemplateScope &scope) : _scope(scope) {}

    Value read(const pugi::xml_node &element) {
        if (std::isupper(static_cast<unsigned char>(*element.name())))
            return readRecord(element);
        const bool isEntry = std::string_view(element.name()) == "entry";
        for (const pugi::xml_attribute &attribute : element.attributes())
            if (const std::string name = attribute.name(); !isEntry || (name != "key" && name != "value"))
                _scope.complain(attribute.name(), "<" + std::string(element.name()) + "> has no attribute " + name);
        if (isEntry && element.attribute("value"))
            return text(element.attribute("value").value());
        if (!element.find_child(isElement))
            return text(element.text().get());
        return element.child("entry") ? readMap(element) : readList(element);
    }

    std::vector<pugi::xml_node> elementsIn(const pugi::xml_node &element) const {
        std::vector<pugi::xml_node> elements;
        for (const pugi::xml_node &child : element.children())
            if (isElement(child))
                elements.push_back(child);
            else
                _scope.complain(XmlFile::strayText(child));
        return elements;
    }

    FilledText texts;

private:
    Value readRecord(const pugi::xml_node &element) {
        ValueMap record{{"class", element.name()}};
        for (const pugi::xml_attribute &attribute : element.attributes())
            if (const FilledText value = fill(attribute.value()); !value.isLeftOut)
                record.set(attribute.name(), value.text);
        for (const pugi::xml_node &field : elementsIn(element))
            record.set(field.name(), read(field));
        return record;
    }

    Value readMap(const pugi::xml_node &element) {
        ValueMap map;
        for (const pugi::xml_node &entry : elementsIn(element)) {
            const std::string key = text(entry.attribute("key").value());
            if (std::string_view(entry.name()) != "entry" || !entry.attribute("key") || map.has(key))
                _scope.complain(entry.name(), "each element of a map is an <entry> with a key of its own");
            else
                map.set(key, read(entry));
        }
        return map;
    }

    Value readList(const pugi::xml_node &element) {
        ValueList list;
        for (const pugi::xml_node &item : elementsIn(element))
            list.add(read(item));
        return list;
    }

    std::string text(XmlFile::Position position) { return fill(position).text; }

    FilledText fill(XmlFile::Position position) {
        FilledText filled = _scope.fill(position);
        texts.append(filled);
        texts.text += '\n';
        return filled;
    }

    TemplateScope &_scope;
};

} // namespace

void AuthoredComponent::complain(std::string_view field, const std::string &problem) const {
    const auto entry = std::ranges::find(_entries.rbegin(), _entries.rend(), field, &Entry::field);
    (entry == _entries.rend() ? _place : entry->place).complain(problem);
}

// --- Reading ---

void AuthoredComponent::read(const pugi::xml_node &element, TemplateScope &scope) {
    readAttributes(element, scope, false);
    for (const pugi::xml_node &field : ValueReader(scope).elementsIn(element)) {
        if (element.attribute(field.name()) || element.child(field.name()) != field)
            scope.complain(field.name(), std::string(field.name()) + " is written twice");
        ValueReader reader(scope);
        const Value value = reader.read(field);
        _entries.push_back({field.name(), value, reader.texts, {&scope, field.name()}});
    }
}

void AuthoredComponent::readAttributes(const pugi::xml_node &element, TemplateScope &scope, bool isStyle) {
    pugi::xml_attribute style = element.attribute("style");
    if (style && _component->classInfo().field("style"))
        style = pugi::xml_attribute();
    if (style)
        readStyle(style, scope);
    for (const pugi::xml_attribute &attribute : element.attributes()) {
        if (attribute == style || (isStyle && std::string_view(attribute.name()) == "name"))
            continue;
        const FilledText value = scope.fill(attribute.value());
        if (value.awaitsCaller)
            _excused.push_back(attribute.name());
        if (!value.isLeftOut)
            _entries.push_back({attribute.name(), value.text, value, {&scope, attribute.name()}});
    }
}

void AuthoredComponent::readStyle(const pugi::xml_attribute &attribute, TemplateScope &scope) {
    constexpr std::size_t mostStyles = 16; // only styles that build on each other in a circle get there
    const FilledText name = scope.fill(attribute.value());
    if (name.isLeftOut)
        return;
    const Styles::Style *style = Styles::find(name.text);
    const ClassInfo *kind = style ? ClassInfo::find(style->element.name()) : nullptr;
    if (!kind || !_component->classInfo().is(*kind))
        return scope.complain(attribute.name(), _component->classInfo().name() + " has no style " + name.text);
    if (_styles.size() == mostStyles)
        return _place.complain("the style " + name.text + " builds on itself");
    _styles.push_back(std::make_unique<TemplateScope>(*style->file, TemplatePlace{&scope, attribute.name()}));
    readAttributes(style->element, *_styles.back(), true);
}

// --- Setting ---

void AuthoredComponent::setFields(const Template::Assets &assets) {
    for (const Entry &entry : _entries)
        set(entry, assets);
    const ClassInfo &kind = _component->classInfo();
    for (const Field *field : kind.allFields())
        if (field->isMissing(*_component) && std::ranges::count(_excused, field->name) == 0)
            complain(field->name, kind.name() + "." + field->name + " must be set");
}

void AuthoredComponent::set(const Entry &entry, const Template::Assets &assets) {
    const ClassInfo &kind = _component->classInfo();
    Context context(entry.texts, *entry.place.scope, assets);
    if (entry.field == "enabled") {
        bool enabled = true;
        if (FieldType<bool>::read(entry.value, context, enabled))
            return _component->setEnabled(enabled);
        context.refuse("it takes " + fieldForm<bool>());
    } else if (const Field *field = kind.field(entry.field)) {
        if (field->set(*_component, entry.value, context))
            return;
        context.refuse("it takes " + field->form());
    } else {
        return entry.place.complain(kind.name() + " has no field " + entry.field);
    }
    _excused.push_back(entry.field);
    const std::string verdict =
        entry.value.isText() ? " can't be \"" + convert::toText(entry.value) + '"' : " is wrong";
    entry.place.complain(kind.name() + "." + entry.field + verdict + ": " + context.reason);
}

} // namespace engine
