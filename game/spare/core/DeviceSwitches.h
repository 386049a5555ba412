// Components that depend on the device's quality level, and frame rate counters. No template uses them.
#pragma once

#include <string>

#include "engine/render/Camera.h"
#include "game/core/Device.h"

namespace game {

class QualityObj_CamareHDR : public QualityObj {
  public:
    MaybeRef<Camera> camera; // null = the camera on the same object
    bool allowHDR = false;   // has no effect: pictures have 8 bits per colour on all levels
    void Init() override;
    void SetObj(Quality level) override;
    REFLECT(QualityObj_CamareHDR, QualityObj, camera)
};

// These three do nothing. They exist so that templates can name them.
class QualityObj_PostProcessLayer : public QualityObj {
  public:
    void SetObj(Quality) override {}
    REFLECT(QualityObj_PostProcessLayer, QualityObj)
};
class QualityObj_PostProcessVolume : public QualityObj {
  public:
    void SetObj(Quality) override {}
    REFLECT(QualityObj_PostProcessVolume, QualityObj)
};
class AntiAliasingObj : public Component {
  public:
    REFLECT(AntiAliasingObj, Component)
};

// Measures the rate of physics steps, and whether it has been high enough for a while.
class FPS {
  public:
    static constexpr double updateInterval = 0.5; // seconds
    static constexpr int targetFps = 60, targetReachingCount = 5, minFps = 30;

    FPS();
    ~FPS();
    FPS(const FPS&) = delete;

    float fps = 0;
    double lastInterval;   // when the current measurement began, in real time
    int frames = 0;        // physics steps since `lastInterval`
    int reachingCount = 0; // successive measurements of at least `minFps`
    bool IsReachRandom() const { return reachingCount >= targetReachingCount; }

    void Sample(); // called at each physics step
};

// Counts frames per second, for debugging. Destroys its object if `mIsShow` is false or there already is an
// `FpsShow`.
class FpsShow : public Component {
  public:
    int mTargetFps = 0; // 0 = don't change the game's frame rate
    bool mIsShow = false, mIsShowQuality = false;
    Vector2 Position{0}; // as fractions of the screen
    std::string statsText;

    static inline Ref<FpsShow> mInstance;
    static inline int64_t mLastFps = 0; // frames per second at the last measurement
    Rect mPosition{};                   // `Position` in pixels, with a size

    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate() override;

    REFLECT(FpsShow, Component, mTargetFps, mIsShow, mIsShowQuality, Position, statsText)

  private:
    int64_t mFrameCount = 0, mLastFrameTime = 0; // frames since `mLastFrameTime`, which is in milliseconds
};

} // namespace game
