#pragma once

#include "engine/object/SceneObject.h"
#include "engine/object/reading/XmlFile.h"

#include <map>

namespace engine {

class TemplateScope;

// A place in one use of a file.
struct TemplatePlace {
    const TemplateScope *scope = nullptr;
    XmlFile::Position position = nullptr;

    // Enters "file:line: problem (used at file:line)" among the template's problems.
    void complain(const std::string &problem) const;
};

// An authored text with its parameters put in.
struct FilledText {
    std::string text;
    // For each "#" of the text, the scope that wrote it: a name means an object of the file in which it stands.
    std::vector<const TemplateScope *> authors;
    // The text was one empty parameter, and so counts as not written.
    bool isLeftOut = false;
    // That parameter belongs to the outermost template: whoever uses it may still give a value.
    bool awaitsCaller = false;

    void append(const FilledText &more);
};

// One use of one file while a template is read, with what belongs to that use alone: its parameters, the names of its
// objects, and its slots.
class TemplateScope {
public:
    // The outermost file, and one that is used at a place of another.
    TemplateScope(const XmlFile &file, std::vector<std::string> &problems) : _file(file), _problems(problems) {}
    TemplateScope(const XmlFile &file, TemplatePlace caller)
        : _file(file), _caller(caller), _problems(caller.scope->_problems) {}

    const XmlFile &file() const { return _file; }
    const XmlFile &outermostFile() const { return _caller.scope ? _caller.scope->outermostFile() : _file; }
    // Whether this is a use of that file, or lies within one.
    bool isWithin(std::string_view file) const;
    void complain(XmlFile::Position position, const std::string &problem) const;
    void complain(const XmlFile::Mistake &mistake) const { complain(mistake.position, mistake.problem); }

    void declareParameter(const pugi::xml_attribute &declaration);
    // Says false when there is no such parameter.
    bool setParameter(std::string_view name, FilledText value);
    // Puts the parameters into a text of this file.
    FilledText fill(XmlFile::Position text);
    void complainOfUnusedParameters() const;

    void addObject(const Ref<SceneObject> &object) { _objects.emplace(object->name(), object); }
    // All that "name" or "name/child" may mean.
    std::vector<Ref<SceneObject>> objects(std::string_view path) const;

    // By name, the objects that hold the place of each slot while the template is read.
    std::map<std::string, Ref<SceneObject>, std::less<>> slots;

private:
    struct Parameter {
        FilledText value;
        XmlFile::Position declaration;
        bool isUsed = false;
    };

    FilledText own(std::string_view text) const;
    FilledText parameter(std::string_view name, XmlFile::Position position);

    const XmlFile &_file;
    TemplatePlace _caller;
    std::vector<std::string> &_problems;
    std::map<std::string, Parameter, std::less<>> _parameters;
    std::multimap<std::string, Ref<SceneObject>, std::less<>> _objects;
};

} // namespace engine
