// Gives access to the fields of `GamePlay` for one kind of account: Google, Facebook or Apple.
#pragma once

#include <string>

#include "game/core/GamePlay.h"
#include "game/online/phone/SdkRecords.h"

namespace game {

struct AccountFields {
    const char* name;        // the server's name for this kind of account
    E_LoginChannel channel;  // the phone's name for it
    std::string &id, &token; // from the phone; never log the token
    bool& isBound;           // to the player's account on the server
    std::string& boundId;    // ID of the bound account
};

inline AccountFields AccountFieldsOf(LoginType type) {
    GamePlay& gamePlay = *GamePlay::Instance();
    switch (type) {
    case LoginType::apple:
        return {"apple",
                E_LoginChannel::apple,
                gamePlay.appleSdkId,
                gamePlay.appleToken,
                gamePlay.bindapple,
                gamePlay.BindappleID};
    case LoginType::facebook:
        return {"facebook",         E_LoginChannel::facebook, gamePlay.faceSdkId,
                gamePlay.fackToken, gamePlay.bindFacebook,    gamePlay.BindFacebookID};
    default:
        return {"googlepc",           E_LoginChannel::google, gamePlay.googleSdkId,
                gamePlay.googleToken, gamePlay.bindGoogle,    gamePlay.BindGoogleID};
    }
}

inline void SetBoundAccount(LoginType type, const std::string& id) {
    const AccountFields account = AccountFieldsOf(type);
    account.boundId = id;
    account.isBound = !id.empty();
}

} // namespace game
