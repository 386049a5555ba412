// Strings that several modules share: keys of stored preferences, paths of the game server, tags. Events are
// declared in a header of the module that raises them, such as `battle/HuntEvents.h`, and unused strings in
// `spare/core/SpareKeys.h`.
//
// Never change a string, not even to correct its spelling: stored files, the server and analytics contain it.
#pragma once

namespace game::ConstKey {

inline constexpr const char* SignInServer = "api/v1/user/login";
inline constexpr const char* url_Server_CloudSql = "api/v1/user/archive";
inline constexpr const char* BindServer = "api/v1/user/bind";
inline constexpr const char* UnBindServer = "api/v1/user/unbind";
inline constexpr const char* url_Server_CDKey = "api/v1/activity/redeem";
inline constexpr const char* url_Server_HunterRankList = "api/v1/rank/current";
inline constexpr const char* url_Server_HunterUpdateRankList = "api/v1/rank/update";
inline constexpr const char* Tag_Ai_Dead = "DeadPeople";

inline constexpr const char* PlayerServerData = "PlayerServerData";
inline constexpr const char* PlayerServerEndTime = "PlayerServerEndTime";
inline constexpr const char* PlayerServerToken = "PlayerServerToken";
inline constexpr const char* PlayerServerUID = "PlayerServerUID";
inline constexpr const char* UpDateDataVersion = "UpDateDataVersion";
inline constexpr const char* FGALoginType = "FGALoginType";
inline constexpr const char* AppleLoginSuccess = "AppleLoginSuccess";
inline constexpr const char* FaceBookLoginSuccess = "FaceBookLoginSuccess";
inline constexpr const char* SwitchDay = "SwitchDay";
inline constexpr const char* IsNewUser = "IsNewUser";
inline constexpr const char* Language_LOGO = "Language_LOGO";

} // namespace game::ConstKey
