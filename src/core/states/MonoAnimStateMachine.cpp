/*
 * Picks the clips listed under the name of the current state's object, plays the one of the kind
 * asked for and passes its end on to the stored callback.
 */
#include "core/states/MonoAnimStateMachine.h"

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
    // Both names are folded, so a difference in case doesn't matter.
    const auto found = std::ranges::find_if(
        _stateAnimClips, [&](const StateAnims &anims) { return unicode::fold(anims.stateName()) == name; });
    if (found == _stateAnimClips.end() || !found->stateAnim(animType)) {
        if (callback)
            callback();
        return false;
    }
    // Stored before `play`, so that a clip that ends at once finds it.
    _animCallback = std::move(callback);
    _player.setUp(stateObject(), found->animsCollection());
    return _player.play(animType, this, [this] { InvokeCallback(); });
}

void MonoAnimStateMachine::onFrame() {
    MonoStateMachine::onFrame();
    _player.goOnUnseen();
}

void MonoAnimStateMachine::InvokeCallback() {
    // Emptied before the call, because the callback may start the next clip and store a callback
    // of its own, which must not be wiped out afterwards.
    if (const auto callback = std::exchange(_animCallback, nullptr))
        callback();
}

Ref<Clip> MonoAnimStateMachine::StateAnims::stateAnim(const std::string &animType) const {
    const auto found = _anims.find(animType);
    return found == _anims.end() ? nullptr : found->second;
}
