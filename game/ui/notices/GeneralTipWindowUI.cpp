#include "game/ui/notices/GeneralTipWindowUI.h"

#include "engine/scene/SceneObject.h"
#include "game/core/LanguageController.h"

namespace game {

REGISTER_COMPONENT(GeneralTipWindowUI)

void GeneralTipWindowUI::OnChildStart() {
    UIViewBase::OnChildStart();
    OKButton->AddListener([this] {
        CloseSelf();
        if (confirmCallback) confirmCallback();
    });
    CencelButton->AddListener([this] { OnPhysicalBack(); });
}

void GeneralTipWindowUI::Refresh(const WinArgs& args) {
    UIViewBase::Refresh(args);
    confirmCallback = cancelCallback = {};
    modeType = args.Text(1);
    bool member = modeType == "modeType1";
    contentValue->text = args.Text(0);
    contentValue->object->SetActive(!member);
    vipImage->object->SetActive(member);
    title->text = Words(member ? "mp11" : "warn001");
    if (member) {
        vipDesc->text = args.Text(0);
        const int* plus = args.Get<int>(2);
        vipImage->sprite = plus && *plus != 0 ? vipPlusIcon : vipIcon;
    } else if (args.size() > 1) {
        confirmCallback = args.Callback(2);
        cancelCallback = args.Callback(3);
    }
    CencelButton->object->SetActive(args.size() > 1); // a plain note asks nothing
}

void GeneralTipWindowUI::OnPhysicalBack() {
    CloseSelf();
    if (cancelCallback) cancelCallback();
}

} // namespace game
