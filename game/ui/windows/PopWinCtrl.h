// Queues popups for a window. Each is shown once that window is the current one and no other popup is open.
#pragma once

#include <deque>
#include <map>
#include <utility>

#include "game/core/Singleton.h"
#include "game/ui/windows/WinArgs.h"

namespace game {

enum class WinName : int32_t;
class PopWinCtrl : public Singleton<PopWinCtrl> {
  public:
    PopWinCtrl();

    // Queue the popup `pushUI` for the window `showUI`. The first two don't queue the same popup twice.
    void PushPopWin(WinName showUI, WinName pushUI, WinArgs args = {});
    void PushFirstPopWin(WinName showUI, WinName pushUI, WinArgs args = {});
    void PushPopWinRepeat(WinName showUI, WinName pushUI, WinArgs args = {});
    void PopWinImmediately(WinName winName, WinArgs args = {});

    void CheckPopUI(WinName name); // call it when window `name` has closed; `None` = only check the queue
    void DeQueuePopUI(WinName showUI);
    bool IsWinClear(WinName winName) const;

    WinName currentPopwin{}; // the popup in front; set by `UIController`

  private:
    using Queue = std::deque<std::pair<WinName, WinArgs>>;
    bool IsQueued(WinName hostWindow, WinName popup) const;
    std::map<WinName, Queue> popDic; // the popups, by the window that they wait for
};

} // namespace game
