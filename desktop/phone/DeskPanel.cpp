#include "desktop/phone/DeskPanel.h"

#include "engine/assets/ObjectTree.h"
#include "engine/input/Input.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Button.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/resources/ResMgr.h"
#include "game/ui/windows/UIController.h"

namespace desktop::DeskPanel {

using namespace engine;

namespace {

constexpr int kVideoSeconds = 5;

Routine CancelOnBackKey(Ref<Button> cancelButton) {
    co_await Until([] { return Input::KeyDown("back"); });
    cancelButton->Click();
}

Ref<SceneObject> OpenPanel(const OnClosed& onClosed) {
    Ref<SceneObject> canvas = Find("UIRoot/Canvas");
    auto panelTemplate =
        canvas ? game::AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>("UI/DeskPanel") : nullptr;
    if (!panelTemplate) return nullptr;
    Ref<SceneObject> panel = Instantiate(panelTemplate, canvas);
    panel->SetAsLastSibling();
    for (auto [buttonPath, isDone] : {std::pair("Window/OK", true), {"Window/Cancel", false}})
        panel->Child(buttonPath)->Get<Button>()->onClick.Add([panel, onClosed, isDone] {
            Destroy(panel);
            onClosed(isDone);
        });
    game::UIController::Instance().FreezeUI(panel); // so that the window behind ignores the back key
    StartRoutine(panel, CancelOnBackKey(panel->Child("Window/Cancel")->Get<Button>()));
    return panel;
}

Routine CountDownVideo(Ref<SceneObject> panel, OnClosed onClosed) {
    Ref<Text> label = panel->Child("Window/Words")->Get<Text>();
    for (int secondsLeft = kVideoSeconds; secondsLeft > 0; --secondsLeft) {
        label->text = game::FormatText(game::Words("desk_video"), secondsLeft);
        co_await RealSeconds(1);
    }
    Destroy(panel);
    onClosed(true);
}

} // namespace

bool AskToBuy(const std::string& productName, const std::string& price, OnClosed onClosed) {
    Ref<SceneObject> panel = OpenPanel(onClosed);
    if (!panel) return false;
    panel->Child("Window/Words")->Get<Text>()->text =
        game::FormatText(game::Words("desk_purchase"), productName, price);
    return true;
}

bool PlayVideo(OnClosed onClosed) {
    Ref<SceneObject> panel = OpenPanel(onClosed);
    if (!panel) return false;
    panel->Child("Window/OK")->SetActive(false);
    StartRoutine(panel, CountDownVideo(panel, std::move(onClosed)));
    return true;
}

} // namespace desktop::DeskPanel
