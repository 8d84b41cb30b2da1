/*
 * Plays a script from a file or from the standard input on a Stage, or serves a TownLine when its
 * option is the sole argument. The exit code is 0 when the script succeeds, 1 when it doesn't and
 * 2 for a Failure, which also prints the usage.
 */
#include "engine/audio/Audio.h"
#include "engine/device/Memory.h"
#include "tools/stage/Lines.h"
#include "tools/stage/Stage.h"
#include "tools/stage/town/TownLine.h"

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iostream>

using namespace stage;

int main(int count, char **arguments) {
    engine::fetchMemory();
    // The 0 leaves a driver alone that the environment already names.
    setenv("ALSOFT_DRIVERS", "null", 0); // a game that races through its time stays off the speakers
    // Lowering the count takes the script off the arguments, so the loop below gathers options
    // only.
    const std::string file = std::string_view(arguments[count - 1]).ends_with(".txt") ? arguments[--count] : "";
    std::string options;
    for (int i = 1; i < count; ++i)
        options += "\"" + std::string(arguments[i]) + "\" ";
    engine::Audio::doWithoutDevice();
    if (count == 2 && std::string_view(arguments[1]) == TownLine::option) {
        TownLine line;
        Stage device({}, &line);
        line.serve(device);
        return 0;
    }
    try {
        Stage stage(options);
        if (file.empty())
            return stage.perform(std::cin, "input") ? 0 : 1;
        std::ifstream script(file);
        if (!script)
            throw Failure("can't read " + file);
        return stage.perform(script, file) ? 0 : 1;
    } catch (const Failure &failure) {
        std::fprintf(stderr, "%s\nusage: stage [OPTION…] [SCRIPT.txt]\noptions:\n%slines:\n%s", failure.what(),
                     Options::usage().c_str(), usageOfLines().c_str());
        return 2;
    }
}
