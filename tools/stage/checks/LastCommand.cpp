/*
 * Counts down the commands that match: with the number 3, the third call of `isReached` says true,
 * and later ones say false.
 */
#include "tools/stage/checks/LastCommand.h"

#include "tools/stage/Words.h"

namespace stage {

LastCommand LastCommand::read(Words &words) {
    LastCommand last;
    last._name = words.hasNumber() ? "" : words.word();
    last._number = last._name.empty() ? int(words.number()) : 1;
    return last;
}

bool LastCommand::isReached(std::string_view command) {
    return isSet() && (_name.empty() || _name == command) && --_number == 0;
}

} // namespace stage
