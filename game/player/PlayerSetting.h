// What the player has chosen: sound, vibration, aiming, language, and where the controls of the hunt lie.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/reflect/Type.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace game {

// Where one control of the hunt lies. Players' devices keep these as JSON under the names of the fields.
struct CustomInfo {
    std::string posX = "0", posY = "0";    // canvas units
    int32_t pellucidity = 100, size = 100; // percent
    std::string subject;                   // the control's name
    bool operator==(const CustomInfo&) const = default;
    REFLECT(CustomInfo, void, posX, posY, pellucidity, size, subject)
};

class PlayerSetting {
  public:
    static inline OfThisRun<PlayerSetting> playerSetting; // none before `Init`
    static AsyncLoadProcess Init(AsyncLoadProcess process);
    PlayerSetting();

    engine::Event<> OnAudioSetChanged;
    bool openAudio() const { return openAudio_; }
    void SetOpenAudio(bool on); // tells of it also when nothing has changed
    bool openEffect() const { return openEffect_; }
    void SetOpenEffect(bool on);
    bool OpenVibrate() const { return openVibrate_; }
    void SetOpenVibrate(bool on);
    const std::string& language() const { return language_; }
    void SetLanguage(const std::string& language);

    bool OpenBlood = true;
    double sensitivity = 0.5, gyroSensitivity = 1;
    bool activeGyro = true;
    void UpdatePlayerSetting(); // writes the row

    // ---- The controls' places ----
    void InitAllCustom(); // as saved, or as designed
    std::vector<std::shared_ptr<CustomInfo>> allCustomInfo, allCustomInfoPVP;
    // None for a control that isn't listed: it keeps its own place.
    std::shared_ptr<CustomInfo> GetCustom(const std::string& subject, bool isPvp) const;
    void RefCustomInfo(std::shared_ptr<CustomInfo> customInfo, bool isPVP);
    void SetCustomInfo(bool isPvp); // saves them
    void ReSetAllCustom(bool isPvp);
    static CustomInfo Designed(const std::string& subject, bool isPvp); // what it is reset to

  private:
    std::vector<std::shared_ptr<CustomInfo>>& Layout(bool isPvp) {
        return isPvp ? allCustomInfoPVP : allCustomInfo;
    }
    bool openAudio_ = true, openEffect_ = true, openVibrate_ = true;
    std::string language_;
};

} // namespace game
