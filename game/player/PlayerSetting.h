// The player's settings: sound, vibration, aiming, language, and the positions of the hunt's controls.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/reflect/Type.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace game {

// The position and look of one control of the hunt. Don't rename the fields: players' devices store them as
// JSON.
struct CustomInfo {
    std::string posX = "0", posY = "0";    // canvas units
    int32_t pellucidity = 100, size = 100; // percent
    std::string subject;                   // the control's name
    bool operator==(const CustomInfo&) const = default;
    REFLECT(CustomInfo, void, posX, posY, pellucidity, size, subject)
};

class PlayerSetting {
  public:
    static inline OfThisRun<PlayerSetting> playerSetting; // null before `Init`
    static AsyncLoadProcess Init(AsyncLoadProcess process);
    PlayerSetting();

    Event<> OnAudioSetChanged;
    bool openAudio() const { return isMusicOn_; }
    void SetOpenAudio(bool isOn); // raises the event even if nothing has changed
    bool openEffect() const { return areSoundEffectsOn_; }
    void SetOpenEffect(bool isOn);
    bool OpenVibrate() const { return isVibrationOn_; }
    void SetOpenVibrate(bool isOn);
    const std::string& language() const { return language_; }
    void SetLanguage(const std::string& language);

    bool OpenBlood = true;
    double sensitivity = 0.5, gyroSensitivity = 1;
    bool activeGyro = true;
    void UpdatePlayerSetting(); // stores the settings

    // ---- Positions of the controls ----
    void InitAllCustom(); // loads the saved positions, or else the default ones
    std::vector<std::shared_ptr<CustomInfo>> allCustomInfo, allCustomInfoPVP;
    // Returns null for a control that isn't listed; it stays where it is.
    std::shared_ptr<CustomInfo> GetCustom(const std::string& subject, bool isPvp) const;
    void RefCustomInfo(std::shared_ptr<CustomInfo> customInfo, bool isPVP);
    void SetCustomInfo(bool isPvp); // saves the positions
    void ReSetAllCustom(bool isPvp);
    static CustomInfo DefaultPlace(const std::string& subject, bool isPvp); // the control's default position

  private:
    std::vector<std::shared_ptr<CustomInfo>>& ControlLayout(bool isPvp) {
        return isPvp ? allCustomInfoPVP : allCustomInfo;
    }
    bool isMusicOn_ = true, areSoundEffectsOn_ = true, isVibrationOn_ = true;
    std::string language_;
};

} // namespace game
