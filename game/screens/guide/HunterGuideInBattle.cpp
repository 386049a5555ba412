// Shows a new player how to shoot, on three pages. Then the player's first turn begins.
#include <array>

#include "engine/ui/Text.h"
#include "game/battle/BattleHuntController.h"
#include "game/core/LanguageController.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/ui/windows/UIViewBase.h"

namespace game {
namespace {

constexpr std::array kPageTextKeys = {"Hunt_Guide_4", "Hunt_Guide_5", "Hunt_Guide_6"};

class HunterGuideInBattle : public UIViewBase {
  public:
    std::vector<Ref<SceneObject>> GuideImage;
    Ref<Text> GuideText, DescText, BtnText;

    void NextBtnClick();

    void OnChildStart() override;
    void Refresh(const WinArgs& args) override;
    void OnPhysicalBack() override {} // the hunt waits until the last page is read

    REFLECT(HunterGuideInBattle, UIViewBase, GuideImage, GuideText, DescText, BtnText, NextBtnClick)

  private:
    void ShowPage();
    size_t index = 0; // of the page that is shown
};

REGISTER_COMPONENT(HunterGuideInBattle)

void HunterGuideInBattle::OnChildStart() {
    UIViewBase::OnChildStart();
    AnalyticsSDKManager::AnalyticsGuide("tutorial_step_2_1");
}

void HunterGuideInBattle::Refresh(const WinArgs& args) {
    UIViewBase::Refresh(args);
    index = 0;
    GuideText->text = Words("Hunt_Guide_3");
    ShowPage();
}

void HunterGuideInBattle::ShowPage() {
    for (size_t page = 0; page < GuideImage.size(); ++page) GuideImage[page]->SetActive(page == index);
    const bool isLastPage = index + 1 == kPageTextKeys.size();
    DescText->text = Words(kPageTextKeys[index]);
    BtnText->text = Words(isLastPage ? "Hunt_Guide_8" : "Hunt_Guide_7");
}

void HunterGuideInBattle::NextBtnClick() {
    if (index == kPageTextKeys.size()) return; // already closing
    if (++index < kPageTextKeys.size()) {
        ShowPage();
        AnalyticsSDKManager::AnalyticsGuide(index == 1 ? "tutorial_step_2_2" : "tutorial_step_2_3");
        return;
    }
    Hunt().SetIsPlayerRound(true);
    AnalyticsSDKManager::AnalyticsGuide("tutorial_step_2_4");
    AnalyticsSDKManager::AnalyticsGuide("tutorial_step_2_5");
    CloseSelf();
}

} // namespace
} // namespace game
