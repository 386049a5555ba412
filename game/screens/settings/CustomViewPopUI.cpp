// The layout editor: the player sets the position, size and opacity of the hunt's controls. There are two
// layouts; a hunt uses the first. Controls that the hunt doesn't use are saved as well, but only developers
// see them.
#include <map>

#include "engine/services/Settings.h"
#include "engine/ui/controls/Slider.h"
#include "game/core/GameDebug.h"
#include "game/core/LanguageController.h"
#include "game/core/WinName.h"
#include "game/screens/settings/CustomChange.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/notices/Question.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/widgets/UIDrage.h"
#include "game/ui/windows/UIController.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {
namespace {

class CustomViewPopUI : public UIViewBase {
  public:
    Ref<SceneObject> Main, PVP; // the two layouts
    Ref<UIBtnBase> upBtn, downBtn, leftBtn, rightBtn;
    Ref<Text> exchangeText;
    Ref<Slider> btnScale, pellucidity; // percent
    Ref<Text> btnScaleText, pellucidityText;
    Ref<SceneObject> model1;     // the tools: sliders and arrow buttons
    Ref<RectTransform> showHide; // folds the tools away
    Ref<Transform> showHideImage;
    Ref<Image> model2Image;             // frame around `showHide` while the tools are folded away
    Ref<Text> name1, name2, name3, tip; // sample messages about a kill

    void OnChildStart() override;
    void Refresh(const WinArgs& args) override;
    void OnCloseComplete() override;
    void OnexchangeBtn(); // shows the other layout
    void OnbackBtn();
    void OnsaveBtn();
    void OnrecsetBtn();                             // resets the layout
    void Unfold() { Show(!model1->ActiveSelf()); }  // or folds the tools away
    void OnPhysicalBack() override { OnbackBtn(); } // asks before it discards changes

    REFLECT(CustomViewPopUI, UIViewBase, Main, PVP, upBtn, downBtn, leftBtn, rightBtn, exchangeText, btnScale,
            pellucidity, btnScaleText, pellucidityText, model1, showHide, showHideImage, model2Image, name1,
            name2, name3, tip, OnexchangeBtn, OnbackBtn, OnrecsetBtn, OnsaveBtn, Unfold)

  private:
    using Controls = std::map<std::string, Ref<CustomChange>>;
    Controls FindControls(const Ref<SceneObject>& layout);
    Controls& ShownControls() { return isPVP ? PVPCustomChangeDic : CustomChangeDic; }

    void InitInfo(bool isPvp);                             // loads the saved layout
    void exchanged(bool isPvp);                            // shows that layout
    void SetCurrentSelect(const std::string& controlName); // selects a control
    void MoveSelectedControl(Vector2 offset);
    void BtnScaleChange(float percent);    // resizes the selected control
    void PellucidityChange(float percent); // sets its opacity
    void Show(bool isUnfolded);            // unfolds the tools or folds them away
    void ShowSliderValues();

    void AskToSave(const std::string& question, bool canClose, Action onCancel, Action onConfirm);

