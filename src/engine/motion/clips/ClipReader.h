#pragma once

#include "engine/motion/clips/Clip.h"
#include "engine/object/reading/JsonFile.h"

namespace engine {

// Makes a clip from its JSON text. What it can't read it names in the log and leaves out.
class ClipReader {
public:
    ClipReader(std::string_view file, std::string_view json) : _file(file, json) {}

    Ref<Clip> read() const;

private:
    void readTracks(Clip &clip, std::string_view object, const ValueMap &tracks) const;
    void readCalls(Clip &clip, const ValueList &calls) const;
    bool readKey(Animated animated, const Value &value, Clip::Key &key) const;

    JsonFile _file;
};

} // namespace engine
