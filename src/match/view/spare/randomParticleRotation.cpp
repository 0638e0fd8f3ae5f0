/*
 * Adds a random angle to the chosen axes in every frame in which the particle system isn't alive,
 * so that its next play starts turned another way.
 */
#include "match/view/spare/randomParticleRotation.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Random.h"
#include "engine/objects/SceneObject.h"

namespace vorlan {

VORLAN_COMPONENT(randomParticleRotation, Component, (x, y, z), ())

void randomParticleRotation::OnStart() { ps = Object().GetComponent<ParticleSystem>(); }

void randomParticleRotation::OnFrame() {
    if (!ps || ps->IsAlive()) return;
    // Axes that aren't chosen keep the angle they have.
    glm::vec3 turn = Object().transform.LocalEuler();
    if (x) turn.x += RandomFloat(0, 360);
    if (y) turn.y += RandomFloat(0, 360);
    if (z) turn.z += RandomFloat(0, 360);
    Object().transform.SetLocalEuler(turn);
}

}  // namespace vorlan
