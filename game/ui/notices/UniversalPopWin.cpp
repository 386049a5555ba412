#include "game/ui/notices/UniversalPopWin.h"

#include "engine/scene/SceneObject.h"
#include "game/core/LanguageController.h"

namespace game {

REGISTER_COMPONENT(UniversalPopWin)

void UniversalPopWin::OnChildStart() {
    UIViewBase::OnChildStart();
    cancel->AddListener([this] { OnPhysicalBack(); });
    confirm->AddListener([this] {
        CloseSelf();
        if (confirmCallback) confirmCallback();
    });
}

void UniversalPopWin::Refresh(const WinArgs& args) {
    UIViewBase::Refresh(args);
    title->text = args.Text(0);
    describe->text = args.Text(1);
    cancelCallback = args.Callback(2);
    confirmCallback = args.Callback(3);
    confirm->object->SetActive(static_cast<bool>(confirmCallback));
    cancelText->text = args.size() > 4 ? args.Text(4) : Words("Weapon011");
    confirmText->text = args.size() > 5 ? args.Text(5) : Words("CDK03");
}

void UniversalPopWin::OnPhysicalBack() {
    CloseSelf();
    if (cancelCallback) cancelCallback();
}

} // namespace game
