/*
 * Makes clips a kind of resource: load asks Resources for a path, the registered read maps the
 * file, and parse leaves the text to ClipReader, which as a friend can fill the private fields.
 */
#include "engine/motion/clips/Clip.h"

#include "engine/device/MappedFile.h"
#include "engine/motion/clips/ClipReader.h"
#include "engine/object/Register.h"
#include "engine/object/Resources.h"

namespace engine {

REGISTER(Clip, Object) {}

static Ref<Object> read(const std::string &file, const std::string &) {
    return Clip::parse(MappedFile(file).content(), file);
}
static const Resources::Registration kind(ClassInfo::of<Clip>(), {"clips", {".json"}, read});

Ref<Clip> Clip::load(std::string_view path) {
    return Resources::load<Clip>(path);
}

Ref<Clip> Clip::parse(std::string_view json, std::string_view file) {
    return ClipReader(file, json).read();
}

void Clip::destroy() {
    retire();
    delete this;
}

} // namespace engine
