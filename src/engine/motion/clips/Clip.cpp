#include "engine/motion/clips/Clip.h"

#include "engine/motion/clips/ClipReader.h"
#include "engine/object/Register.h"
#include "engine/object/Resources.h"

#include <fstream>
#include <sstream>

namespace engine {

REGISTER(Clip, Object) {}

static const Resources::Registration kind(ClassInfo::of<Clip>(),
                                          {"clips", {".json"}, [](const std::string &file, const std::string &) {
                                               std::ostringstream text;
                                               text << std::ifstream(file).rdbuf();
                                               return Ref<Object>(Clip::parse(text.str(), file));
                                           }});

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
