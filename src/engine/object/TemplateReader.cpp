/*
 * Builds the prototype tree of a template from XML in two passes. The first walks the elements,
 * creates objects and components, applies placement at once and queues the component fields; the
 * second sets the queued fields, when the objects that they name exist. A used template is read
 * recursively in a scope of its own, which holds its file, text, root and parameters and points to
 * the scope around it. Problems are collected in the template with file and line.
 */
#include "engine/object/TemplateReader.h"

#include "engine/object/Resources.h"

#include <fstream>
#include <sstream>

namespace engine {

namespace {

// Anchors as fractions of the parent, with y counted from the bottom: topLeft is (0, 1). Where min
// and max are equal the object hangs at a point; where they differ it stretches along that axis,
// as fillTop does from x 0 to 1.
struct Preset {
    std::string_view name;
    glm::vec2 min;
    glm::vec2 max;
};

// Where an object hangs in its parent.
constexpr Preset presets[] = {
    {"topLeft", {0, 1}, {0, 1}},
    {"top", {0.5f, 1}, {0.5f, 1}},
    {"topRight", {1, 1}, {1, 1}},
    {"left", {0, 0.5f}, {0, 0.5f}},
    {"centre", {0.5f, 0.5f}, {0.5f, 0.5f}},
    {"right", {1, 0.5f}, {1, 0.5f}},
    {"bottomLeft", {0, 0}, {0, 0}},
    {"bottom", {0.5f, 0}, {0.5f, 0}},
    {"bottomRight", {1, 0}, {1, 0}},
    {"fill", {0, 0}, {1, 1}},
    {"fillTop", {0, 1}, {1, 1}},
    {"fillBottom", {0, 0}, {1, 0}},
    {"fillLeft", {0, 0}, {0, 1}},
    {"fillRight", {1, 0}, {1, 1}},
    {"fillWidth", {0, 0.5f}, {1, 0.5f}},
    {"fillHeight", {0.5f, 0}, {0.5f, 1}},
};

bool isObject(std::string_view element) {
    return element == "object" || element == "use";
}

// Only the first letter decides here. Whether such a class exists is checked in readComponent.
bool isComponent(std::string_view element) {
    return !element.empty() && element[0] >= 'A' && element[0] <= 'Z';
}

} // namespace

// Finds what the fields of one template refer to.
class TemplateReader::Context final : public FieldContext {
public:
    // Keeps a bare pointer and a reference, so it must not outlive the scope and the assets.
    // setFields makes a new one for each field.
    Context(const Scope *scope, const Template::Assets &assets) : _scope(scope), _assets(assets) {}

    // The template's own names first, then those of the templates that use it.
    Ref<SceneObject> object(std::string_view path) override {
        const std::size_t slash = path.find('/');
        const std::string_view name = path.substr(0, slash);
        // The first part of the path may lie anywhere in a scope's tree, the rest must lead down
        // from there. For "welcome/message", the innermost scope that has a "welcome" decides: if
        // that one has no "message" below it, the scopes further out are not asked.
        for (const Scope *scope = _scope; scope; scope = scope->around.get())
            if (const Ref<SceneObject> found = scope->root ? find(scope->root, Name(name)) : nullptr)
                return slash == std::string_view::npos ? found : found->child(path.substr(slash + 1));
        return nullptr;
    }

    Ref<Object> asset(const ClassInfo &kind, std::string_view path) override {
        const Ref<Object> own = _assets ? _assets(kind, path) : nullptr;
        return own ? own : Resources::load(kind, path);
    }

private:
    // Depth first, beginning with the object itself, so of several objects with the same name the
    // first one met wins.
    static Ref<SceneObject> find(const Ref<SceneObject> &object, Name name) {
        if (object->name() == name.text())
            return object;
        for (SceneObject *child : object->rawChildren())
            if (const Ref<SceneObject> found = find(child, name))
                return found;
        return nullptr;
    }

