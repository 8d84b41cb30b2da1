#pragma once

#include "engine/object/Template.h"
#include "engine/object/reading/TemplateScope.h"

namespace engine {

// A component of a template that is being read, with what its elements say of its fields and where they say it. The
// fields are set when all objects exist, so that one may refer to an object further down.
class AuthoredComponent {
public:
    AuthoredComponent(const Ref<Component> &component, TemplatePlace place) : _component(component), _place(place) {}

    Component &component() const { return *_component; }
    // The file of the template that is being read, even if the component stands in one that it uses.
    const std::string &templateFile() const { return _place.scope->outermostFile().name(); }
    // Names a mistake at the place where the field was written; without such a field, at the component's element.
    void complain(std::string_view field, const std::string &problem) const;

    // Takes in the fields of an element. A <use> may bring a second element, whose fields go before the first one's.
    void read(const pugi::xml_node &element, TemplateScope &scope);
    void setFields(const Template::Assets &assets);

private:
    struct Entry {
        std::string field;
        Value value;
        FilledText texts; // all texts of the value in a row, to tell who wrote which name
        TemplatePlace place;
    };

    void readAttributes(const pugi::xml_node &element, TemplateScope &scope, bool isStyle);
    void readStyle(const pugi::xml_attribute &attribute, TemplateScope &scope);
    void set(const Entry &entry, const Template::Assets &assets);

    Ref<Component> _component;
    TemplatePlace _place;
    std::vector<Entry> _entries;
    std::vector<std::unique_ptr<TemplateScope>> _styles;
    std::vector<std::string> _excused; // fields that are empty because of a mistake that is named, or await a caller
};

} // namespace engine
