// Saves the player's progress on the game server and restores it from there. Any code may request an upload
// at any time:
//
//     GoogleCloudSave::UploadData2Cloud(true);
//
// Uploads run in the background, one at a time. All requests during an upload lead to one more afterwards.
#pragma once

#include <functional>
#include <string>

#include "game/account/signin/FSMTree.h"

namespace game {

struct DeliveredOrder;

// A page of the window `GoogleCloudPopUI`.
struct CloudPage {
    std::string name;
    std::string text = {}; // only for "C6", which otherwise equals "C3"
};

class GoogleCloudSave {
  public:
    // `automatic`: opens no dialog if it fails, and uploads nothing while another device's progress is
    // offered to the player. If the server refuses the upload, the player is told in any case.
    static void UploadData2Cloud(bool automatic);
    static std::function<void()>& UploadData2CloudCallBack(); // optional; called after each upload

    // ---- Progress from another device ----
    // If the server has progress from another device that differs from this device's, the player chooses
    // which of the two to keep. Here, "the other progress" is the one on the server.

    // Returns whether there is other progress. Until the player has chosen, no upload overwrites it.
    static bool IsTipCloudSave();
    // Returns true if there is other progress and the player has neither chosen nor postponed the choice.
    // Also true after they have chosen the other progress, because it replaces this device's at the next
    // start.
    static bool IsChoiceDue();
    static void CheckNeedPop(); // opens the dialog if the player still has to choose
    static void AskLater();     // postpones the choice until the next start, or until there is newer progress
    // Looks for other progress on the server. Call it when the player returns to the game. Uploads check this
    // themselves.
    static void CheckServerAgain();
    // Called at the start if this device has no readable progress. Restores the server's progress if it was
    // already downloaded, and returns whether it did. If it is downloaded later, the player is asked, even if
    // this device had uploaded it.
    static bool RestoreLostProgress();
    struct Figures {
        std::string gold, diamonds, score, chapter;
        bool operator==(const Figures&) const = default;
    };
    static Figures GetHunterPlayerSomeDataFromJson(); // of the other progress; empty if there is none
    // Returns whether the other progress contains purchases that this device's lacks.
    static bool HasOtherPurchases();
    // Replaces this device's progress with the other. The game must then be closed. Returns false if nothing
    // has changed.
    static bool CloudData2Local();
    // Adds a purchase that is made after `CloudData2Local` to the restored progress. Returns false if nothing
    // was restored.
    static bool AddPurchaseToRestored(DeliveredOrder order);
    // Uploads this device's progress in place of the other, then shows the notice that closes the game. If
    // the upload fails, both stay as they are.
    static void KeepLocal();

    // ---- From the phone's own cloud ---- Set this before you restore progress from the phone's cloud. As
    // soon as the game has started, the same progress is then uploaded to the game server.
    static void SetResultFromGoogle(bool value);
    static void GetCloudData(std::function<void()>, std::function<void()>) {} // no longer used

    static bool IsNewUser(); // this device has never uploaded or restored progress
};

// Downloads the server's archive. If this device has no progress, restores the archive at once. If the
// archive is from another device and differs, lets the player choose. Fails without a session, an answer or
// an archive.
class DownLoadCloudNode : public FSMTreeNode {
    void Run() override;
    bool Take(const std::string& content); // returns false if the archive can't be read
};

} // namespace game
