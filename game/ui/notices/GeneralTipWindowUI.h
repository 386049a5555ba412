// A notice with a title, a text and two buttons. Also tells players that they have become a member.
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {

struct Notice {
    std::string text = {};
    std::string modeType = {}; // "modeType1": the player has become a member
    bool isPlus = false;       // the better kind of membership
    Action ok = {}, cancel = {};
};

class GeneralTipWindowUI : public UIViewBase {
  public:
    Ref<SceneObject> CencelButton;
    Ref<Text> title, contentValue, vipDesc;
    Ref<Image> vipImage;
    std::shared_ptr<Sprite> vipIcon, vipPlusIcon;

    void Confirm();
    void Refresh(const WinArgs& args) override;
    void OnPhysicalBack() override;

    REFLECT(GeneralTipWindowUI, UIViewBase, CencelButton, title, contentValue, vipDesc, vipImage, vipIcon,
            vipPlusIcon, Confirm)

  private:
    Notice notice;
};

} // namespace game
