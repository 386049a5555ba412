// The steps of signing in: the phone's account, then a session with the game server, then binding.
#pragma once

#include <string>

#include "engine/frame/Timers.h"
#include "game/account/signin/FSMTree.h"
#include "game/core/GamePlay.h"
#include "game/online/phone/SdkRecords.h"

namespace game {

// Asks the phone for an account of one kind, and stores its ID and token.
class PhoneSignInNode : public FSMTreeNode {
  protected:
    explicit PhoneSignInNode(LoginType type) : type(type) {}
    void Run() override;
    void RequestAccount(bool mayAskPlayer);
    virtual void OnRefused(int code); // the phone gives no account; `code` tells why
    void Fail(const std::string& reason);

    const LoginType type;

  private:
    void OnAccount(const LoginChannelSuccessInfo& account);
};

// Gives up after five seconds, unless it has to ask the player. Uses the engine's timers, because the game's
// own may not run yet.
class GoogleSignInNode : public PhoneSignInNode {
  public:
    explicit GoogleSignInNode(bool needPlayerLogin = false)
        : PhoneSignInNode(LoginType::googlepc), needPlayerLogin(needPlayerLogin) {}
    const bool needPlayerLogin; // asks the player to sign in if nobody is signed in on the phone
  protected:
    void Run() override;
    void OnRefused(int code) override;

  private:
    Cancellable timeout_;
    bool hasAskedToSignIn_ = false;
};
class AppleSignInNode : public PhoneSignInNode {
  public:
    AppleSignInNode() : PhoneSignInNode(LoginType::apple) {}
};
class FaceBookSignInNode : public PhoneSignInNode {
  public:
    FaceBookSignInNode() : PhoneSignInNode(LoginType::facebook) {}

  protected:
    // Doesn't check the network first: without one, the phone refuses, and `OnRefused` shows an error.
    void Run() override { RequestAccount(false); }
    void OnRefused(int code) override;
};

// Opens a session with the game server. `Default` resumes the stored session without asking the server. All
// types fail without a network.
class ServerSignInNode : public FSMTreeNode {
  public:
    explicit ServerSignInNode(LoginType type) : type(type) {}
    const LoginType type;

  protected:
    void Run() override;

  private:
    void ResumeSession();
    void RequestSession();
    bool OpenSession(const std::string& sessionJson); // returns false if it is invalid
    void Fail(const std::string& reason, bool isReasonShown);
};

// Binds the phone's account to the player's account on the game server. With `getBind`, only asks the server
// which accounts are bound.
class ServerBindNode : public FSMTreeNode {
  public:
    ServerBindNode(LoginType type, bool getBind) : type(type), getBind(getBind) {}
    const LoginType type;
    const bool getBind;

  protected:
    void Run() override;

  private:
    void BindAccount();
    void DownloadBoundAccounts();
    void Fail(const std::string& reason);
};

} // namespace game
