// Walks somebody over the land, and holds him for a while. Without a `NavAgent` on his model all of it does
// nothing.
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

    Ref<engine::NavAgent> navMeshAgent;
    bool useTweenerMove = false;  // something else moves him
    Ref<SoundSource> audioSource; // an engine that sounds where he is
    bool onMove = false, pauseMove = false, freezePauseMove = false;

    void MoveTo(Vector3 position);
    void MoveTo(Vector3 position, float stopDis);
    bool IsMoveEnd(float offset) const;
    void StopMove();
    void PauseMove();
    void ResumeMove();
    void FreezePauseMove(); // with everybody else
    void FreezeResumeMove();
    void OnHurt(); // he stops, but for a duel
    void OnDie();

    void EnableNavMesh();
    void DisableNavMesh();
    void RemoveNavMesh();
    Routine UpdatePosition(); // puts him back onto the land

    float SetSpeed(float speed);
    void AddSpeed(float times);
    void SetStopDistance(float metres);
    void SetAngularSpeed(float degrees);
    void SetAccelerationSpeed(float metres);
    float GetCurrentSpeed() const { return navMeshAgent ? navMeshAgent->CurrentSpeed() : 0; }
    Vector3 GetCurrentVelocity() const { return navMeshAgent ? navMeshAgent->Velocity() : Vector3(0); }
    float GetAngularSpeed() const { return navMeshAgent ? navMeshAgent->angularSpeed : 0; }
    bool IsOnNavMesh() const { return navMeshAgent && navMeshAgent->OnMesh(); }
    void ResetPath();

    void AudioStart(); // the engine follows the player's volume
    void MuteAudio(bool mute);

  private:
    bool IsRunning() const; // the agent is there, and neither switched off nor held
    void CarSound(bool on);
    void ChangeVolume();

    HumanBase& owner_;
    Vector3 prePoseDestination_{0};
};

} // namespace game
