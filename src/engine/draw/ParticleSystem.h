#pragma once

#include "engine/draw/Graphic.h"
#include "engine/draw/Sprite.h"

#include <random>

namespace engine {

// Many small pictures that fly and fade: confetti, dust, sparkles. They begin anywhere in the object's rectangle, in a
// burst, steadily, or both, and are drawn where the object stands in the order of its canvas.
class ParticleSystem : public Graphic {
    REGISTERED;

public:
    ParticleSystem();

    // Emits from the beginning, burst included. One that still emits just goes on.
    void play();
    // Emits no more; what flies lives out its life.
    void stop();
    bool isPlaying() const { return _playing; }
    // Apart from playing: a system that plays with its emission off waits.
    bool emits() const { return _emits; }
    void setEmits(bool emits) { _emits = emits; }
    std::size_t count() const { return _particles.size(); } // in the air

    void enabled() override;
    void update() override;
    void disabled() override;

protected:
    void fill(Mesh &mesh, const Rect &area) override;

private:
    struct Particle {
        glm::vec2 position;
        glm::vec2 velocity;
        float angle;
        float spin;
        float size;
        float age;
        float life;
    };

    void emit(int count);
    void move(float seconds);
    float pick(glm::vec2 range);

    // Authored. Pairs are a lower and an upper end; each particle gets something in between.
    Ref<Sprite> _sprite;
    bool _playWhenEnabled = true;
    int _burst = 0;
    float _rate = 0;     // particles a second
    float _duration = 0; // of the steady emission; 0 goes on until it is stopped
    glm::vec2 _lifetime{1, 1};
    glm::vec2 _speed{100, 200};
    float _direction = 90; // degrees; 90 is up
    float _spread = 360;   // degrees around the direction
    float _gravity = 0;    // units a second, each second
    glm::vec2 _size{32, 32};
    float _endSize = 1; // in parts of the size at the beginning
    Colour _startColour;
    Colour _endColour = transparent;
    glm::vec2 _angle{0, 0};
    glm::vec2 _spin{0, 0}; // degrees a second

    bool _playing = false;
    bool _emits = true;
    float _played = 0; // seconds
    float _owed = 0;   // parts of particles that the rate has not yet made
    std::vector<Particle> _particles;
    std::minstd_rand _random;
};

} // namespace engine
