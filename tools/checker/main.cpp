// Loads every asset as the game would, and names each that is broken or refers to something that doesn't exist.
#include "engine/base/Log.h"
#include "engine/draw/Material.h"
#include "engine/motion/AnimationStates.h"
#include "engine/motion/Clip.h"
#include "engine/object/Resources.h"
#include "engine/object/Template.h"
#include "tools/checker/ClassSheet.h"
#include "tools/checker/Screens.h"

#include <cstdio>

using namespace engine;

static int printClass(const char *name) {
    const ClassInfo *kind = ClassInfo::find(name);
    std::fputs(kind ? classSheet(*kind).c_str() : "There is no such class.\n", stdout);
    return !kind;
}

int main(int count, char **arguments) {
    if (count > 1)
        return printClass(arguments[1]);
    int problems = 0;
    log::listen(
        [&](const std::string &, const std::string &, LogLevel level) { problems += level != LogLevel::Plain; });
    checkScreens();
    std::size_t assets = 0;
    for (const ClassInfo *kind : {&ClassInfo::of<Template>(), &ClassInfo::of<Material>(), &ClassInfo::of<Clip>(),
                                  &ClassInfo::of<AnimationStates>()})
        for (const std::string &path : Resources::paths(*kind)) {
            ++assets;
            Resources::load(*kind, path);
        }
    std::printf("%zu assets, %d problems\n", assets, problems);
    return problems > 0;
}
