// A plain notice with a title, a text and two buttons; or the news that the player has become a member.
//
// Arguments: [0] text, [1] "modeType1" for the membership notice or anything else, then [2] what OK and [3]
// what Cancel does; in the membership notice [2] tells which of the two memberships it is (0 the plain one).
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/ui/widgets/UIBtnBase.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {

class GeneralTipWindowUI : public UIViewBase {
  public:
    Ref<UIBtnBase> OKButton, CencelButton;
    Ref<Text> title, contentValue, vipDesc;
    Ref<Image> vipImage;
    std::shared_ptr<Sprite> vipIcon, vipPlusIcon;

    void OnChildStart() override;
    void Refresh(const WinArgs& args) override;
    void OnPhysicalBack() override;

    REFLECT(GeneralTipWindowUI, UIViewBase, OKButton, CencelButton, title, contentValue, vipDesc, vipImage,
            vipIcon, vipPlusIcon)

  private:
    Action confirmCallback, cancelCallback;
    std::string modeType;
};

} // namespace game
