// Popups that wait for their window: shown when it is the current one and nothing stands in front of it.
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

    // A popup that waits for that host already is not queued twice.
    void PushPopWin(WinName showUI, WinName pushUI, WinArgs args = {});
    void PushFirstPopWin(WinName showUI, WinName pushUI, WinArgs args = {});
    void PushPopWinRepeat(WinName showUI, WinName pushUI, WinArgs args = {});
    void PopWinImmediately(WinName winName, WinArgs args = {});

    void CheckPopUI(WinName name); // that window has closed; None: just look
    void DeQueuePopUI(WinName showUI);
    bool IsWinClear(WinName winName) const;

    WinName currentPopwin{}; // the popup in front; the window controller writes it

  private:
    using Waiting = std::deque<std::pair<WinName, WinArgs>>;
    bool Waits(WinName showUI, WinName pushUI) const;
    std::map<WinName, Waiting> popDic;
};

} // namespace game
