#pragma once

#include "core/states/MonoStateMachine.h"
#include "engine/motion/clips/ClipPlayer.h"

// Clips by their kind.
using StringAnimationDictionary = engine::ClipPlayer::Clips;

// A machine whose state objects have clips of their own, by kind: "in", "out", "idle".
class MonoAnimStateMachine : public MonoStateMachine {
    REGISTERED;

public:
    // The machine itself tells when a clip has ended, so its states need nothing of their own.
    using MonoAnimState = MonoState;

    // The clips of one state's object.
    class StateAnims : public engine::Registered {
        REGISTERED;

    public:
        const std::string &stateName() const { return _stateName; }
        const StringAnimationDictionary &animsCollection() const { return _anims; }
        engine::Ref<engine::Clip> stateAnim(const std::string &animType) const; // none without one of that kind

    private:
        std::string _stateName;
        StringAnimationDictionary _anims;
    };

    // Plays a clip of the current state in place of the one that plays. Without such a clip it says false, and the
    // callback comes at once. A looping clip never calls back. The clip plays to its end also when its state is left.
    bool runStateAnim(const std::string &animType, std::function<void()> callback = {});
    // Tells whoever waits for the clip that it has ended.
    void InvokeCallback();
    const engine::ClipPlayer &player() const { return _player; }

protected:
    void onFrame() override;

private:
    std::vector<StateAnims> _stateAnimClips;
    engine::ClipPlayer _player;
    std::function<void()> _animCallback;
};