    Controls CustomChangeDic, PVPCustomChangeDic; // by the control's name
    Ref<CustomChange> currentChange;              // the selected control
    bool isPVP = false;                           // whether the second layout is shown
    bool isChange = false;                        // whether there are unsaved changes
};

REGISTER_COMPONENT(CustomViewPopUI)

void CustomViewPopUI::OnChildStart() {
    UIViewBase::OnChildStart();
    CustomChangeDic = FindControls(Main);
    PVPCustomChangeDic = FindControls(PVP);
    for (auto [arrow, direction] : {std::pair(upBtn, Vector2(0, 1)),
                                    {downBtn, Vector2(0, -1)},
                                    {leftBtn, Vector2(-1, 0)},
                                    {rightBtn, Vector2(1, 0)}}) {
        arrow->AddListener([this, direction] { MoveSelectedControl(direction * currentChange->moveDis); });
        arrow->AddPointing(
            [this, direction](float) { MoveSelectedControl(direction * currentChange->pointDis); });
    }
    btnScale->onChanged.Add(this, &CustomViewPopUI::BtnScaleChange);
    pellucidity->onChanged.Add(this, &CustomViewPopUI::PellucidityChange);
}

CustomViewPopUI::Controls CustomViewPopUI::FindControls(const Ref<SceneObject>& layout) {
    Controls controls;
    for (const Ref<CustomChange>& control : layout->AllBelow<CustomChange>(true)) {
        controls[control->object->name] = control;
        if (Settings::Int("developer") != 0) control->object->SetActive(true);
        control->AddListener([this, control] {
            GameDebug::Log("选择得是" + control->object->name);
            SetCurrentSelect(control->object->name);
        });
        auto drag = control->object->GetOrAdd<UIDrage>();
        drag->m_isPrecision = true;
        drag->onTaken.Add([this](UIDrage& draggedControl) { SetCurrentSelect(draggedControl.object->name); });
        drag->onMoved.Add([control](UIDrage&) { control->RefWeaponBtnPos(); });
        drag->onDropped.Add([this](UIDrage&) { isChange = true; });
    }
    return controls;
}

void CustomViewPopUI::Refresh(const WinArgs& args) {
    UIViewBase::Refresh(args);
    PlayerSetting::playerSetting->InitAllCustom();
    InitInfo(true);
    InitInfo(false);
    Show(true);
    exchanged(false);
    int hunterNumber = 0;
    for (const Ref<Text>& name : {name1, name2, name3})
        name->text = FormatText(Words("Buju010"), ++hunterNumber);
    tip->text = FormatText("{0} {1} {2} (+22)", name1->text, Words("scoreType_9"), name2->text);
}

// Discards unsaved changes in `PlayerSetting`, which the next hunt reads.
void CustomViewPopUI::OnCloseComplete() {
    UIViewBase::OnCloseComplete();
    PlayerSetting::playerSetting->InitAllCustom();
}

// ---- A layout ----

void CustomViewPopUI::InitInfo(bool isPvp) {
    for (const auto& [name, control] : isPvp ? PVPCustomChangeDic : CustomChangeDic) control->InitInfo(isPvp);
}

void CustomViewPopUI::exchanged(bool isPvp) {
    isPVP = isPvp;
    Main->SetActive(!isPvp);
    PVP->SetActive(isPvp);
    SetCurrentSelect("Shot_Cus");
    exchangeText->text = Words(isPvp ? "Buju003" : "Buju002");
    isChange = false;
}

void CustomViewPopUI::OnexchangeBtn() {
    auto switchLayout = [this] {
        PlayerSetting::playerSetting->InitAllCustom();
        InitInfo(!isPVP);
        exchanged(!isPVP);
    };
    if (!isChange) return switchLayout();
    AskToSave(FormatText(Words("Buju014"), Words(isPVP ? "Buju002" : "Buju003")), true, switchLayout,
              [this, switchLayout] {
                  OnsaveBtn();
                  switchLayout();
              });
}

void CustomViewPopUI::OnsaveBtn() {
    for (const auto& [name, control] : ShownControls()) control->SaveInfo(isPVP);
    PlayerSetting::playerSetting->SetCustomInfo(isPVP);
    BlackFlyTipSpawner::Show(Words("Buju011"));
    isChange = false;
}

void CustomViewPopUI::OnrecsetBtn() {
    UIController::Instance().PopupWin(WinName::MessageCustomPopUI, OpenFlag::Ignore,
                                      QuestionArgs{.text = Words("Buju013"),
                                                   .confirm =
                                                       [this] {
                                                           GameDebug::Log("恢复到原始布局");
                                                           PlayerSetting::playerSetting->ReSetAllCustom(
                                                               isPVP);
                                                           InitInfo(isPVP);
                                                           ShowSliderValues();
                                                           isChange = true;
                                                       },
                                                   .cancelWord = Words("Weapon010"),
                                                   .confirmWord = Words("Equip035")});
}

void CustomViewPopUI::OnbackBtn() {
    if (!isChange) {
        CloseSelf();
        return;
    }
    AskToSave(
        Words("Buju012"), false, [this] { CloseSelf(); },
        [this] {
            OnsaveBtn();
            CloseSelf();
        });
}

void CustomViewPopUI::AskToSave(const std::string& question, bool canClose, Action onCancel,
                                Action onConfirm) {
    UIController::Instance().PopupWin(WinName::MessageCustomPopUI, OpenFlag::Ignore,
                                      QuestionArgs{.text = question,
                                                   .cancel = std::move(onCancel),
                                                   .confirm = std::move(onConfirm),
                                                   .cancelWord = Words("Buju016"),
                                                   .confirmWord = Words("Buju015"),
                                                   .canClose = canClose});
}

// ---- The selected control ----

void CustomViewPopUI::SetCurrentSelect(const std::string& controlName) {
    for (const auto& [name, control] : ShownControls()) control->SetKuang(name == controlName);
    currentChange = ShownControls().at(controlName);
    ShowSliderValues();
}

void CustomViewPopUI::ShowSliderValues() {
    const CustomInfo& controlSettings = currentChange->tempCustomInfo;
    btnScale->SetValueSilently(static_cast<float>(controlSettings.size));
    pellucidity->SetValueSilently(static_cast<float>(controlSettings.pellucidity));
    btnScaleText->text = FormatText(Words("Buju007"), controlSettings.size);
    pellucidityText->text = FormatText(Words("Buju008"), controlSettings.pellucidity);
}

void CustomViewPopUI::MoveSelectedControl(Vector2 offset) {
    currentChange->Move(offset);
    isChange = true;
}

void CustomViewPopUI::BtnScaleChange(float percent) {
    currentChange->ChangeScale(percent);
    ShowSliderValues();
    isChange = true;
}

void CustomViewPopUI::PellucidityChange(float percent) {
    currentChange->PellucidityChange(percent);
    ShowSliderValues();
    isChange = true;
}

// ---- The tools ----

void CustomViewPopUI::Show(bool isUnfolded) {
    Appear(model1, isUnfolded);
    showHideImage->SetLocalEulerAngles({0, 0, isUnfolded ? 90 : -90});
    model2Image->SetEnabled(!isUnfolded);
    showHide->SetAnchoredPosition({0, isUnfolded ? -300 : 130});
}

} // namespace
} // namespace game
