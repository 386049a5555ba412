// A popup that shows the state of a download. The back key doesn't close it.
#pragma once

#include "game/resources/DownloadUI.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {

class DownloadPopUI : public UIViewBase {
  public:
    Ref<DownloadUI> downloadUI;

    void Refresh(const WinArgs&) override {} // doesn't refresh the window's parts
    void OnPhysicalBack() override {}
    void CloseButtonClick();

    REFLECT(DownloadPopUI, UIViewBase, downloadUI, CloseButtonClick)
};

} // namespace game
