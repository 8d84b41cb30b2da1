#pragma once

#include "engine/motion/Clip.h"

namespace engine {

// Makes a clip from its JSON text. What it can't read it names in the log and leaves out.
class ClipReader {
public:
    explicit ClipReader(std::string_view file) : _file(file) {}

    Ref<Clip> read(std::string_view json);

private:
    void readTracks(Clip &clip, std::string_view object, const ValueMap &tracks) const;
    void readCalls(Clip &clip, const ValueList &calls) const;
    bool readKey(Animated animated, const Value &value, Clip::Key &key) const;
    void complain(const std::string &problem) const;

    std::string _file;
};

} // namespace engine
