#include "game/core/Device.h"

#include <algorithm>

#include "engine/render/Painter.h"
#include "engine/services/Application.h"
#include "engine/services/Hardware.h"
#include "engine/services/Screen.h"
#include "game/core/CoreEvents.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/core/Kept.h"

namespace game {

REGISTER_COMPONENT(QualityObj)
REGISTER_COMPONENT(QualityObj_HighLight)
REGISTER_COMPONENT(SceneLightControlObj)

namespace {

Quality current = Quality::High;

void SetPixels(float width, float height) {
    const int w = static_cast<int>(width), h = static_cast<int>(height);
    GameDebug::Log(
        FormatText("Original {0}:{1} Now {2}:{3}", Device::originWidth, Device::originHeight, w, h));
    Screen::SetResolution(w, h);
}

} // namespace

Quality Device::quality() {
    return current;
}

void Device::InitFPSAndQuality() {
    originWidth = Screen::Width();
    originHeight = Screen::Height();
    if (kQuality.IsThere()) return SetQuality(kQuality);

    const Hardware& device = Hardware::This();
    GameDebug::Log(device.model, device.name, device.type, device.identifier, device.processor,
                   device.processors, device.processorMegahertz, device.graphicsApi, device.graphicsName,
                   device.graphicsVendor, device.memoryMegabytes, device.graphicsMemoryMegabytes);
    SetQuality(CheckAndroidPerformance(device.memoryMegabytes, device.graphicsMemoryMegabytes));
}

Quality Device::CheckAndroidPerformance(int memory, int graphics) {
    if (memory <= 2048 || graphics <= 1024) return Quality::Low;
    if (memory <= 4096) return Quality::Medium;
    if (graphics >= 4096) return Quality::VeryHigh;
    if (graphics >= 3072) return Quality::High;
    return Quality::Low; // much memory, but a weak graphics chip
}

void Device::SetResolutionWidth(float width) {
    const auto w = static_cast<float>(originWidth), h = static_cast<float>(originHeight);
    if (w >= width) SetPixels(width, width / w * h);
}
void Device::SetResolutionHeight(float height) {
    const auto w = static_cast<float>(originWidth), h = static_cast<float>(originHeight);
    if (h >= height) SetPixels(height / h * w, height);
}
void Device::SetResolution(float factor) {
    Screen::SetResolution(static_cast<int>(static_cast<float>(originWidth) * factor),
                          static_cast<int>(static_cast<float>(originHeight) * factor));
}
void Device::SetFPS(int framesPerSecond) {
    Application::SetFrameRate(framesPerSecond);
}

void Device::SetQuality(Quality quality) {
    GameDebug::Log("Device:SetQuality" + std::to_string(static_cast<int>(quality)));
    current = quality;
    Painter::Current().SetQuality(std::clamp(static_cast<int>(quality), 0, 3));
    EventCenter::Dispatch(ConstKey::Event_DeviceQualityChanged, quality);
    kQuality = quality;
    if (quality < Quality::Low || quality > Quality::VeryHigh) return;
    SetResolutionWidth(quality == Quality::VeryHigh ? 1080 : quality == Quality::High ? 900 : 720);
    SetFPS(60);
}

void QualityObj::OnStarted() {
    Init();
    SetObj(Device::quality());
    EventCenter::GetEvent(ConstKey::Event_DeviceQualityChanged)->Register(this, &QualityObj::SetObj);
}

void QualityObj::OnDestroyed() {
    EventCenter::GetEvent(ConstKey::Event_DeviceQualityChanged)->Unregister(this, &QualityObj::SetObj);
}

bool QualityObj::Has(Quality level) const {
    return std::ranges::find(qualities, level) != qualities.end();
}

void QualityObj_HighLight::SetObj(Quality level) {
    GameDebug::Log(Has(level) ? "Device:打开光源" : "Device:关闭光源");
    if (Ref<Light> light = Get<Light>()) light->SetEnabled(Has(level));
}

} // namespace game
