// How well the device can draw. The level is chosen from its memory at the first start, later by the player;
// whoever looks different on another level hears "Event_DeviceQualityChanged".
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

    static inline int originWidth = 0, originHeight = 0; // what the device's screen has
    // Both keep its form, and never ask for more than it has.
    static void SetResolutionWidth(float width);
    static void SetResolutionHeight(float height);
    static void SetResolution(float factor);
    static void SetFPS(int framesPerSecond);
};

// Stands on objects that are only there on some levels.
class QualityObj : public engine::Component {
  public:
    std::vector<Quality> qualities;

    void OnStarted() override;
    void OnDestroyed() override;
    virtual void SetObj(Quality level) { object->SetActive(Has(level)); }
    virtual void Init() {} // before the first level

    REFLECT(QualityObj, Component, qualities)

  protected:
    bool Has(Quality level) const;
};

// Stands on lights that only some levels can afford.
class QualityObj_HighLight : public QualityObj {
  public:
    void SetObj(Quality level) override;
    REFLECT(QualityObj_HighLight, QualityObj)
};

// Stands on a ground's lights that a battle only wants at night.
class SceneLightControlObj : public engine::Component {
  public:
    void SetObj(bool open) { object->SetActive(open); }
    REFLECT(SceneLightControlObj, Component)
};

} // namespace game
