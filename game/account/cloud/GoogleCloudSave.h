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

    // ---- Another device's progress, if the last check of the server found any ----
    static bool IsTipCloudSave(); // it is offered to the player; until they choose, it isn't overwritten
    static bool IsChoiceDue();  // the player may still choose it, or has: it replaces this device's progress
    static void CheckNeedPop(); // opens the dialog if it is offered
    static void AskLater();     // asks again at the next start, or if there is newer progress
    static void
    CheckServerAgain(); // checks the server again when the player returns; uploads do so themselves
    // Called at the start if this device has no readable progress. Restores the server's if it was already
    // downloaded, and returns whether it was restored. If it comes later, it is offered to the player, even
    // if it was uploaded from here.
    static bool RestoreLostProgress();
    struct Figures {
        std::string gold, diamonds, score, chapter;
        bool operator==(const Figures&) const = default;
    };
    static Figures GetHunterPlayerSomeDataFromJson(); // of that progress; empty if there is none
    static bool HasOtherPurchases();                  // it has purchases that this device's progress lacks
    // Restores it on this device. The game must then be closed. Returns false if nothing has changed.
    static bool CloudData2Local();
    // Adds a purchase that is made after `CloudData2Local` to the restored progress. Returns false if nothing
    // was restored.
    static bool AddPurchaseToRestored(DeliveredOrder order);
    // Overwrites it with this device's progress, then shows the notice that closes the game. If that fails,
    // both stay.
    static void KeepLocal();

    // ---- From the phone's own cloud ----
    // Set this before you restore progress from there: the game server then gets the same progress, as soon
    // as the game has started.
    static void SetResultFromGoogle(bool value);
    static void GetCloudData(std::function<void()>, std::function<void()>) {} // there is no older cloud

    static bool IsNewUser(); // no progress was ever uploaded from here or chosen
};

// Downloads the server's archive. If this device has no progress, restores it at once. If it is another
// device's and differs, offers it to the player. Fails without a session, an answer or an archive.
class DownLoadCloudNode : public FSMTreeNode {
    void Run() override;
    bool Take(const std::string& content); // returns false if it can't be read
};

} // namespace game
