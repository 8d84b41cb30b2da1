// Without arguments, names every mistake in the assets. With the name of a class, prints its fields and methods.
#include "engine/base/Log.h"
#include "engine/device/Folder.h"
#include "engine/object/ClassInfo.h"
#include "engine/value/Unicode.h"
#include "tools/checker/Checks.h"
#include "tools/checker/ClassSheet.h"

#include <cstdio>
#include <filesystem>

using namespace engine;

// Returns the exit code. The name has to match exactly; failing that, it lists the classes whose
// names contain it in any case, and returns 1.
static int printClass(const char *name) {
    if (const ClassInfo *kind = ClassInfo::find(name)) {
        std::fputs(classSheet(*kind).c_str(), stdout);
        return 0;
    }
    std::printf("There is no class %s.\n", name);
    for (const ClassInfo *kind : ClassInfo::all())
        if (unicode::lowerAscii(kind->name()).find(unicode::lowerAscii(name)) != std::string::npos)
            std::printf("    %s\n", kind->name().c_str());
    return 1;
}

int main(int count, char **arguments) {
    if (count > 1)
        return printClass(arguments[1]);
    int problems = 0;
    // Has to listen before checkAssets runs, because the checks hand back no count of problems:
    // every message above Plain counts as one.
    log::listen(
        [&](const std::string &, const std::string &, LogLevel level) { problems += level != LogLevel::Plain; });
    const std::size_t assets = checkAssets(std::filesystem::canonical(Folder::installation().path("sources")));
    std::printf("%zu assets, %d problem%s\n", assets, problems, problems == 1 ? "" : "s");
    // Any problem makes the exit code 1, so a script can stop on it.
    return problems > 0;
}
