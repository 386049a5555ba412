// Many small things that fly, fade and end: blood, dust, smoke, leaves. They are pictures that turn to the
// viewer, or small meshes.
//
// Sizes, speeds and gravity follow the object's scale, colours and ages the scaled time. Their chance is
// their own: a hunt that is played again rolls the same luck however much dust there is.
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
    float seconds = 1; // of one round
    float startDelay = 0;
    bool loops = false, playOnEnabled = true;
    float rate = 0;    // new ones a second
    int burst = 0;     // and at the start of each round
    int most = 200;    // alive at once
    float slowest = 0; // share of real time at which it still moves while the game nearly stands still

    // ---- Where and whither: along this object's forward axis ----
    ParticleShape shape = ParticleShape::Cone;
    Vector3 extent{0};   // half the box; x: radius of the cone's foot or the ball
    float angle = 20;    // of the cone, degrees from its middle
    bool inWorld = true; // those that fly stay behind when this object moves

    // ---- What: each gets a value between the two ----
    Vector2 lifetime{0.5f, 1}, speed{1, 2}, size{0.1f, 0.2f}, turn{0, 0}; // turn: degrees a second
    Color color, colorB;                                                  // tints, between the two
    float gravity = 0;          // metres a second, each second, downwards
    float drag = 0;             // share of the speed lost a second
    Curve sizeOverLife;         // times the size; 1 when empty
    Curve alphaOverLife;        // times the alpha; without one they fade over their last third
    float stretch = 0;          // longer along their way, seconds of it
    std::shared_ptr<Mesh> mesh; // instead of pictures

    // Each with the systems below this object.
    void Play();
    void Stop(); // those that fly end by themselves
    void Pause();
    void Clear(); // stops, and nothing is left

    bool IsPlaying() const { return state_ != State::Stopped || !flying_.empty(); }
    int Count() const { return static_cast<int>(flying_.size()); }
    void Emit(int count); // now, besides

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
        Vector3 at, way;
        float age, life, size, angle, turn;
        Color color;
    };
    float Chance(float from, float to);
    void Advance(float dt);
    void Make();
    template <class F>
    void Each(F&& call);

    State state_ = State::Stopped;
    float time_ = 0, due_ = 0; // since the start, its delay included; particles still owed
    bool burstDone_ = false;
    uint32_t chance_ = 0;
    std::vector<Particle> flying_;
    MeshBuffers buffers_;
};

} // namespace engine
