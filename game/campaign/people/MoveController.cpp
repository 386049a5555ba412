#include "game/campaign/people/MoveController.h"

#include <cmath>

#include "game/battle/BattleController.h"
#include "game/campaign/people/HumanBase.h"
#include "game/campaign/people/HumanView.h"
#include "game/core/EventCenter.h"
#include "game/presentation/sound/AudioController.h"
#include "game/presentation/sound/SoundEvents.h"

namespace game {

MoveController::MoveController(HumanBase& owner) : owner_(owner) {
    if (Ref<HumanView> view = owner.humanView()) navMeshAgent = view->Get<NavAgent>();
    if (!navMeshAgent) return;
    navMeshAgent->angularSpeed = 360;
    DisableNavMesh();
}

bool MoveController::IsAgentActive() const {
    return navMeshAgent && navMeshAgent->ActiveAndEnabled() && !navMeshAgent->isStopped;
}

// ---- Walking ----

void MoveController::MoveTo(Vector3 destination) {
    onMove = true;
    pauseMove = false;
    EnableNavMesh();
    if (!IsOnNavMesh()) return;
    navMeshAgent->isStopped = false;
    navMeshAgent->SetDestination(destination);
}

void MoveController::MoveTo(Vector3 destination, float stopDis) {
    SetCarSound(true);
    SetStopDistance(stopDis);
    MoveTo(destination);
}

bool MoveController::IsMoveEnd(float tolerance) const {
    if (!navMeshAgent || !navMeshAgent->ActiveAndEnabled()) return false;
    const float remainingDistance = navMeshAgent->RemainingDistance(),
                stopDistance = navMeshAgent->stoppingDistance;
    return (remainingDistance < stopDistance && navMeshAgent->CurrentSpeed() < 0.1f) ||
           std::abs(remainingDistance) <= stopDistance + tolerance;
}

void MoveController::StopMove() {
    if (std::exchange(onMove, false)) SetCarSound(false);
    if (audioSource) {
        MuteAudio(true);
        audioSource->Stop();
        EventCenter::GetEvent(ConstKey::Event_BGMuteAudio)->Unregister(this, &MoveController::MuteAudio);
        Destroy(audioSource->object);
    }
    if (!navMeshAgent || !navMeshAgent->ActiveAndEnabled()) return;
    navMeshAgent->isStopped = true;
    DisableNavMesh();
}

// ---- Pausing ----

void MoveController::PauseMove() {
    if (!IsAgentActive()) return;
    if (onMove) SetCarSound(false);
    pauseMove = true;
    destinationBeforePause_ = navMeshAgent->Destination();
    navMeshAgent->isStopped = true;
    navMeshAgent->ResetPath();
}

void MoveController::ResumeMove() {
    if (!navMeshAgent || !std::exchange(pauseMove, false)) return;
    EnableNavMesh();
    if (!navMeshAgent->ActiveAndEnabled() || !navMeshAgent->isStopped) return;
    if (onMove) SetCarSound(true);
    navMeshAgent->isStopped = false;
    navMeshAgent->SetDestination(destinationBeforePause_);
}

void MoveController::FreezePauseMove() {
    if (!IsAgentActive()) return;
    if (onMove) SetCarSound(false);
    if (audioSource) audioSource->Pause();
    navMeshAgent->isStopped = freezePauseMove = true;
}

void MoveController::FreezeResumeMove() {
    if (!navMeshAgent || !std::exchange(freezePauseMove, false)) return;
    if (audioSource) audioSource->Play();
    if (!navMeshAgent->ActiveAndEnabled() || !navMeshAgent->isStopped) return;
    if (onMove) SetCarSound(true);
    navMeshAgent->isStopped = false;
}

void MoveController::OnHurt() {
    if (BattleController::Instance().CurrentBattleType() != BattleType::Hunt) PauseMove();
}

void MoveController::OnDie() {
    StopMove();
    RemoveNavMesh();
}

// ---- The agent ----

void MoveController::EnableNavMesh() {
    if (navMeshAgent && !useTweenerMove) navMeshAgent->SetEnabled(true);
}
void MoveController::DisableNavMesh() {
    if (navMeshAgent) navMeshAgent->SetEnabled(false);
}
void MoveController::RemoveNavMesh() {
    if (navMeshAgent) Destroy(navMeshAgent);
}

Routine MoveController::UpdatePosition() {
    const Ref<MoveController> self(this);
    co_await EndOfFrame();
    if (self && !owner_.Info.isInVehicle) EnableNavMesh();
    co_await NextFrame();
    if (self) DisableNavMesh();
}

float MoveController::SetSpeed(float speed) {
    if (navMeshAgent) navMeshAgent->speed = speed;
    return speed;
}
void MoveController::AddSpeed(float factor) {
    if (navMeshAgent) navMeshAgent->speed *= factor;
}
void MoveController::SetStopDistance(float metres) {
    if (navMeshAgent) navMeshAgent->stoppingDistance = metres;
}
void MoveController::SetAngularSpeed(float degreesPerSecond) {
    if (navMeshAgent) navMeshAgent->angularSpeed = degreesPerSecond;
}
void MoveController::SetAccelerationSpeed(float acceleration) {
    if (navMeshAgent) navMeshAgent->acceleration = acceleration;
}
void MoveController::ResetPath() {
    if (navMeshAgent) navMeshAgent->ResetPath();
}

// ---- Sound ----

void MoveController::SetCarSound(bool isOn) {
    if (owner_.AiInfo.type != AISubType::Car) return;
    if (isOn)
        AudioController::Instance().Play(AudioName::Car_move, AudioType::CAR, true);
    else
        AudioController::Instance().Stop(AudioType::CAR);
}

void MoveController::ChangeVolume() {
    if (audioSource) audioSource->volume = AudioController::Instance().effectVolume();
}

void MoveController::AudioStart() {
    AudioController::Instance().OnEffectVolumeChanged.Add(this, &MoveController::ChangeVolume);
    ChangeVolume();
}

void MoveController::MuteAudio(bool isMuted) {
    if (!audioSource) return;
    if (!isMuted) return AudioStart();
    AudioController::Instance().OnEffectVolumeChanged.Remove(this, &MoveController::ChangeVolume);
    audioSource->volume = 0;
}

} // namespace game
