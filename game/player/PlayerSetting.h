// What the player has chosen: language, sound.
#pragma once

#include <memory>
#include <string>

#include "game/core/AsyncLoadProcess.h"

namespace game {

class PlayerSetting {
  public:
    static inline std::unique_ptr<PlayerSetting> playerSetting; // none before `Init`
    static AsyncLoadProcess Init(AsyncLoadProcess process);

    std::string language() const;
    void SetLanguage(const std::string& language);
    bool m_OpenAudio() const;
    void InitAllCustom() {} // how the player has arranged the hunt's buttons
};

} // namespace game
