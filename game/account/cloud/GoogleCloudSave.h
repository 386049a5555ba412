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
    std::string name;      // "C1" to "C7"; GoogleCloudPopUI.cpp explains them
    std::string text = {}; // the error that page "C6" shows; other pages ignore it
};

class GoogleCloudSave {
  public:
    // `automatic`: uploads nothing while another device's progress is offered to the player, and opens no
    // dialog after an error. If the server refuses the upload, a short notice always appears.
    static void UploadData2Cloud(bool automatic);
    static std::function<void()>& UploadData2CloudCallBack(); // optional; called after each successful upload

    // ---- Progress from another device ----
    // If the server has progress from another device that differs from this device's, the player chooses
    // which of the two to keep. Here, "the other progress" is the one on the server.

    // Returns whether the server has other progress and the player hasn't chosen yet, even if they have
    // postponed the choice. Until they choose, automatic uploads wait.
    static bool IsTipCloudSave();
    // Returns true in two cases: the player still has to choose, or they have chosen the other progress,
    // which the game only uses after the next start. Returns false if they have postponed the choice.
    static bool IsChoiceDue();
    // Returns whether the player's account may have progress that they haven't seen on this device: the
    // download has failed so far, or the choice hasn't been shown yet.
    static bool MayHaveUnseenProgress();
    static void CheckNeedPop(); // asks which progress to keep, unless chosen or postponed
    static void AskLater();     // postpones the choice until the next start, or until there is newer progress
    // Looks for other progress on the server. Call it when the player returns to the game. Automatic uploads
    // do this themselves.
    static void CheckServerAgain();
    // Called at the start if this device has no readable progress. Restores the server's progress if it has
    // already been downloaded. If nothing was restored, returns false, and the server's progress is offered
    // to the player later, even if this device uploaded it.
    static bool RestoreLostProgress();
    struct Figures {
        std::string gold, diamonds, score, chapter;
        bool operator==(const Figures&) const = default;
    };
    static Figures GetHunterPlayerSomeDataFromJson(); // of the other progress; empty if there is none
    // Returns whether the other progress contains purchases that this device's lacks.
    static bool HasOtherPurchases();
    // Replaces this device's progress with the other. The game must then be closed. Returns false on
    // failure, which leaves this device's progress unchanged.
    static bool CloudData2Local();
    // Adds a purchase that is made after `CloudData2Local` to the restored progress. Returns false if nothing
    // was restored.
    static bool AddPurchaseToRestored(DeliveredOrder order);
    // Uploads this device's progress in place of the other, then shows the notice that closes the game. If
    // the upload fails, both stay as they are.
    static void KeepLocal();

    // ---- From the phone's own cloud ----

    // Set this before you restore progress from the phone's cloud. The restored progress is then uploaded to
    // the game server as soon as the game has started.
    static void SetResultFromGoogle(bool isFromPhoneCloud);
    static void GetCloudData(std::function<void()>, std::function<void()>) {} // no longer used

    // Returns true until this device has uploaded its progress, or the player has chosen which progress to
    // keep.
    static bool IsNewUser();
};

// Downloads the server's archive. If this device has no progress, restores the archive at once. If the
// archive is from another device and differs, lets the player choose. Fails without a session, an answer or
// a readable archive.
class DownLoadCloudNode : public FSMTreeNode {
    void Run() override;
    bool LoadArchive(const std::string& packedArchive); // returns false if the archive can't be read
};

} // namespace game
