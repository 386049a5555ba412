// Offers the reward of a won battle a second time, for watching a video. Arguments: [0] whether it was a main
// mission
#include "engine/services/Preferences.h"
#include "engine/ui/Text.h"
#include "game/campaign/battle/BattleValueCtrl.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/spare/screens/VideoOffer.h"
#include "game/time/TimeUtil.h"
#include "game/ui/WindowEvents.h"
#include "game/ui/widgets/SpriteRenderersDoColor.h"

namespace game {
namespace {

class MainResultAdsPop : public VideoOffer {
  public:
    Ref<Text> addnum;
    Ref<SceneObject> Amount; // hidden if the reward is unknown
    Ref<SpriteRenderersDoColor> spriteRenderersDoColor;

    void Refresh(const WinArgs& args) override {
        VideoOffer::Refresh(args);
        const auto nowTicks = static_cast<int64_t>((TimeUtil::GetServerTimeNow() - DateTime()) * 1e7);
        Preferences().SetText("MainResultAdsPop", std::to_string(nowTicks));
        const bool* isMainMission = args.Get<bool>(0);
        doubleMain = isMainMission && *isMainMission;
        const auto* valueCtrl = BattleController::Instance().GetCtrl<BattleValueCtrl>();
        Amount->SetActive(valueCtrl && valueCtrl->Result);
        if (Amount->ActiveSelf()) addnum->text = "+" + Grouped(valueCtrl->Result->TotalReward());
    }
    void OnShowStart() override {
        VideoOffer::OnShowStart();
        spriteRenderersDoColor->Show();
    }
    void OnCloseStart() override {
        VideoOffer::OnCloseStart();
        spriteRenderersDoColor->Hide();
    }
    REFLECT(MainResultAdsPop, VideoOffer, addnum, Amount, spriteRenderersDoColor)

  private:
    void Watch() override { // shows the video
        CloseSelf();
        ReportClick("Confirm ");
        UIAdsController::Instance().ShowAds(
            doubleMain ? RewardAdsType::DoubleMainReward : RewardAdsType::DoubleSideReward, "Confirm",
            [] { EventCenter::Dispatch(ConstKey::Event_PVEResultADS); });
    }
    bool doubleMain = false; // the reward is that of a main mission
};
REGISTER_COMPONENT(MainResultAdsPop)

} // namespace
} // namespace game
