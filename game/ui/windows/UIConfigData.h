// Settings of all windows, from "UI/UIConfigData". Above all, whether a window fills the screen (`BG`) or is
// a popup above the others.
#pragma once

#include <vector>

#include "engine/assets/DataObject.h"
#include "game/core/Common.h"

namespace game {

enum class WinName : int32_t;
REFLECT_ENUM(PanelType, BG, Popup)

struct UIModelConfigData {
    WinName winName{};
    bool needShow3DUI = false;
    bool needShowTop = false;
    PanelType panelType = PanelType::BG;
    std::string view; // the window whose layout it uses; empty = its own
    bool isPVPpanel = false, isGVEpanel = false, IgnoreSwitchModel = false, muteAudio = false;
    REFLECT(UIModelConfigData, void, winName, needShow3DUI, needShowTop, panelType, view, isPVPpanel,
            isGVEpanel, IgnoreSwitchModel, muteAudio)
};

class UIConfigData : public DataObject {
  public:
    std::vector<UIModelConfigData> configData;
    REFLECT(UIConfigData, void, configData)
};

} // namespace game
