// The 3D chest in the opening window: its arrival, movements and light.
#pragma once

#include <vector>

#include "engine/animation/StateMachine.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/frame/Tween.h"
#include "engine/render/Camera.h"
#include "engine/render/effects/ParticleSystem.h"
#include "game/core/Common.h"

namespace game {

class ChestAnimation : public Component {
  public:
    Ref<TimelinePlayer> playableDirector; // plays the arrival
    Ref<StateMachine> animator;
    Ref<Camera> chestCamera;
    std::vector<Ref<Renderer>> Rays; // wide ones behind the lid, narrow ones in front of it
    // Spots of light: a wide and a narrow one on the ground, and one on the gold.
    std::vector<Ref<Renderer>> Pools;
    Ref<ParticleSystem> Sparks, Coins;
    Ref<Renderer> Shadow;
    std::vector<Color> colours; // colours of the chest, by its grade from 1 to 6
    std::vector<Color> lights;  // colours of light, by grade of the reward; golden for low grades

    // Returns the picture of the chest, in the shape of the screen. Call it in each frame, because the screen
    // may be resized.
    std::shared_ptr<RenderTexture> Picture();

    void Arrive(int grade);                         // `grade` sets the chest's colour
    static constexpr float kLandingSeconds = 0.48f; // seconds from `Arrive` until the chest hits the ground
    bool IsArriving() const { return playableDirector->Playing(); }
    void PlayAnim(const std::string& name); // "DaiJi" = idle, "BoxOpen", "ZaiCiDakai" = open again
    static constexpr float kRattleSeconds = 0.95f;
    void Rattle(int grade);        // shakes the closed chest, with light of that grade
    void SetEffect(int grade);     // shows a burst of light, sparks and coins; 0 = no light
    void DimLight();               // call it when the reward is shown
    void Shake(float degrees);     // shakes the camera
    void StepAside(float seconds); // moves the chest to the left, to make room for the cards
    Vector2 Mouth() const;         // where cards come out, 0 to 1 from the screen's lower left corner

    void OnCreated() override;
    void OnDisabled() override;
    REFLECT(ChestAnimation, Component, playableDirector, animator, chestCamera, Rays, Sparks, Shadow, colours,
            lights, Pools, Coins)

  private:
    Ref<SceneObject> SetLightColour(int grade); // returns the parent of the rays and sets the light's colour
    void SetLightStrength(float strength);
    std::shared_ptr<RenderTexture> picture_;
    std::shared_ptr<Environment> sceneEnvironment_;
    std::shared_ptr<Environment> litEnvironment_; // a copy that is tinted by the chest's light
    Vector3 cameraRestAngles_{0};
    Tween lightGrowth_, lightFade_, cameraShake_;
    Color lightColour_;
    float lightStrength_ = 0;
};

} // namespace game
