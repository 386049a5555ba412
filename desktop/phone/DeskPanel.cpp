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

Routine CancelOnBack(Ref<Button> cancel) {
    co_await Until([] { return Input::KeyDown("back"); });
    cancel->Click();
}

Ref<SceneObject> Open(const Then& then) {
    Ref<SceneObject> canvas = Find("UIRoot/Canvas");
    auto drawn = canvas ? game::AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>("UI/DeskPanel") : nullptr;
    if (!drawn) return nullptr;
    Ref<SceneObject> panel = Instantiate(drawn, canvas);
    panel->SetAsLastSibling();
    for (auto [name, isDone] : {std::pair("Window/OK", true), {"Window/Cancel", false}})
        panel->Child(name)->Get<Button>()->onClick.Add([panel, then, isDone] {
            Destroy(panel);
            then(isDone);
        });
    game::UIController::Instance().FreezeUI(panel); // so that the window behind ignores the back key
    StartRoutine(panel, CancelOnBack(panel->Child("Window/Cancel")->Get<Button>()));
    return panel;
}

Routine CountDown(Ref<SceneObject> panel, Then then) {
    Ref<Text> text = panel->Child("Window/Words")->Get<Text>();
    for (int left = kVideoSeconds; left > 0; --left) {
        text->text = game::FormatText(game::Words("desk_video"), left);
        co_await RealSeconds(1);
    }
    Destroy(panel);
    then(true);
}

} // namespace

bool AskToBuy(const std::string& product, const std::string& price, Then then) {
    Ref<SceneObject> panel = Open(then);
    if (!panel) return false;
    panel->Child("Window/Words")->Get<Text>()->text =
        game::FormatText(game::Words("desk_purchase"), product, price);
    return true;
}

bool PlayVideo(Then then) {
    Ref<SceneObject> panel = Open(then);
    if (!panel) return false;
    panel->Child("Window/OK")->SetActive(false);
    StartRoutine(panel, CountDown(panel, std::move(then)));
    return true;
}

} // namespace desktop::DeskPanel
