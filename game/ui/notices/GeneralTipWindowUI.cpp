#include "game/ui/notices/GeneralTipWindowUI.h"

#include "engine/scene/SceneObject.h"
#include "game/core/LanguageController.h"

namespace game {

REGISTER_COMPONENT(GeneralTipWindowUI)

void GeneralTipWindowUI::Confirm() {
    CloseSelf();
    // Calls a copy, because the callback may show the next notice in this window.
    if (const Action onOk = notice.ok) onOk();
}

void GeneralTipWindowUI::Refresh(const WinArgs& args) {
    UIViewBase::Refresh(args);
    notice = args.As<Notice>();
    const bool isMember = notice.modeType == "modeType1";
    (isMember ? vipDesc : contentValue)->text = notice.text;
    contentValue->object->SetActive(!isMember);
    vipImage->object->SetActive(isMember);
    title->text = Words(isMember ? "mp11" : "warn001");
    vipImage->sprite = notice.isPlus ? vipPlusIcon : vipIcon;
    // A notice without callbacks only needs the OK button.
    CencelButton->SetActive(isMember || notice.ok || notice.cancel);
}

void GeneralTipWindowUI::OnPhysicalBack() {
    CloseSelf();
    if (const Action onCancel = notice.cancel) onCancel();
}

} // namespace game
