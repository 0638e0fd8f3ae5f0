#pragma once

#include "base/Describe.h"
#include "engine/objects/Component.h"

#include <glm/glm.hpp>

#include <vector>

namespace vorlan {

// Flat shapes with hard, hand-cut edges: white heart, coloured body, darker rim. Drawn in this order.
enum class EffectShape { Flare, Glow, Beam, Ring, Puff, Slash, Star, Streak, Bolt, Bubble, Leaf, Count };
VORLAN_DESCRIBE_ENUM(EffectShape, Flare, Glow, Beam, Ring, Puff, Slash, Star, Streak, Bolt, Bubble, Leaf)

// One of them, facing the camera. As the graphics card reads it.
struct EffectSprite {
    glm::vec3 position;
    float angle;  // in radians
    glm::vec2 halfSize;
    float shape;
    float age;         // 0..1
    glm::vec4 colour;  // with opacity
};

// A part of an effect: so many sprites of one shape. Pairs of numbers are the least and the most, drawn for each sprite.
struct ParticleLayer {
    EffectShape shape = EffectShape::Puff;
    int count = 1;                 // at once when it begins
    float rate = 0;                // and each second after that
    glm::vec2 delay{0, 0};         // seconds until a sprite appears
    glm::vec2 life{0.35f, 0.35f};  // seconds
    glm::vec3 offset{0};
    glm::vec2 direction{0, 0};  // degrees against the clock from the right
    glm::vec2 start{0, 0};      // how far from the middle it appears
    glm::vec2 travel{0, 0};     // how far it flies, fast at first
    glm::vec3 drift{0};         // units a second
    float gravity = 0;
    glm::vec2 width{0.2f, 0.2f};  // half of it
    glm::vec2 height{0, 0};       // half of it; 0: the same as the width
    float grows = 1;              // size at the end, as a part of that at the beginning
    float pops = 0;               // the share of its life in which it grows from nothing
    bool isTurned = false;        // along its direction, else upright
    glm::vec2 turn{0, 0};         // degrees beside that
    glm::vec4 colour{1};
    float startColourShare = 0;  // of the effect's start colour
    float fadesFrom = 0.6f;      // of its life
};
VORLAN_DESCRIBE(ParticleLayer, (),
    (shape, count, rate, delay, life, offset, direction, start, travel, drift, gravity, width, height, grows, pops,
        isTurned, turn, colour, startColourShare, fadesFrom))

// Plays whenever its object is activated, so that pooled copies need nothing else.
class ParticleSystem : public Component {
public:
    std::vector<ParticleLayer> layers;
    float duration = 0;  // how long it emits; the first burst comes at once
    bool loops = false;
    bool playsWhenEnabled = true;
    bool follows = false;  // sprites stay with the object, where others stay behind
    glm::vec4 startColour{1};

    void Play();
    void Stop();          // everything vanishes
    void StopEmitting();  // what flies lives on; its children too
    bool IsPlaying() const { return isEmitting || !particles.empty(); }
    bool IsAlive(bool withChildren = true) const;

    void AddTo(std::vector<EffectSprite>& sprites) const;

private:
    struct Particle {
        size_t layer;
        float age, life;   // in seconds; a negative age waits
        glm::vec3 origin;  // in the world, or seen from the object that it follows
        float direction, start, travel, turn;
        glm::vec2 halfSize;
    };
    void OnEnable() override;
    void OnDisable() override { Stop(); }
    void OnLateFrame() override;
    void Burst();
    void Emit(size_t layer, int count);

    std::vector<Particle> particles;
    std::vector<float> owed;  // parts of sprites that a rate hasn't added up to yet
    float time = 0;
    bool isEmitting = false;
    bool isFresh = false;  // its first burst comes late in the frame: by then its object is where it shall be
};

}  // namespace vorlan
