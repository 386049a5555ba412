#include "game/account/signin/SignInNodes.h"

#include "game/core/StillToCome.h"

namespace game {

void GoogleSignInNode::Run() {
    StillToCome();
    OnNodeFail();
}
void AppleSignInNode::Run() {
    StillToCome();
    OnNodeFail();
}
void FaceBookSignInNode::Run() {
    StillToCome();
    OnNodeFail();
}
void ServerSignInNode::Run() {
    StillToCome();
    OnNodeFail();
}
void ServerBindNode::Run() {
    StillToCome();
    OnNodeFail();
}

} // namespace game