    const Scope *_scope;
    const Template::Assets &_assets;
};

void TemplateReader::read(const std::string &xml) {
    const auto scope = std::make_shared<Scope>();
    scope->file = _file;
    // The template's own file counts as open too, so that a <use> of it further down is refused.
    _open.push_back(_file);
    _template._prototype = readRoot(xml, scope, nullptr);
    // Comes after the tree is stored, since a field may refer to an object further down in the
    // file, or to this very template.
    setFields();
}

Ref<SceneObject> TemplateReader::readRoot(const std::string &xml, const ScopeRef &scope,
                                          const Ref<SceneObject> &parent) {
    // The scope keeps the text because complain counts lines in it, and setFields may still
    // complain after this method has returned. The parsed document, and with it every node handle,
    // ends with this call.
    scope->xml = std::make_shared<std::string>(xml);
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_buffer(xml.data(), xml.size());
    if (!result) {
        complain(*scope, result.offset, result.description());
        return nullptr;
    }
    const pugi::xml_node root = document.document_element();
    if (!isObject(root.name())) {
        complain(*scope, root.offset_debug(), "a template begins with <object> or <use>");
        return nullptr;
    }
    return readElement(root, scope, parent);
}

Ref<SceneObject> TemplateReader::readElement(const pugi::xml_node &element, const ScopeRef &scope,
                                             const Ref<SceneObject> &parent) {
    if (std::string_view(element.name()) == "use")
        return readUse(element, scope, parent);

    const Ref<SceneObject> object =
        SceneObject::makePrototype(fill(element.attribute("name").as_string("object"), *scope), parent);
    // Must happen before the content is read, or the first child object would take itself for the
    // root. Names in fields are searched from this root.
    if (!scope->root)
        scope->root = object;
    object->transform().makeRect();
    for (const pugi::xml_attribute &attribute : element.attributes())
        if (!readPlacement(attribute, scope, *object))
            complain(*scope, element.offset_debug(), std::string("objects have no attribute ") + attribute.name());
    readContent(element, scope, object);
    return object;
}

Ref<SceneObject> TemplateReader::readUse(const pugi::xml_node &element, const ScopeRef &scope,
                                         const Ref<SceneObject> &parent) {
    const std::string path = fill(element.attribute("template").value(), *scope);
    const std::string file = Resources::file("templates/" + path + ".xml");
    // _open lists the files from the outermost template to the one being read. If a uses b and b
    // uses a, the second a is found in it and refused. Using a template twice side by side is
    // fine, since its file is taken off the list after each reading.
    if (file.empty() || std::find(_open.begin(), _open.end(), file) != _open.end()) {
        complain(*scope, element.offset_debug(),
                 file.empty() ? "there is no template " + path : "the template " + path + " uses itself");
        return nullptr;
    }
    const auto inner = std::make_shared<Scope>();
    inner->file = file;
    inner->around = scope;
    // Values are filled from the outer scope first, so a parameter can be handed down:
    // label="{title}" passes on what this template was given as title. The inner scope sees only
    // what is written on its <use>.
    for (const pugi::xml_attribute &attribute : element.attributes())
        inner->parameters.emplace(attribute.name(), fill(attribute.value(), *scope));

    std::ostringstream xml;
    xml << std::ifstream(file).rdbuf();
    _open.push_back(file);
    const Ref<SceneObject> object = readRoot(xml.str(), inner, parent);
    _open.pop_back();
    if (!object)
        return nullptr;
    // When a file's outermost element is itself a <use>, the used root also serves as the root of
    // this scope.
    if (!scope->root)
        scope->root = object;
    if (const pugi::xml_attribute name = element.attribute("name"))
        object->setName(fill(name.value(), *scope));
    // These come after the used template's own placement and so override it. The result is ignored
    // because other attributes, such as label, are parameters and no mistake.
    for (const pugi::xml_attribute &attribute : element.attributes())
        readPlacement(attribute, scope, *object);
    // What is written inside <use> is added to the used root, but read in the outer scope: its
    // parameters and names are those of the template that contains the <use>.
    readContent(element, scope, object);
    return object;
}

void TemplateReader::readContent(const pugi::xml_node &element, const ScopeRef &scope, const Ref<SceneObject> &object) {
    for (const pugi::xml_node &child : element.children()) {
        if (child.type() != pugi::node_element)
            continue;
        if (isObject(child.name()))
            readElement(child, scope, object);
        else if (isComponent(child.name()))
            readComponent(child, scope, object);
        else
            complain(*scope, child.offset_debug(), std::string("unknown element ") + child.name());
    }
}

void TemplateReader::readComponent(const pugi::xml_node &element, const ScopeRef &scope,
                                   const Ref<SceneObject> &object) {
    const ClassInfo *kind = ClassInfo::find(element.name());
    if (!kind || !kind->is(ClassInfo::of<Component>())) {
        complain(*scope, element.offset_debug(), std::string("there is no component class ") + element.name());
        return;
    }
    // Inside <use>, a component that the used template has already is the one that is meant.
    Ref<Component> component;
    // The class must be exactly the same; a derived one doesn't count. The first match is taken,
    // so two <Text> elements in one <use> mean the same component. The fields given here are
    // queued behind those of the used template and therefore are set last.
    for (std::size_t i = 0; i < object->componentCount() && !component; ++i)
        if (std::string_view(element.parent().name()) == "use" && &object->componentAt(i)->classInfo() == kind)
            component = object->componentAt(i);
    if (!component)
        component = object->add(*kind);

    for (const pugi::xml_attribute &attribute : element.attributes()) {
        if (std::string_view(attribute.name()) == "enabled")
            component->setEnabled(attribute.as_bool());
        else
            _pending.push_back(
                {component, attribute.name(), fill(attribute.value(), *scope), scope, element.offset_debug()});
    }
    for (const pugi::xml_node &field : element.children())
        if (field.type() == pugi::node_element)
            _pending.push_back({component, field.name(), readValue(field, scope), scope, field.offset_debug()});
}

// A field written as an element: text alone is a text; <entry key="…"> children are a map; other children are a list.
// Inside a list, an element with attributes is a record whose class is the element's name.
Value TemplateReader::readValue(const pugi::xml_node &element, const ScopeRef &scope) {
    const auto isElement = [](const pugi::xml_node &node) { return node.type() == pugi::node_element; };
    const pugi::xml_node first = element.find_child(isElement);
    // The upper-case name alone makes it a record, even without attributes or children. Attributes
    // and child elements both become fields, next to "class".
    if (isComponent(element.name())) {
        ValueMap record{{"class", element.name()}};
        for (const pugi::xml_attribute &attribute : element.attributes())
            record.set(attribute.name(), fill(attribute.value(), *scope));
        for (const pugi::xml_node &field : element.children())
            if (isElement(field))
                record.set(field.name(), readValue(field, scope));
        return record;
    }
    if (!first)
        return fill(element.text().get(), *scope);
    // The first child decides for the whole element: if it is an <entry>, children with other
    // names are left out. An entry without a value attribute is read like a field, so a map can
    // hold texts, lists or further maps.
    if (std::string_view(first.name()) == "entry") {
        ValueMap map;
        for (const pugi::xml_node &entry : element.children("entry"))
            map.set(fill(entry.attribute("key").value(), *scope),
                    entry.attribute("value") ? Value(fill(entry.attribute("value").value(), *scope))
                                             : readValue(entry, scope));
        return map;
    }
    ValueList list;
    for (const pugi::xml_node &item : element.children())
        if (isElement(item))
            list.add(readValue(item, scope));
    return list;
}

// False means an unknown name or a value that can't be read, which readElement reports. Attributes
// are applied in the order in which they are written, so a later one can override what an earlier
// one has set.
bool TemplateReader::readPlacement(const pugi::xml_attribute &attribute, const ScopeRef &scope, SceneObject &object) {
    const std::string_view name = attribute.name();
    const std::string text = fill(attribute.value(), *scope);
    Transform &transform = object.transform();
    if (name == "name" || name == "template")
        return true;
    if (name == "hidden") {
        object.setActive(text != "true");
        return true;
    }
    if (name == "at" || name == "anchors") {
        for (const Preset &preset : presets)
            if (text == preset.name) {
                // Both words set the anchors. "at" also moves the pivot to their middle, (0, 1)
                // for topLeft and (0.5, 0.5) for fill, while "anchors" leaves the pivot and sets
                // the offsets to zero.
                transform.setAnchors(preset.min, preset.max);
                if (name == "at")
                    transform.setPivot((preset.min + preset.max) / 2.0f);
                else
                    transform.setOffsets({0, 0}, {0, 0});
                return true;
            }
        glm::vec4 sides;
        if (!readNumbers(text, {&sides[0], 4}))
            return false;
        transform.setAnchors({sides.x, sides.y}, {sides.z, sides.w});
        return true;
    }
    if (name == "offsets") { // inwards from left, bottom, right, top
        glm::vec4 sides;
        if (!readNumbers(text, {&sides[0], 4}))
            return false;
        // The upper right corner is measured outwards, hence the signs: "60 120 60 60" becomes
        // (60, 120) and (-60, -60).
        transform.setOffsets({sides.x, sides.y}, {-sides.z, -sides.w});
        return true;
    }
    glm::vec2 pair;
    float number = 0;
    // The text is tried both ways, and the name then picks the form it needs. Only scale takes
    // either: one number applies to all three axes, a pair leaves z at 1.
    const bool isPair = readNumbers(text, {&pair[0], 2});
    const bool isNumber = readNumbers(text, {&number, 1});
    if (name == "size" && isPair)
        transform.setSizeDelta(pair);
    else if (name == "width" && isNumber)
        transform.setSizeDelta({number, transform.sizeDelta().y});
    else if (name == "height" && isNumber)
        transform.setSizeDelta({transform.sizeDelta().x, number});
    else if (name == "pivot" && isPair)
        transform.setPivot(pair);
    else if (name == "x" && isNumber)
        transform.setAnchoredPosition({number, transform.anchoredPosition().y});
    else if (name == "y" && isNumber)
        transform.setAnchoredPosition({transform.anchoredPosition().x, number});
    else if (name == "scale" && (isNumber || isPair))
        transform.setLocalScale(isNumber ? glm::vec3(number) : glm::vec3(pair, 1));
    else if (name == "angle" && isNumber)
        transform.setAngle(number);
    else
        return false;
    return true;
}

void TemplateReader::setFields() {
    for (const Pending &pending : _pending) {
        const ClassInfo &kind = pending.component->classInfo();
        const Field *field = kind.field(pending.field);
        // Each field is resolved in the scope in which it was written, not in that of the object
        // it sits on.
        Context context(pending.scope.get(), _assets);
        if (!field)
            complain(*pending.scope, pending.offset, kind.name() + " has no field " + pending.field);
        else if (!field->set(*pending.component, pending.value, context))
            complain(*pending.scope, pending.offset,
                     kind.name() + "." + pending.field + " can't be \"" + convert::toText(pending.value) + "\"");
    }
}

// Replaces "{name}" by the parameter, and "{name:default}" by the default if none is given:
// "{label:Play}" becomes "Play" without a label. A missing parameter without default leaves
// nothing. Inserted values are not searched for braces again.
std::string TemplateReader::fill(std::string_view text, const Scope &scope) const {
    std::string filled;
    for (std::size_t open; (open = text.find('{')) != std::string_view::npos;) {
        const std::size_t close = text.find('}', open);
        const std::string_view inner = text.substr(open + 1, close - open - 1);
        filled += text.substr(0, open);
        // "{0}" and the like belong to the texts of the game.
        if (close == std::string_view::npos || inner.empty() || !std::isalpha(static_cast<unsigned char>(inner[0]))) {
            // Only the brace is copied; the search goes on right behind it, so a parameter later
            // in the text is still found.
            filled += '{';
            text.remove_prefix(open + 1);
            continue;
        }
        const std::size_t colon = inner.find(':');
        const auto given = scope.parameters.find(inner.substr(0, colon));
        if (given != scope.parameters.end())
            filled += given->second;
        else if (colon != std::string_view::npos)
            filled += inner.substr(colon + 1);
        text.remove_prefix(close + 1);
    }
    return filled += text;
}

void TemplateReader::complain(const Scope &scope, std::ptrdiff_t offset, const std::string &problem) {
    const auto end = scope.xml->begin() + std::clamp<std::ptrdiff_t>(offset, 0, std::ptrdiff_t(scope.xml->size()));
    const auto line = 1 + std::count(scope.xml->begin(), end, '\n');
    _template._problems.push_back(scope.file + ":" + std::to_string(line) + ": " + problem);
}

} // namespace engine
