#include "game/ui/windows/PopWinCtrl.h"

#include <algorithm>

#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/core/WinName.h"
#include "game/ui/WindowEvents.h"
#include "game/ui/windows/UIController.h"

namespace game {

PopWinCtrl::PopWinCtrl() {
    EventCenter::GetEvent(ConstKey::Event_CompleteCloseAnim)->Register(this, &PopWinCtrl::CheckPopUI);
}

bool PopWinCtrl::IsQueued(WinName hostWindow, WinName popup) const {
    auto queue = popDic.find(hostWindow);
    return queue != popDic.end() && std::ranges::any_of(queue->second, [popup](const auto& queuedPopup) {
               return queuedPopup.first == popup;
           });
}

void PopWinCtrl::PushPopWin(WinName showUI, WinName pushUI, WinArgs args) {
    if (!IsQueued(showUI, pushUI)) PushPopWinRepeat(showUI, pushUI, std::move(args));
}

void PopWinCtrl::PushFirstPopWin(WinName showUI, WinName pushUI, WinArgs args) {
    if (IsQueued(showUI, pushUI)) return;
    popDic[showUI].emplace_front(pushUI, std::move(args));
    CheckPopUI(WinName::None);
}

void PopWinCtrl::PushPopWinRepeat(WinName showUI, WinName pushUI, WinArgs args) {
    popDic[showUI].emplace_back(pushUI, std::move(args));
    CheckPopUI(WinName::None);
}

void PopWinCtrl::PopWinImmediately(WinName winName, WinArgs args) {
    UIController::Instance().PopupWin(winName, OpenFlag::Ignore, std::move(args));
}

void PopWinCtrl::CheckPopUI(WinName name) {
    if (name == currentPopwin)
        currentPopwin = WinName::None;
    else if (currentPopwin != WinName::None)
        return;
    if (UIModel* hostWindow = UIController::Instance().currentUI();
        hostWindow && !IsWinClear(hostWindow->winName()))
        DeQueuePopUI(hostWindow->winName());
}

void PopWinCtrl::DeQueuePopUI(WinName showUI) {
    GameDebug::Log("dequeuepopui" + ToText(showUI));
    if (IsWinClear(showUI)) return;
    auto [popup, args] = std::move(popDic[showUI].front());
    popDic[showUI].pop_front();
    UIController& windows = UIController::Instance();
    if (!windows.currentUI() || windows.currentUI()->winName() != popup)
        windows.PopupWin(popup, OpenFlag::Ignore, std::move(args));
}

bool PopWinCtrl::IsWinClear(WinName winName) const {
    auto queue = popDic.find(winName);
    return queue == popDic.end() || queue->second.empty();
}

} // namespace game
