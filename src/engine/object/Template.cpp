/*
 * Turns XML files under "templates" into Template objects and copies their trees into the scene.
 * The registered loader hands a file's text to parse, which lets a TemplateReader fill a new
 * Template; make then copies the prototype tree. The map of unfinished templates is shared by
 * nested calls of parse, so that templates may refer to each other.
 */
#include "engine/object/Template.h"

#include "engine/base/Static.h"
#include "engine/device/MappedFile.h"
#include "engine/object/Register.h"
#include "engine/object/Resources.h"
#include "engine/object/reading/TemplateReader.h"

namespace engine {

REGISTER(Template, Object) {}

static const Resources::Registration kind(ClassInfo::of<Template>(),
                                          {"templates", {".xml"}, [](const std::string &file, const std::string &) {
                                               const std::string text(MappedFile(file).content());
                                               return Ref<Object>(Template::parse(text, file));
                                           }});

// The templates whose fields are being read, by file. A field may name one of them, and then gets it as it is.
static Static<std::map<std::string, Ref<Template>>> unfinished;

Ref<Template> Template::load(std::string_view path) {
    return Resources::load<Template>(path);
}

Ref<Template> Template::parse(const std::string &xml, const std::string &file, Assets assets) {
    // Setting a field can lead back to a file whose reading is still under way. The caller then
    // gets that same Template, and the text and assets passed here are not used.
    if (const auto found = unfinished->find(file); found != unfinished->end())
        return found->second;
    auto *read = new Template;
    unfinished->emplace(file, read);
    guarded([&] { TemplateReader(*read, std::move(assets)).read(xml, file); });
    unfinished->erase(file);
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
