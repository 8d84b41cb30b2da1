/*
 * Registers the reader that makes script assets from the .xml files of tutorials; each holds a
 * parsed template, and make copies it for a run. A file that has no Tutorial on its root yields an
 * error and null, while a wrong name is only logged.
 */
#include "tutorial/playback/TutorialScript.h"

#include "engine/base/Static.h"
#include "engine/device/MappedFile.h"
#include "engine/object/Register.h"
#include "engine/object/Resources.h"
#include "engine/value/Unicode.h"
#include "tutorial/playback/Tutorial.h"

#include <set>

using namespace engine;

namespace {

Static<std::set<std::string>> beingRead;

Ref<Object> readScript(const std::string &file, const std::string &path) {
    // A file that is still in the set is being parsed further up the stack, so it has led back to
    // itself. Going on would recurse without end.
    if (!beingRead->insert(file).second) {
        log::error(file + ":1: this tutorial plays itself");
        return nullptr;
    }
    const Ref<Template> steps = Template::parse(std::string(MappedFile(file).content()), file);
    beingRead->erase(file);
    if (!steps)
        return nullptr;
    auto script = std::make_unique<TutorialScript>(*steps);
    if (unicode::lowerAscii(script->name()) != path.substr(path.rfind('/') + 1))
        log::error(file + ":1: a tutorial is named like its file");
    if (steps->prototype()->component<Tutorial>())
        return script.release();
    log::error(file + ":1: a tutorial begins with <Tutorial/>");
    return nullptr;
}

const Resources::Registration kind(ClassInfo::of<TutorialScript>(), {"tutorials", {".xml"}, readScript});

} // namespace

REGISTER(TutorialScript, Object) {}

Ref<Tutorial> TutorialScript::make() const {
    return _steps->make()->component<Tutorial>();
}
