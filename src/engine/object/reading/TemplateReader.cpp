/*
 * Walks a template's XML recursively and builds prototype objects and components from it,
 * following a use into the file it names. An opened file gets a scope with its parameters, slots
 * and object names, and its elements are read in that scope. Objects come back up with their
 * placement still unapplied, so that a use can overrule it before place writes it. Component
 * values are just gathered on the way; finish sets them once the whole tree stands.
 */
#include "engine/object/reading/TemplateReader.h"

#include "engine/base/Static.h"
#include "engine/object/Resources.h"

#include <cctype>

namespace engine {

namespace {

Static<TemplateReader::Inspector> inspector;

// The files of templates that others use, such as a button: hundreds of screens do, and each is read once.
Static<std::unordered_map<std::string, std::unique_ptr<XmlFile>>> usedFiles;

bool isNamed(const pugi::xml_node &element, std::string_view name) {
    return element.name() == name;
}

bool isObject(const pugi::xml_node &element) {
    return isNamed(element, "object") || isNamed(element, "use");
}

// Attributes that are neither placement nor parameters.
bool isStructure(std::string_view attribute) {
    return attribute == "name" || attribute == "template" || attribute == "slot";
}

} // namespace

void TemplateReader::inspectWith(Inspector inspect) {
    *inspector = std::move(inspect);
}

void TemplateReader::read(const std::string &xml, const std::string &file) {
    const XmlFile &own = _file.emplace(file, xml);
    // The scopes live in a deque because components and inner scopes keep pointers to them, which
    // must stay valid while more are added.
    TemplateScope &scope = _scopes.emplace_back(own, _template._problems);
    if (!open(scope))
        return;
    const Unplaced root = readElement(own.root(), scope, nullptr);
    if (!root.object)
        return;
    place(root, own.root(), scope);
    _template._prototype = root.object;
    finish();
}

void TemplateReader::finish() {
    // The holders mark places for children. They can't go earlier, since a use further up may
    // still fill a slot until the whole tree is read.
    for (const TemplateScope &scope : _scopes)
        for (const auto &[name, holder] : scope.slots)
            holder->destroy();
    for (AuthoredComponent &component : _components)
        component.setFields(_assets);
    if (_template._problems.empty()) // a part that was left out may have used them
        _scopes.front().complainOfUnusedParameters();
    if (*inspector)
        for (const AuthoredComponent &component : _components)
            (*inspector)(component);
}

// --- Files ---

// Declares the file's parameters. Says false when nothing can be built from it.
bool TemplateReader::open(TemplateScope &scope) {
    for (const XmlFile::Mistake &mistake : scope.file().mistakes())
        scope.complain(mistake);
    const pugi::xml_node root = scope.file().root();
    if (root && !isObject(root))
        scope.complain(root.name(), "a template begins with <object> or <use>");
    // On a use, readAttributes would take such a name as placement or structure, and setParameter
    // would never receive it.
    for (const pugi::xml_attribute &declaration : root.child("parameters").attributes())
        if (const std::string name = declaration.name(); isStructure(name) || Placement::hasAttribute(name))
            scope.complain(declaration.name(), name + " is an attribute of <use>, and so can't be a parameter");
        else
            scope.declareParameter(declaration);
    return isObject(root);
}

TemplateScope *TemplateReader::openUsed(const pugi::xml_node &element, TemplateScope &scope) {
    const std::string path = scope.fill(element.attribute("template").value()).text;
    const std::string file = Resources::file("templates/" + path + ".xml");
    // isWithin looks up the whole chain of callers, so a template that comes back to itself
    // through others is stopped too, before the recursion becomes endless.
    if (file.empty() || scope.isWithin(file)) {
        scope.complain(element.name(),
                       file.empty() ? "there is no template " + path : "the template " + path + " uses itself");
        return nullptr;
    }
    // The parsed file is shared between uses, while a use gets a scope of its own for its
    // parameters and slots. The pointer keeps the XmlFile in place when the map grows, since
    // positions point into it.
    std::unique_ptr<XmlFile> &xml = (*usedFiles)[file];
    if (!xml)
        xml = XmlFile::read(file);
    TemplateScope &used = _scopes.emplace_back(*xml, TemplatePlace{&scope, element.name()});
    return open(used) ? &used : nullptr;
}

// --- Objects ---

TemplateReader::Unplaced TemplateReader::readElement(const pugi::xml_node &element, TemplateScope &scope,
                                                     const Ref<SceneObject> &parent) {
    return isNamed(element, "use") ? readUse(element, scope, parent) : readObject(element, scope, parent);
}

TemplateReader::Unplaced TemplateReader::readObject(const pugi::xml_node &element, TemplateScope &scope,
                                                    const Ref<SceneObject> &parent) {
    const std::string name = scope.fill(element.attribute("name").value()).text;
    const Ref<SceneObject> object = SceneObject::makePrototype(name.empty() ? "object" : name, parent);
    scope.addObject(object);
    const Placement placement = readAttributes(element, scope, nullptr);
    readContent(element, scope, *object, nullptr);
    return {object, placement};
}

TemplateReader::Unplaced TemplateReader::readUse(const pugi::xml_node &element, TemplateScope &scope,
                                                 const Ref<SceneObject> &parent) {
    TemplateScope *used = openUsed(element, scope);
    if (!used)
        return {};
    // The attributes go first, because they set the parameters with which the next step fills the
    // texts of the used template.
    const Placement placement = readAttributes(element, scope, used);
    Unplaced root = readElement(used->file().root(), *used, parent);
    if (!root.object)
        return {};
    // The used root may be a use itself, which has then already laid its values over the inner
    // ones; so the outermost use wins.
    root.placement.overrideWith(placement);
    if (const std::string name = scope.fill(element.attribute("name").value()).text; !name.empty())
        root.object->setName(name);
    scope.addObject(root.object);
    // By now the used template's slots and components exist, which the content of the use may fill
    // or change.
    readContent(element, scope, *root.object, used);
    return root;
}

void TemplateReader::place(const Unplaced &unplaced, const pugi::xml_node &element, TemplateScope &scope) {
    if (const std::string problem = unplaced.placement.misfit(); !problem.empty())
        scope.complain(element.name(), problem);
    unplaced.placement.applyTo(*unplaced.object);
}

Placement TemplateReader::readAttributes(const pugi::xml_node &element, TemplateScope &scope, TemplateScope *used) {
    Placement placement;
    for (const pugi::xml_attribute &attribute : element.attributes()) {
        const std::string name = attribute.name();
        // attribute() finds the first of that name, so a later one compares unequal and is
        // skipped.
        const bool isRepeated = element.attribute(attribute.name()) != attribute; // which the file has named
        if (isRepeated || name == "name" || name == "slot" || (used && name == "template"))
            continue;
        const FilledText value = scope.fill(attribute.value());
        std::string problem;
        // An empty parameter counts as if the attribute weren't there: width="{w}" with an empty w
        // sets no width, so a used template keeps its own.
        if (Placement::hasAttribute(name))
            problem = value.isLeftOut ? "" : placement.read(name, value.text);
        else if (!used)
            problem = "objects have no attribute " + name;
        else if (!used->setParameter(name, value))
            problem = std::string(element.attribute("template").value()) + " has no parameter " + name;
        if (!problem.empty())
            scope.complain(attribute.name(), problem);
    }
    return placement;
}

void TemplateReader::readContent(const pugi::xml_node &element, TemplateScope &scope, SceneObject &object,
                                 TemplateScope *used) {
    // A capital first letter marks a component class. A parameters element passes just where it is
    // the first one in the root, which open has read; a second one or one further down is a
    // mistake.
    for (const pugi::xml_node &child : element.children()) {
        if (!isElement(child))
            scope.complain(XmlFile::strayText(child));
        else if (isObject(child) || isNamed(child, "slot"))
            readChild(child, scope, object, used);
        else if (std::isupper(static_cast<unsigned char>(*child.name())))
            readComponent(child, scope, object, used);
        else if (!isNamed(child, "parameters"))
            scope.complain(child.name(), std::string("unknown element ") + child.name());
        else if (child != scope.file().root().child("parameters"))
            scope.complain(child.name(), "<parameters> stands once, directly in the root");
    }
}

// Inside a <use> it goes to a slot of the used template; where that has none, to its root.
void TemplateReader::readChild(const pugi::xml_node &element, TemplateScope &scope, SceneObject &parent,
                               TemplateScope *used) {
    const std::string slot = scope.fill(element.attribute("slot").value()).text;
    // Inside a use, a child without a slot attribute looks for a slot without a name, and goes to
    // the root if the used template has none. A wrong slot name is reported, but the child is
    // built under the root as well.
    const Ref<SceneObject> holder = used && used->slots.contains(slot) ? used->slots[slot] : nullptr;
    if (!holder && !slot.empty())
        scope.complain(element.name(), "there is no slot " + slot);

    const Ref<SceneObject> below = holder ? holder->parent() : &parent;
    // A slot inside a use is entered in this scope but stands in the used template's tree, so a
    // template can pass a slot on to its own users.
    const Unplaced child =
        isObject(element) ? readElement(element, scope, below) : Unplaced{readSlot(element, scope, below), {}};
    if (!child.object)
        return;
    place(child, element, scope);
    // The child takes the holder's index and pushes the holder one back, so several children keep
    // their order: with the holder at 2, the first gets 2 and the second 3.
    if (holder)
        child.object->setSiblingIndex(holder->siblingIndex());
}

Ref<SceneObject> TemplateReader::readSlot(const pugi::xml_node &element, TemplateScope &scope,
                                          const Ref<SceneObject> &parent) {
    const auto isOther = [](const pugi::xml_attribute &attribute) {
        return attribute.name() != std::string_view("name") && attribute.name() != std::string_view("slot");
    };
    if (element.first_child() || element.find_attribute(isOther))
        scope.complain(element.name(), "a slot has only a name; an object around it gives it a place");
    // A new entry is filled before this method returns, so finish meets no null holder in the map.
    Ref<SceneObject> &holder = scope.slots[element.attribute("name").value()];
    if (holder) {
        scope.complain(element.name(), "a second slot of that name");
        return nullptr;
    }
    return holder = SceneObject::makePrototype("slot", parent);
}

// --- Components ---

void TemplateReader::readComponent(const pugi::xml_node &element, TemplateScope &scope, SceneObject &object,
                                   bool isInUse) {
    const ClassInfo *kind = ClassInfo::find(element.name());
    if (!kind || !kind->is(ClassInfo::of<Component>()))
        return scope.complain(element.name(), std::string("there is no component class ") + element.name());
    if (!kind->canBeMade())
        return scope.complain(element.name(), kind->name() + " is abstract");

    // Inside <use>, a component that the used template has already is the one that is meant.
    const auto isMeant = [&](const AuthoredComponent &each) {
        return &each.component().object() == &object && &each.component().classInfo() == kind;
    };
    // Outside a use, an element makes a component of its own, even beside one of the same class.
    // Inside one, a second element of that class goes to the component that the first found or
    // made.
    const auto known = isInUse ? std::ranges::find_if(_components, isMeant) : _components.end();
    AuthoredComponent &component =
        known != _components.end() ? *known
                                   : _components.emplace_back(object.add(*kind), TemplatePlace{&scope, element.name()});
    // This is the scope of the element, which may differ from that of the component: the
    // parameters in its texts belong to the file the element stands in.
    component.read(element, scope);
}

} // namespace engine
