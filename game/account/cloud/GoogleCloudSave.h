// The player's progress on the game server. Everybody may ask for an upload at any time:
//
//     GoogleCloudSave::UploadData2Cloud(true);
//
// One runs at a time; what is asked for meanwhile causes one more afterwards. The archive is read, packed and
// sent beside the game.
#pragma once

#include <functional>
#include <string>

#include "game/account/signin/FSMTree.h"

namespace game {

class GoogleCloudSave {
  public:
    // `automatic`: says nothing when it fails, and waits while another device's progress is on offer.
    static void UploadData2Cloud(bool automatic);

    // ---- Progress of another device, as the last sign-in found it ----
    static bool IsTipCloudSave(); // it waits for the player's choice
    static void CheckNeedPop();   // then the dialog opens
    struct Figures {
        std::string gold, diamonds, score, chapter;
    };
    static Figures GetHunterPlayerSomeDataFromJson(); // of that progress
    static bool
    CloudData2Local();       // takes it. The game can only be ended afterwards. False: nothing has changed
    static void KeepLocal(); // turns it down for good, and uploads this device's
};

// Fetches the server's archive and decides: the same as here, taken at once where there is none, or on offer.
class DownLoadCloudNode : public FSMTreeNode {
    void Run() override;
};

} // namespace game
