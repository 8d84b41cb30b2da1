/*
 * Works out how loud and how fast the groups sound, from a mix that moves between snapshots, the
 * parameters and the pause. toSnapshot() sets the goal of a move, step() carries it on, and
 * volume() and pitch() give the present result.
 */
#include "engine/audio/Mixer.h"

#include "engine/base/Log.h"
#include "engine/base/Static.h"

namespace engine {

namespace {

using Mix = std::array<float, 5>; // volumes, by group

// The columns follow the order of MixerGroup, because volume() uses the group as the index; a new
// group needs a column here and a larger Mix.
const std::map<std::string, Mix, std::less<>> snapshots = {
    {"Base", {1, 1, 1, 1, 1}},
    {"TransitionMusicOn", {1, 1, 1, 1, 1}},
    {"TransitionMusicOff", {1, 1, 0, 1, 1}},
    {"VoicesCalled", {0.5f, 0.5f, 0.25f, 1, 0.25f}}, // room for whoever speaks
};

struct State {
    std::map<std::string, float, std::less<>> parameters = {
        {"SFXVolume", 0}, {"MusicVolume", 0}, {"VoicesVolume", 0}, {"MusicPitch", 1}};
    Mix now = snapshots.at("Base");
    Mix from = now;
    Mix to = now;
    float elapsed = 0;
    float duration = 0;
    bool isPaused = false;
};
Static<State> state;

// PriorityEffects falls to the default, so it is muted together with Effects.
const char *muteOf(MixerGroup group) {
    switch (group) {
    case MixerGroup::Music:
    case MixerGroup::Ambience:
        return "MusicVolume";
    case MixerGroup::Voices:
        return "VoicesVolume";
    default:
        return "SFXVolume";
    }
}

} // namespace

void Mixer::setParameter(std::string_view name, float value) {
    if (const auto parameter = state->parameters.find(name); parameter != state->parameters.end())
        parameter->second = value;
    else
        log::warning("the mixer has no parameter " + std::string(name));
}

float Mixer::parameter(std::string_view name) {
    const auto parameter = state->parameters.find(name);
    return parameter == state->parameters.end() ? 0 : parameter->second;
}

void Mixer::toSnapshot(std::string_view name, float seconds) {
    const auto snapshot = snapshots.find(name);
    if (snapshot == snapshots.end()) {
        log::warning("the mixer has no snapshot " + std::string(name));
        return;
    }
    // Starting from the present mix, not from the last goal, avoids a jump when one move cuts off
    // another.
    state->from = state->now;
    state->to = snapshot->second;
    state->elapsed = 0;
    state->duration = seconds;
    step(0);
}

float Mixer::volume(MixerGroup group) {
    if (state->isPaused)
        return 0;
    // The parameter is a mute and counts backwards: a mix of 0.25 with a parameter of 0.2 gives
    // 0.25 * 0.8 = 0.2.
    return state->now[std::size_t(group)] * (1 - std::clamp(parameter(muteOf(group)), 0.0f, 1.0f));
}

float Mixer::pitch(MixerGroup group) {
    return group == MixerGroup::Music ? parameter("MusicPitch") : 1;
}

void Mixer::step(float seconds) {
    state->elapsed += seconds;
    // A duration of 0 goes straight to 1, which also avoids a division by zero. One second into a
    // move of 4 seconds from 1 to 0.5, done is 0.25 and the volume 0.875.
    const float done = state->elapsed < state->duration ? state->elapsed / state->duration : 1;
    for (std::size_t group = 0; group < state->now.size(); ++group)
        state->now[group] = std::lerp(state->from[group], state->to[group], done);
}

void Mixer::setPaused(bool paused) {
    state->isPaused = paused;
}

} // namespace engine
