#pragma once

#include "engine/object/SceneObject.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace engine {

// An authored tree of scene objects, read from an XML file, of which copies are made. Elements in lower case are
// objects, elements named like a class are components, attributes are authored fields:
//
//     <object name="welcome" size="980 560">
//         <Image sprite="ui/panelParchment"/>
//         <object name="message" at="fill" offsets="60 120 60 60"><Text style="body" text="@HOWDY"/></object>
//         <use template="ui/button" name="okay" at="bottom" y="70" label="@PLAY" click="#welcome.setActive(false)"/>
//     </object>
//
// docs/templates.md tells how to write one.
class Template : public Object {
    REGISTERED;

public:
    static Ref<Template> load(std::string_view path);
    // Finds what fields refer to; none when the resources shall be asked.
    using Assets = std::function<Ref<Object>(const ClassInfo &kind, std::string_view path)>;
    // For text at hand. Problems are logged as "file:line: what is wrong"; the rest of the template is built.
    static Ref<Template> parse(const std::string &xml, const std::string &file, Assets assets = nullptr);

    ~Template() override;

    // A copy in the scene, named like the template and created before this returns.
    Ref<SceneObject> make(const Ref<SceneObject> &parent = nullptr, bool keepWorldPlace = false) const;
    // The tree itself. It never wakes.
    const Ref<SceneObject> &prototype() const { return _prototype; }
    const std::vector<std::string> &problems() const { return _problems; }

private:
    friend class TemplateReader;

    Ref<SceneObject> _prototype;
    std::vector<std::string> _problems;
};

} // namespace engine
