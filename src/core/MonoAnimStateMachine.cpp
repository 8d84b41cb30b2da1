/*
 * Plays the animation clips authored for the state a machine is in, picked by the name of the
 * state's object.
 */
#include "core/MonoAnimStateMachine.h"

#include "engine/object/Register.h"
#include "engine/value/Unicode.h"

#include <algorithm>

using namespace engine;

REGISTER(MonoAnimStateMachine, MonoStateMachine) {
    field("_stateAnimClips", &MonoAnimStateMachine::_stateAnimClips);
}

REGISTER(MonoAnimStateMachine::StateAnims, Registered) {
    field("_stateName", &StateAnims::_stateName);
    field("_anims", &StateAnims::_anims);
}

bool MonoAnimStateMachine::runStateAnim(const std::string &animType, std::function<void()> callback) {
    const std::string name = stateObject() ? unicode::fold(stateObject()->name()) : std::string();
    // Both names are folded before they are compared, and the first entry that matches wins.
    // Without a match the player gets an empty set of clips and is still asked to play.
    const auto found = std::ranges::find_if(
        _stateAnimClips, [&](const StateAnims &anims) { return unicode::fold(anims.stateName()) == name; });
    _player.setUp(stateObject(), found == _stateAnimClips.end() ? ClipPlayer::Clips() : found->animsCollection());
    return _player.play(animType, this, std::move(callback));
}
