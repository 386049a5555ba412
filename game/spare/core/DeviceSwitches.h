// What else a scene may switch by the device's level, and how often it draws. Templates name them.
#pragma once

#include <string>

#include "engine/render/Camera.h"
#include "game/core/Device.h"

namespace game {

class QualityObj_CamareHDR : public QualityObj {
  public:
    MaybeRef<engine::Camera> camera; // none: the one beside it
    bool allowHDR = false;           // pictures have eight bits a colour on all levels
    void Init() override;
    void SetObj(Quality level) override;
    REFLECT(QualityObj_CamareHDR, QualityObj, camera)
};

// These stand in older scenes and switch nothing.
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
class AntiAliasingObj : public engine::Component {
  public:
    REFLECT(AntiAliasingObj, engine::Component)
};

// Measures how often the physics steps come, and whether that has been enough for a while.
class FPS {
  public:
    static constexpr double updateInterval = 0.5; // seconds
    static constexpr int targetFps = 60, targetReachingCount = 5, minFps = 30;

    FPS();
    ~FPS();
    FPS(const FPS&) = delete;

    float fps = 0;
    double lastInterval;
    int frames = 0, reachingCount = 0;
    bool IsReachRandom() const { return reachingCount >= targetReachingCount; }

    void Sample(); // one step
};

// Counts frames for who looks into the running game. There is one at most, and none where it isn't to show.
class FpsShow : public engine::Component {
  public:
    int mTargetFps = 0; // 0: as the game has it
    bool mIsShow = false, mIsShowQuality = false;
    Vector2 Position{0}; // shares of the screen
    std::string statsText;

    static inline Ref<FpsShow> mInstance;
    static inline int64_t mLastFps = 0;
    engine::Rect mPosition{};

    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate() override;

    REFLECT(FpsShow, engine::Component, mTargetFps, mIsShow, mIsShowQuality, Position, statsText)

  private:
    int64_t mFrameCount = 0, mLastFrameTime = 0; // milliseconds
};

} // namespace game
