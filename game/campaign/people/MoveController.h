// Makes a person walk over the land, and pauses the walk. Does nothing if the person's model has no
// `NavAgent`.
//
//     ctrl.MoveCtrl->MoveTo(door, 0.5f);
//     if (ctrl.MoveCtrl->IsMoveEnd(0.2f)) …
#pragma once

#include "engine/audio/SoundSource.h"
#include "engine/frame/Routine.h"
#include "engine/navigation/NavAgent.h"
#include "game/core/Common.h"

namespace game {

class HumanBase;

class MoveController : public Object {
  public:
    explicit MoveController(HumanBase& owner);

    Ref<NavAgent> navMeshAgent;
    bool useTweenerMove = false;  // something else moves the person
    Ref<SoundSource> audioSource; // the sound of a vehicle's motor, at the person's place
    bool onMove = false, pauseMove = false, freezePauseMove = false;

    void MoveTo(Vector3 destination);
    void MoveTo(Vector3 destination, float stopDis); // stops `stopDis` metres before the destination
    bool IsMoveEnd(float tolerance) const; // also true up to `tolerance` metres before the stopping distance
    void StopMove();
    void PauseMove();
    void ResumeMove();
    void FreezePauseMove(); // when everybody is frozen
    void FreezeResumeMove();
    void OnHurt(); // pauses the walk, except in a duel
    void OnDie();

    void EnableNavMesh();
    void DisableNavMesh();
    void RemoveNavMesh();
    Routine UpdatePosition(); // unused; enables the agent for a frame

    float SetSpeed(float speed);
    void AddSpeed(float factor); // multiplies the speed
    void SetStopDistance(float metres);
    void SetAngularSpeed(float degreesPerSecond);
    void SetAccelerationSpeed(float acceleration);
    float GetCurrentSpeed() const { return navMeshAgent ? navMeshAgent->CurrentSpeed() : 0; }
    Vector3 GetCurrentVelocity() const { return navMeshAgent ? navMeshAgent->Velocity() : Vector3(0); }
    float GetAngularSpeed() const { return navMeshAgent ? navMeshAgent->angularSpeed : 0; }
    bool IsOnNavMesh() const { return navMeshAgent && navMeshAgent->OnMesh(); }
    void ResetPath();

    void AudioStart(); // from now on, `audioSource` follows the player's volume for effects
    void MuteAudio(bool isMuted);

  private:
    bool IsAgentActive() const; // the agent exists, is enabled, and isn't stopped
    void SetCarSound(bool isOn);
    void ChangeVolume(); // sets `audioSource` to the player's volume for effects

    HumanBase& owner_;
    Vector3 destinationBeforePause_{0};
};

} // namespace game
