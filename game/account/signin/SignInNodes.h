// The steps of signing in: the phone's account, then a session with the game server, then binding.
#pragma once

#include "game/account/signin/FSMTree.h"
#include "game/core/GamePlay.h"

namespace game {

// Five seconds, by a clock that runs before the game's own timers do.
class GoogleSignInNode : public FSMTreeNode {
  public:
    explicit GoogleSignInNode(bool needPlayerLogin = false) : needPlayerLogin(needPlayerLogin) {}
    const bool needPlayerLogin; // asks the player when nobody is signed in on the phone
  protected:
    void Run() override;
};
class AppleSignInNode : public FSMTreeNode {
    void Run() override;
};
class FaceBookSignInNode : public FSMTreeNode {
    void Run() override;
};

// `Default` takes up the stored session and asks the server nothing; without a network it fails all the same.
class ServerSignInNode : public FSMTreeNode {
  public:
    explicit ServerSignInNode(LoginType type) : type(type) {}
    const LoginType type;

  protected:
    void Run() override;
};

// Joins the phone's account to the player's, or reads which ones are joined.
class ServerBindNode : public FSMTreeNode {
  public:
    ServerBindNode(LoginType type, bool getBind) : type(type), getBind(getBind) {}
    const LoginType type;
    const bool getBind;

  protected:
    void Run() override;
};

} // namespace game
