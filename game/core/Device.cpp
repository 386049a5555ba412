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

Quality currentQuality = Quality::High;

void ApplyResolution(float width, float height) {
    const int pixelWidth = static_cast<int>(width), pixelHeight = static_cast<int>(height);
    GameDebug::Log(FormatText("Original {0}:{1} Now {2}:{3}", Device::originWidth, Device::originHeight,
                              pixelWidth, pixelHeight));
    Screen::SetResolution(pixelWidth, pixelHeight);
}

} // namespace

Quality Device::quality() {
    return currentQuality;
}

void Device::InitFPSAndQuality() {
    originWidth = Screen::Width();
    originHeight = Screen::Height();
    if (kQuality.IsThere()) return SetQuality(kQuality);

    const Hardware& hardware = Hardware::This();
    GameDebug::Log(hardware.model, hardware.name, hardware.type, hardware.identifier, hardware.processor,
                   hardware.processors, hardware.processorMegahertz, hardware.graphicsApi,
                   hardware.graphicsName, hardware.graphicsVendor, hardware.memoryMegabytes,
                   hardware.graphicsMemoryMegabytes);
    SetQuality(CheckAndroidPerformance(hardware.memoryMegabytes, hardware.graphicsMemoryMegabytes));
}

Quality Device::CheckAndroidPerformance(int memoryMegabytes, int graphicsMegabytes) {
    if (memoryMegabytes <= 2048 || graphicsMegabytes <= 1024) return Quality::Low;
    if (memoryMegabytes <= 4096) return Quality::Medium;
    if (graphicsMegabytes >= 4096) return Quality::VeryHigh;
    if (graphicsMegabytes >= 3072) return Quality::High;
    return Quality::Low; // much memory, but a weak graphics chip
}

void Device::SetResolutionWidth(float width) {
    const auto screenWidth = static_cast<float>(originWidth), screenHeight = static_cast<float>(originHeight);
    if (screenWidth >= width) ApplyResolution(width, width / screenWidth * screenHeight);
}
void Device::SetResolutionHeight(float height) {
    const auto screenWidth = static_cast<float>(originWidth), screenHeight = static_cast<float>(originHeight);
    if (screenHeight >= height) ApplyResolution(height / screenHeight * screenWidth, height);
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
    currentQuality = quality;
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

bool QualityObj::IsActiveAt(Quality quality) const {
    return std::ranges::find(qualities, quality) != qualities.end();
}

void QualityObj_HighLight::SetObj(Quality quality) {
    GameDebug::Log(IsActiveAt(quality) ? "Device:打开光源" : "Device:关闭光源");
    if (Ref<Light> light = Get<Light>()) light->SetEnabled(IsActiveAt(quality));
}

} // namespace game
