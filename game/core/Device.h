// The graphics quality and the resolution. At the first start, the quality depends on the device's memory;
// later the player can choose it. Each change raises `Event_DeviceQualityChanged`.
#pragma once

#include <vector>

#include "engine/render/light/Light.h"
#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

REFLECT_ENUM(Quality, Low, Medium, High, VeryHigh, Unknow)

class Device {
  public:
    static Quality quality();
    static void InitFPSAndQuality();
    static void SetQuality(Quality quality);
    static Quality CheckAndroidPerformance(int memoryMegabytes, int graphicsMegabytes);

    static inline int originWidth = 0, originHeight = 0; // the screen's own resolution
    // All three keep the aspect ratio. The first two do nothing if the screen is smaller.
    static void SetResolutionWidth(float width);
    static void SetResolutionHeight(float height);
    static void SetResolution(float factor);
    static void SetFPS(int framesPerSecond);
};

// A component of objects that only exist at some quality levels.
class QualityObj : public Component {
  public:
    std::vector<Quality> qualities;

    void OnStarted() override;
    void OnDestroyed() override;
    virtual void SetObj(Quality quality) { object->SetActive(IsActiveAt(quality)); }
    virtual void Init() {} // called before the first `SetObj`

    REFLECT(QualityObj, Component, qualities)

  protected:
    bool IsActiveAt(Quality quality) const;
};

// A component of lights that are only on at some quality levels.
class QualityObj_HighLight : public QualityObj {
  public:
    void SetObj(Quality quality) override;
    REFLECT(QualityObj_HighLight, QualityObj)
};

// A component of a ground's lamps. Battles switch them on at night, and off at other times of day.
class SceneLightControlObj : public Component {
  public:
    void SetObj(bool isOn) { object->SetActive(isOn); }
    REFLECT(SceneLightControlObj, Component)
};

} // namespace game
