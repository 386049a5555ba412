// A window around the view of a download. The back key leaves it open.
#pragma once

#include "game/resources/DownloadUI.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {

class DownloadPopUI : public UIViewBase {
  public:
    Ref<DownloadUI> downloadUI;

    void Refresh(const WinArgs&) override {} // its parts hear nothing of it
    void OnPhysicalBack() override {}
    void CloseButtonClick();

    REFLECT(DownloadPopUI, UIViewBase, downloadUI, CloseButtonClick)
};

} // namespace game
