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

struct DeliveredOrder;

// Of `GoogleCloudPopUI`.
struct CloudPage {
    std::string name;
    std::string text = {}; // of "C6", which is else like "C3"
};

class GoogleCloudSave {
  public:
    // `automatic`: opens no dialog when it fails, and waits while another device's progress is on offer. What
    // the server refuses is told in any case.
    static void UploadData2Cloud(bool automatic);
    static std::function<void()>& UploadData2CloudCallBack(); // may be set: after each that has arrived

    // ---- Progress of another device, as the last look at the server found it ----
    static bool IsTipCloudSave(); // it waits for the player's choice: until then nothing is written over it
    static bool IsChoiceDue();    // the player may take it yet, or has: this device's own will be gone then
    static void CheckNeedPop();   // then the dialog opens
    static void AskLater();       // at the next start, or when there is yet another one
    static void LookAgain();      // for those who come back after a while; uploads do so by themselves
    // The start tells when this device's own is lost, or was never there. True: the server's has come into
    // its place. What comes later is on offer, also when it is from here.
    static bool BeginAnew();
    struct Figures {
        std::string gold, diamonds, score, chapter;
        bool operator==(const Figures&) const = default;
    };
    static Figures GetHunterPlayerSomeDataFromJson(); // of that progress; empty without one
    static bool HasOtherPurchases();                  // some of what was paid for in it isn't in this one
    static bool CloudData2Local(); // takes it: the game can only be ended then. False: nothing has changed
    static bool LeaveToNext(DeliveredOrder order); // which is paid for after that. False: none was taken
    // Writes this device's over it; then the closing notice ends the game. If that fails, both stay.
    static void KeepLocal();

    // ---- From the phone's own cloud ----
    // Whoever restores progress from there sets this first: the game server gets the same once the game is
    // up.
    static void SetResultFromGoogle(bool value);
    static void GetCloudData(std::function<void()>, std::function<void()>) {} // there is no older cloud

    static bool IsNewUser(); // nothing of theirs was ever saved here, or chosen
};

// Fetches the server's archive and decides: the same as here, taken at once where this device has none, or on
// offer. Fails without a session, an answer or an archive.
class DownLoadCloudNode : public FSMTreeNode {
    void Run() override;
    bool Take(const std::string& content); // false: it can't be read
};

} // namespace game
