#include "game/spare/core/DeviceSwitches.h"

#include "engine/frame/Time.h"
#include "engine/scene/World.h"
#include "engine/services/Screen.h"
#include "game/core/GamePlay.h"

namespace game {

REGISTER_COMPONENT(QualityObj_CamareHDR)
REGISTER_COMPONENT(QualityObj_PostProcessLayer)
REGISTER_COMPONENT(QualityObj_PostProcessVolume)
REGISTER_COMPONENT(AntiAliasingObj)
REGISTER_COMPONENT(FpsShow)

void QualityObj_CamareHDR::Init() {
    if (!camera) camera = Get<Camera>();
}
void QualityObj_CamareHDR::SetObj(Quality level) {
    allowHDR = camera && IsActiveAt(level);
}

FPS::FPS() : lastInterval(Time::realTime) {
    GamePlay::Instance()->OnGameFixUpdate.Add(this, &FPS::Sample);
}
FPS::~FPS() {
    if (Ref<GamePlay> gamePlay = GamePlay::Instance()) gamePlay->OnGameFixUpdate.Remove(this, &FPS::Sample);
}

void FPS::Sample() {
    ++frames;
    const double seconds = Time::realTime - lastInterval;
    if (seconds <= updateInterval) return;
    fps = static_cast<float>(frames / seconds);
    frames = 0;
    lastInterval = Time::realTime;
    reachingCount = fps >= minFps ? reachingCount + 1 : 0;
}

void FpsShow::OnCreated() {
    if (!mIsShow || mInstance) return Destroy(object);
    mInstance = this;
    KeepAcrossScenes(object);
    mPosition = {Position.x * static_cast<float>(Screen::Width()),
                 Position.y * static_cast<float>(Screen::Height()), 1000, 500};
}

void FpsShow::OnStarted() {
    if (mTargetFps > 0) Device::SetFPS(mTargetFps);
    mLastFrameTime = static_cast<int64_t>(Time::realTime * 1000);
}

void FpsShow::OnUpdate() {
    ++mFrameCount;
    const auto now = static_cast<int64_t>(Time::realTime * 1000);
    if (now - mLastFrameTime < 1000) return;
    mLastFps = mFrameCount * 1000 / (now - mLastFrameTime);
    mFrameCount = 0;
    mLastFrameTime = now;
}

} // namespace game
