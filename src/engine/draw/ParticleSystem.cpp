/*
 * Simulates particles in plain memory and draws each as one turned quad of a single mesh run.
 * Playing throws the burst at once; from then on each update moves what is in the air, adds what
 * the rate has come to owe and ends the emission when its duration is over. Whatever changes the
 * list also asks for a rebuild, since the quads are computed from it. Stopping leaves the list
 * alone, while disabling empties it.
 */
#include "engine/draw/ParticleSystem.h"

#include "engine/base/Time.h"
#include "engine/object/Register.h"

namespace engine {

REGISTER(ParticleSystem, Graphic) {
    field("sprite", &ParticleSystem::_sprite);
    field("playWhenEnabled", &ParticleSystem::_playWhenEnabled);
    field("burst", &ParticleSystem::_burst);
    field("rate", &ParticleSystem::_rate);
    field("duration", &ParticleSystem::_duration);
    field("lifetime", &ParticleSystem::_lifetime);
    field("speed", &ParticleSystem::_speed);
    field("direction", &ParticleSystem::_direction);
    field("spread", &ParticleSystem::_spread);
    field("gravity", &ParticleSystem::_gravity);
    field("size", &ParticleSystem::_size);
    field("endSize", &ParticleSystem::_endSize);
    field("startColour", &ParticleSystem::_startColour);
    field("endColour", &ParticleSystem::_endColour);
    field("angle", &ParticleSystem::_angle);
    field("spin", &ParticleSystem::_spin);
    method("play", &ParticleSystem::play);
    method("stop", &ParticleSystem::stop);
    method("setEmits", &ParticleSystem::setEmits);
}

// The seed comes from the object's identity, so systems with different identities draw different
// random numbers.
ParticleSystem::ParticleSystem() : _random(unsigned(handle().identity()) + 1) {
    setTakesTaps(false);
}

void ParticleSystem::play() {
    if (_playing)
        return;
    _playing = true;
    _played = _owed = 0;
    if (_emits)
        emit(_burst);
    // Without a rate there is nothing left to emit after the burst, so such a system counts as
    // stopped at once and can be played again right away.
    _playing = _rate > 0;
}

void ParticleSystem::stop() {
    _playing = false;
}

void ParticleSystem::enabled() {
    if (_playWhenEnabled)
        play();
}

void ParticleSystem::disabled() {
    stop();
    _particles.clear();
    rebuild();
}

void ParticleSystem::update() {
    const float seconds = Time::frame();
    // Moving comes before emitting, so new particles are first shown at age 0 where they were
    // made.
    if (!_particles.empty())
        move(seconds);
    if (!_playing)
        return;
    _played += seconds;
    if (_emits) {
        // Fractions are carried over: at a rate of 50 and frames of 0.016 seconds, the first frame
        // owes 0.8 and makes none, the second owes 1.6, makes one and keeps 0.6.
        _owed += _rate * seconds;
        const int due = int(_owed);
        _owed -= float(due);
        emit(due);
    }
    // The time also runs while emission is switched off, so a duration can pass without a
    // particle.
    if (_duration > 0 && _played >= _duration)
        stop();
}

float ParticleSystem::pick(glm::vec2 range) {
    return glm::mix(range.x, range.y, std::uniform_real_distribution<float>()(_random));
}

void ParticleSystem::emit(int count) {
    if (count <= 0)
        return;
    const Rect area = object().transform().rect();
    for (int i = 0; i < count; ++i) {
        // Half the spread lies on either side: direction 90 with spread 60 gives angles from 60 to
        // 120 degrees.
        const float way = glm::radians(_direction + pick({-0.5f, 0.5f}) * _spread);
        Particle &particle = _particles.emplace_back();
        particle.position = {pick({area.x, area.right()}), pick({area.y, area.top()})};
        particle.velocity = glm::vec2(std::cos(way), std::sin(way)) * pick(_speed);
        particle.angle = glm::radians(pick(_angle));
        particle.spin = glm::radians(pick(_spin));
        particle.size = pick(_size);
        particle.age = 0;
        // A life above zero keeps the division by it in fill() defined.
        particle.life = std::max(pick(_lifetime), 0.001f);
    }
    rebuild();
}

void ParticleSystem::move(float seconds) {
    for (Particle &particle : _particles) {
        particle.age += seconds;
        particle.velocity.y -= _gravity * seconds;
        particle.position += particle.velocity * seconds;
        particle.angle += particle.spin * seconds;
    }
    // Removing at the full age keeps age / life below 1 for what is drawn.
    std::erase_if(_particles, [](const Particle &particle) { return particle.age >= particle.life; });
    rebuild();
}

void ParticleSystem::fill(Mesh &mesh, const Rect &) {
    mesh.begin(_sprite ? _sprite->texture : nullptr);
    const Rect window = _sprite ? _sprite->window : Rect{0, 0, 1, 1};
    const float height = _sprite && _sprite->size.x > 0 ? _sprite->size.y / _sprite->size.x : 1;
    for (const Particle &particle : _particles) {
        const float part = particle.age / particle.life;
        const float half = particle.size * glm::mix(1.0f, _endSize, part) / 2;
        const glm::vec2 right = glm::vec2(std::cos(particle.angle), std::sin(particle.angle)) * half;
        // A quarter turn of the right vector, scaled by the picture's height over its width.
        const glm::vec2 up = glm::vec2(-right.y, right.x) * height;
        const std::uint32_t colour = mix(_startColour, _endColour, part).packed();
        mesh.vertices.push_back({particle.position - right - up, {window.x, window.top()}, colour});
        mesh.vertices.push_back({particle.position - right + up, {window.x, window.y}, colour});
        mesh.vertices.push_back({particle.position + right + up, {window.right(), window.y}, colour});
        mesh.vertices.push_back({particle.position + right - up, {window.right(), window.top()}, colour});
        ++mesh.runs.back().quads;
    }
}

} // namespace engine
