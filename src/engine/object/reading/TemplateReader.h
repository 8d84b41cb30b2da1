#pragma once

#include "engine/object/reading/AuthoredComponent.h"
#include "engine/object/reading/Placement.h"

#include <deque>
#include <optional>

namespace engine {

// Builds a template's tree from its XML text: first all objects and components, then their fields. Each mistake is
// named with file and line, and the rest is built all the same.
class TemplateReader {
public:
    // From now on every component of every template that is read is shown to this function, with all fields of the
    // template set. For the asset checker, whose checks would cost the game too much time.
    using Inspector = std::function<void(const AuthoredComponent &)>;
    static void inspectWith(Inspector inspector);

    TemplateReader(Template &target, Template::Assets assets) : _template(target), _assets(std::move(assets)) {}

    void read(const std::string &xml, const std::string &file);

private:
    // An object whose place is still open, since a <use> may say more about it.
    struct Unplaced {
        Ref<SceneObject> object;
        Placement placement;
    };

    bool open(TemplateScope &scope);
    Unplaced readElement(const pugi::xml_node &element, TemplateScope &scope, const Ref<SceneObject> &parent);
    Unplaced readObject(const pugi::xml_node &element, TemplateScope &scope, const Ref<SceneObject> &parent);
    Unplaced readUse(const pugi::xml_node &element, TemplateScope &scope, const Ref<SceneObject> &parent);
    TemplateScope *openUsed(const pugi::xml_node &element, TemplateScope &scope);
    // `used` is the scope of the template that the element uses; null for an <object>.
    static void place(const Unplaced &unplaced, const pugi::xml_node &element, TemplateScope &scope);
    Placement readAttributes(const pugi::xml_node &element, TemplateScope &scope, TemplateScope *used);
    void readContent(const pugi::xml_node &element, TemplateScope &scope, SceneObject &object, TemplateScope *used);
    void readChild(const pugi::xml_node &element, TemplateScope &scope, SceneObject &parent, TemplateScope *used);
    Ref<SceneObject> readSlot(const pugi::xml_node &element, TemplateScope &scope, const Ref<SceneObject> &parent);
    void readComponent(const pugi::xml_node &element, TemplateScope &scope, SceneObject &object, bool isInUse);
    void finish();

    Template &_template;
    Template::Assets _assets; // asked before the resources
    std::optional<XmlFile> _file;
    std::deque<TemplateScope> _scopes;
    std::deque<AuthoredComponent> _components;
};

} // namespace engine
