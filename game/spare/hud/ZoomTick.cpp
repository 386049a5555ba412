#include "game/spare/hud/ZoomTick.h"

#include "engine/audio/SoundClip.h"
#include "engine/base/Math.h"
#include "game/battle/BattleHuntController.h"
#include "game/online/phone/SDKManager.h"
#include "game/player/PlayerSetting.h"
#include "game/presentation/sound/AudioManager.h"

namespace game {

void ZoomTick::SliderChangeGenerateVibration(float value) {
    constexpr const char* kTickSound = "beijingtiaozheng";
    constexpr float timerInterval = 0.1f; // seconds from one vibration to the next
    constexpr int kStrongVibration = 5;
    const auto hundredths = static_cast<int>(RoundHalfEven(value * 100.0));
    const int sliderStep = hundredths / 5;
    if (hundredths == 0 || sliderStep == lastPoint) return;
    lastPoint = sliderStep;
    const auto playingClip = audioPlay ? audioPlay->audioSource->clip : nullptr;
    if (playingClip && playingClip->name == kTickSound) audioPlay->Stop(); // it may play another sound by now
    audioPlay = AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::UI_Effect, kTickSound);
    if (!PlayerSetting::playerSetting->OpenVibrate() || ignoreVibrate.Pending()) return;
    ignoreVibrate = After(timerInterval, engine::Clock::Real, [] {});
    if (Hunt().IsPlayerRound) SDKManager::Instance().MyCommonSDK.CretePredefinedC(kStrongVibration);
}

} // namespace game
