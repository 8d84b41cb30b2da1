#pragma once

#include "engine/object/FieldType.h"
#include "engine/object/Template.h"

#include <memory>
#include <pugixml.hpp>

namespace engine {

// Builds a template's tree from its XML text. First all objects and components are made, then their fields are read,
// so that a field may refer to an object further down.
class TemplateReader {
public:
    TemplateReader(Template &target, std::string file, Template::Assets assets)
        : _template(target), _file(std::move(file)), _assets(std::move(assets)) {}

    void read(const std::string &xml);

private:
    using Parameters = std::map<std::string, std::string, std::less<>>;

    // One template's names: those of a template in use don't mix with those around it.
    struct Scope {
        std::string file;
        std::shared_ptr<const std::string> xml; // for line numbers
        Parameters parameters;
        std::shared_ptr<Scope> around;
        Ref<SceneObject> root;
    };
    using ScopeRef = std::shared_ptr<Scope>;

    // A field that waits until all objects exist.
    struct Pending {
        Ref<Component> component;
        std::string field;
        Value value;
        ScopeRef scope;
        std::ptrdiff_t offset;
    };

    class Context;

    Ref<SceneObject> readRoot(const std::string &xml, const ScopeRef &scope, const Ref<SceneObject> &parent);
    Ref<SceneObject> readElement(const pugi::xml_node &element, const ScopeRef &scope, const Ref<SceneObject> &parent);
    Ref<SceneObject> readUse(const pugi::xml_node &element, const ScopeRef &scope, const Ref<SceneObject> &parent);
    void readContent(const pugi::xml_node &element, const ScopeRef &scope, const Ref<SceneObject> &object);
    void readComponent(const pugi::xml_node &element, const ScopeRef &scope, const Ref<SceneObject> &object);
    // Says false when objects have no such attribute.
    bool readPlacement(const pugi::xml_attribute &attribute, const ScopeRef &scope, SceneObject &object);
    Value readValue(const pugi::xml_node &element, const ScopeRef &scope);
    void setFields();

    // The text with its parameters put in.
    std::string fill(std::string_view text, const Scope &scope) const;
    void complain(const Scope &scope, std::ptrdiff_t offset, const std::string &problem);

    Template &_template;
    std::string _file;
    Template::Assets _assets; // asked before the resources
    std::vector<Pending> _pending;
    std::vector<std::string> _open; // templates that are being read, against those that use themselves
};

} // namespace engine
