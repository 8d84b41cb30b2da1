#include "engine/object/Template.h"

#include "engine/object/Register.h"
#include "engine/object/Resources.h"
#include "engine/object/TemplateReader.h"

#include <fstream>
#include <sstream>

namespace engine {

REGISTER(Template, Object) {}

static const Resources::Registration kind(ClassInfo::of<Template>(),
                                          {"templates", {".xml"}, [](const std::string &file, const std::string &) {
                                               std::ostringstream text;
                                               text << std::ifstream(file).rdbuf();
                                               return Ref<Object>(Template::parse(text.str(), file));
                                           }});

Ref<Template> Template::load(std::string_view path) {
    return Resources::load<Template>(path);
}

Ref<Template> Template::parse(const std::string &xml, const std::string &file, Assets assets) {
    auto *read = new Template;
    TemplateReader(*read, file, std::move(assets)).read(xml);
    for (const std::string &problem : read->_problems)
        log::error(problem);
    if (read->_prototype)
        return read;
    delete read;
    return nullptr;
}

Template::~Template() {
    if (_prototype)
        _prototype->destroy();
}

Ref<SceneObject> Template::make(const Ref<SceneObject> &parent, bool keepWorldPlace) const {
    const Ref<SceneObject> made = SceneObject::copy(_prototype, parent, keepWorldPlace);
    if (made)
        made->setName(_prototype->name());
    return made;
}

} // namespace engine
