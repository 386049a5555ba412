// Values that are stored between runs.
#pragma once

#include "engine/services/Kept.h"
#include "game/core/Common.h"
#include "game/core/ConstKey.h"
#include "game/core/Device.h"

namespace game {

inline const Kept<Quality> kQuality{"Quality"};
// Language of the title on the loading screen.
inline const Kept<std::string> kTitleLanguage{ConstKey::Language_LOGO};
inline const Kept<std::string> kVibrates{"Vibrate"}; // "True" or "False"; missing = on
// Whether the player has ever opened this ground. It then stays open.
inline Kept<bool> KeptOpenGround(const std::string& playerUid, int groundId) {
    return Kept<bool>("UserSetOnceUnlockHuntGround" + playerUid + std::to_string(groundId));
}

// ---- The player's account on the game server ----
inline const Kept<std::string> kServerUser{ConstKey::PlayerServerUID};
inline const Kept<std::string> kSessionEnd{ConstKey::PlayerServerEndTime}; // Unix seconds
inline const Kept<int> kSignInKind{ConstKey::FGALoginType};                // a `LoginType`
inline const Kept<bool> kAppleSignedIn{ConstKey::AppleLoginSuccess};
inline const Kept<bool> kFacebookSignedIn{ConstKey::FaceBookLoginSuccess};
inline const Kept<bool> kHasPlayed{ConstKey::IsNewUser}; // misnamed: true for players who aren't new
inline const Kept<std::string> kCloudSaveTime{ConstKey::UpDateDataVersion}; // when it was uploaded last

} // namespace game
