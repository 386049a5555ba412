// Emits particles: blood, dust, smoke, leaves. Each is a picture that faces the camera, or a small mesh.
//
// Sizes, speeds and gravity are multiplied by the object's scale. Each system has its own random numbers, so
// that particles never change the course of a hunt that is played again.
#pragma once

#include "engine/base/Curve.h"
#include "engine/render/Renderer.h"
#include "engine/render/models/Mesh.h"
#include "engine/render/models/MeshBuffers.h"

namespace engine {

REFLECT_ENUM(ParticleShape, Point, Cone, Ball, Box)

class ParticleSystem : public Renderer {
  public:
    ParticleSystem() { throwsShadow = false; }

    // ---- When ----
    float seconds = 1; // emits this long; then it stops or, if `loops`, starts again
    float startDelay = 0;
    bool loops = false, playOnEnabled = true;
    float rate = 0;    // particles per second
    int burst = 0;     // additional particles at each start
    int most = 200;    // maximum number at the same time
    float slowest = 0; // minimum speed while the game is in slow motion, as a fraction of real time

    // ---- Where they start. Cones and boxes send them along this object's forward axis ----
    ParticleShape shape = ParticleShape::Cone;
    Vector3 extent{0};   // half the size of the box; x is the radius of the ball or of the cone's base
    float angle = 20;    // of the cone, in degrees between its axis and its side
    bool inWorld = true; // whether existing particles stay behind when this object moves

    // ---- What they are. Each particle gets random values between the two limits ----
    Vector2 lifetime{0.5f, 1}, speed{1, 2}, size{0.1f, 0.2f}, turn{0, 0}; // turn: degrees per second
    Color color, colorB;
    float gravity = 0;          // downwards, in metres per second squared
    float drag = 0;             // fraction of the speed that is lost per second
    Curve sizeOverLife;         // factor for the size; empty = 1
    Curve alphaOverLife;        // factor for the alpha; empty = fade out in the last third of their life
    float stretch = 0;          // lengthens pictures by the distance that they fly in this many seconds
    std::shared_ptr<Mesh> mesh; // drawn instead of pictures

    // These four include the particle systems of all child objects.
    void Play();
    void Stop(); // emits no more; existing particles live to their end
    void Pause();
    void Clear(); // stops and removes all particles

    bool IsPlaying() const { return state_ != State::Stopped || !particles_.empty(); }
    int Count() const { return static_cast<int>(particles_.size()); }
    void Emit(int count); // additional particles, at once

    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateUpdate() override;
    Bounds WorldBounds() const override;
    void Draw(DrawList& list) override;

    REFLECT(ParticleSystem, Renderer, seconds, startDelay, loops, playOnEnabled, rate, burst, most, slowest,
            shape, extent, angle, inWorld, lifetime, speed, size, turn, color, colorB, gravity, drag,
            sizeOverLife, alphaOverLife, stretch, mesh, Play, Stop, Pause, Clear, Emit)

  private:
    enum class State { Stopped, Playing, Paused };
    struct Particle {
        Vector3 position, velocity;
        float age, lifetime, size, angle, turnSpeed;
        Color color;
    };
    float RandomBetween(float from, float to);
    void AdvanceParticles(float dt);
    void AddParticle();
    template <class F>
    void ForEachSystem(F&& action);

    State state_ = State::Stopped;
    // Seconds since the start, and the fraction of a particle that is left over for the next frame.
    float elapsedSeconds_ = 0, dueParticles_ = 0;
    bool isBurstDone_ = false;
    uint32_t randomState_ = 0;
    std::vector<Particle> particles_;
    MeshBuffers buffers_;
};

} // namespace engine
