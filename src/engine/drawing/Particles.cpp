/*
 * Plays effects made of layers of sprites. Play only winds the clock back and marks the effect as
 * fresh; OnLateFrame then makes the first burst, ages the particles, drops those past their life
 * and adds more by rate. After its birth a particle changes in nothing but its age, so AddTo can
 * work out place, size and colour afresh from the drawn numbers, the layer and the object, without
 * changing anything here.
 */
#include "engine/drawing/Particles.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/Random.h"

#include <glm/gtc/constants.hpp>

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(ParticleSystem, Component, (layers, duration, loops, playsWhenEnabled, follows, startColour),
    (Play, Stop, StopEmitting))

static float Draw(glm::vec2 range) { return RandomFloat(range.x, range.y); }

void ParticleSystem::OnEnable() {
    if (playsWhenEnabled) Play();
}

// What already flies isn't cleared and lives out beside the new sprites. Filling `owed` anew also
// fits it to the present number of layers.
void ParticleSystem::Play() {
    isEmitting = true;
    time = 0;
    owed.assign(layers.size(), 0);
    isFresh = true;
}

void ParticleSystem::Stop() {
    isEmitting = false;
    particles.clear();
}

void ParticleSystem::StopEmitting() {
    for (auto* system : Object().GetComponentsInChildren<ParticleSystem>(true)) system->isEmitting = false;
}

bool ParticleSystem::IsAlive(bool withChildren) const {
    if (!withChildren) return IsPlaying();
    auto systems = Object().GetComponentsInChildren<ParticleSystem>(true);
    return std::any_of(systems.begin(), systems.end(), [](ParticleSystem* system) { return system->IsPlaying(); });
}

void ParticleSystem::Burst() {
    isFresh = false;
    for (size_t i = 0; i < layers.size(); ++i) Emit(i, layers[i].count);
}

void ParticleSystem::Emit(size_t number, int count) {
    const ParticleLayer& layer = layers[number];
    for (int i = 0; i < count; ++i) {
        Particle particle{};
        particle.layer = number;
        // A delay is a negative age: with 0.2 drawn, the particle starts at -0.2, AddTo passes
        // over it until 0, and its full life still lies ahead.
        particle.age = -Draw(layer.delay);
        particle.life = std::max(Draw(layer.life), 0.001f);
        particle.origin = follows ? layer.offset : Object().transform.ToWorld(layer.offset);
        particle.direction = glm::radians(Draw(layer.direction));
        particle.start = Draw(layer.start);
        particle.travel = Draw(layer.travel);
        particle.turn = glm::radians(Draw(layer.turn));
        particle.halfSize.x = Draw(layer.width);
        particle.halfSize.y = layer.height.y > 0 ? Draw(layer.height) : particle.halfSize.x;
        particles.push_back(particle);
    }
}

void ParticleSystem::OnLateFrame() {
    const float seconds = Time().delta;
    if (isEmitting && isFresh) Burst();
    for (Particle& particle : particles) particle.age += seconds;
    std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.life; });
    if (!isEmitting) return;
    time += seconds;
    // With a duration of 0 this holds in the frame of the first burst, so without loops that burst
    // is all. When looping, Burst also clears the mark that Play sets; else the next frame would
    // burst again.
    if (time >= duration) {
        isEmitting = loops;
        if (!loops) return;
        Play();
        return Burst();
    }
    for (size_t i = 0; i < std::min(layers.size(), owed.size()); ++i) {
        // A rate of 24 over a frame of 0.0625 seconds owes 1.5: one sprite comes now, 0.5 is kept,
        // and the next such frame gives two.
        owed[i] += layers[i].rate * seconds;
        int whole = int(owed[i]);
        owed[i] -= float(whole);
        Emit(i, whole);
    }
}

void ParticleSystem::AddTo(std::vector<EffectSprite>& sprites) const {
    const glm::mat4 place = Object().transform.WorldMatrix();
    const float size = glm::length(glm::vec3(place[1]));
    const float turned = std::atan2(place[0].y, place[0].x);  // a mirrored or turned object takes its sprites along
    // An x axis that points straight left counts as a mirror, not as half a turn. Tilt then stays
    // 0, so that sprites swap left and right but aren't turned upside down.
    const float facing = place[0].x < 0 && std::abs(place[0].y) < 1e-4f ? -1.0f : 1.0f;
    const float tilt = facing < 0 ? 0 : turned;
    for (const Particle& particle : particles) {
        if (particle.age < 0 || particle.layer >= layers.size()) continue;
        const ParticleLayer& layer = layers[particle.layer];
        const float age = particle.age / particle.life;
        const float late = 1 - (1 - age) * (1 - age) * (1 - age);  // fast at first, then it settles
        const float direction = particle.direction + tilt;
        glm::vec3 way(std::cos(direction) * facing, std::sin(direction), 0);
        EffectSprite sprite{};
        const glm::vec3 origin = follows ? glm::vec3(place * glm::vec4(particle.origin, 1)) : particle.origin;
        sprite.position = origin + way * (particle.start + particle.travel * late) * size + layer.drift * particle.age;
        sprite.position.y -= layer.gravity * particle.age * particle.age / 2;
        sprite.angle = (layer.isTurned ? direction : tilt) + particle.turn;
        // Seen in the mirror, 30 degrees become 150 for a sprite along its direction, and -30 for
        // an upright one.
        if (facing < 0) sprite.angle = layer.isTurned ? glm::pi<float>() - sprite.angle : -sprite.angle;
        float growth = glm::mix(1.0f, layer.grows, age);
        if (layer.pops > 0) growth *= std::min(age / layer.pops, 1.0f);
        sprite.halfSize = particle.halfSize * (growth * size);
        sprite.shape = float(layer.shape);
        sprite.age = age;
        sprite.colour = layer.colour * glm::mix(glm::vec4(1), startColour, layer.startColourShare);
        // With fadesFrom at 0.6, an age of 0.8 leaves 0.2 / 0.4, half the opacity; the floor keeps
        // a fadesFrom of 1 from dividing by zero.
        if (age > layer.fadesFrom) sprite.colour.a *= (1 - age) / std::max(1 - layer.fadesFrom, 0.001f);
        if (facing < 0 && !layer.isTurned) sprite.halfSize.x = -sprite.halfSize.x;
        sprites.push_back(sprite);
    }
}

}  // namespace vorlan
