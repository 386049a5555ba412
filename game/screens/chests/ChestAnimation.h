// The chest that is opened, in three dimensions: how it comes, moves and shines.
#pragma once

#include <vector>

#include "engine/animation/StateMachine.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/frame/Tween.h"
#include "engine/render/Camera.h"
#include "engine/render/effects/ParticleSystem.h"
#include "game/core/Common.h"

namespace game {

class ChestAnimation : public engine::Component {
  public:
    Ref<TimelinePlayer> playableDirector; // its arrival
    Ref<StateMachine> animator;
    Ref<Camera> chestCamera;
    std::vector<Ref<engine::Renderer>> Rays; // wide ones behind the lid, narrow ones before it
    // Where light falls: on the ground, wide and narrow, and on the gold.
    std::vector<Ref<engine::Renderer>> Pools;
    Ref<ParticleSystem> Sparks, Coins;
    Ref<engine::Renderer> Shadow;
    std::vector<Color> colours; // of the classes 1 to 6
    std::vector<Color> lights;  // that tell of such a thing: plain ones shine like the gold below them

    // As large as the screen, which may change: ask for it in each frame. The chest is as large on all of
    // them.
    std::shared_ptr<RenderTexture> Picture();

    void Arrive(int grade);                // of the chest: its colour
    static constexpr float kLands = 0.48f; // seconds after it was sent
    bool Arriving() const { return playableDirector->Playing(); }
    void PlayAnim(const std::string& name); // "DaiJi", "BoxOpen", "ZaiCiDakai"
    static constexpr float kRattle = 0.95f; // seconds
    void Rattle(int grade);                 // shut, with light of that class that wants out
    void SetEffect(int grade);              // it bursts out; 0: none
    void Calm();                            // little of it stays
    void Shake(float degrees);              // the ground does
    void StepAside(float seconds);          // makes room for the cards at the right
    Vector2 Mouth() const; // where cards come from, as shares of the screen from its lower left corner

    void OnCreated() override;
    void OnDisabled() override;
    REFLECT(ChestAnimation, engine::Component, playableDirector, animator, chestCamera, Rays, Sparks, Shadow,
            colours, lights, Pools, Coins)

  private:
    Ref<SceneObject> LightOf(int grade); // the rays, in its colour
    void Light(float strength);
    std::shared_ptr<RenderTexture> picture_;
    std::shared_ptr<engine::Environment> plain_, lamp_; // what shines in the chest falls on it, too
    Vector3 view_{0};                                   // where the camera looks when nothing shakes
    Tween grows_, fades_, shakes_;
    Color light_;
    float strength_ = 0;
};

} // namespace game
