// What is remembered from one run to the next.
#pragma once

#include "engine/services/Kept.h"
#include "game/core/ConstKey.h"
#include "game/core/Device.h"

namespace game {

using engine::Kept;

inline const Kept<Quality> kQuality{"Quality"};
inline const Kept<std::string> kTitleLanguage{ConstKey::Language_LOGO}; // of the loading screen
inline const Kept<std::string> kVibrates{"Vibrate"};                    // "True"
// Grounds that were opened once stay so.
inline Kept<bool> KeptOpenGround(const std::string& player, int ground) {
    return Kept<bool>("UserSetOnceUnlockHuntGround" + player + std::to_string(ground));
}

// ---- Who plays, as the game's server knows him ----
inline const Kept<std::string> kServerUser{ConstKey::PlayerServerUID};
inline const Kept<std::string> kSessionEnd{ConstKey::PlayerServerEndTime}; // Unix seconds
inline const Kept<int> kSignInKind{ConstKey::FGALoginType};                // a `LoginType`
inline const Kept<bool> kAppleSignedIn{ConstKey::AppleLoginSuccess};
inline const Kept<bool> kFacebookSignedIn{ConstKey::FaceBookLoginSuccess};
inline const Kept<bool> kHasPlayed{ConstKey::IsNewUser};                 // despite its name
inline const Kept<std::string> kSavedStamp{ConstKey::UpDateDataVersion}; // of the last cloud save

} // namespace game
