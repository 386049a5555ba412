// Asks the player to sign in with Google, so that their progress is safe. The first time, gives them a chest
// and diamonds.

#include "game/account/cloud/GoogleCloudSave.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/http/ServerCall.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/progression/chests/ChestPages.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "game/screens/Kept.h"
#include "game/screens/profile/Account.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

class HunterBindTipsUI : public UIViewBase {
  public:
    Ref<Image> AwardBoxImage;

    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        rewardChest_ = Table<HuntingChest>().Where([](const HuntingChest& chest) {
            constexpr int kHuntChestType = 1, kBestGrade = 5;
            return chest.tour == HunterPlayer::hunterPlayer->CurLockChapter && chest.type == kHuntChestType &&
                   chest.grade == kBestGrade;
        });
        if (rewardChest_) ShowPicture(AwardBoxImage, kChestPictures.Of(rewardChest_->icon));
    }

    void BindClick() {
        SignIn(LoginType::googlepc, [self = Ref<HunterBindTipsUI>(this)] {
            if (self) self->GetAward();
        });
    }
    void Close() { UIController::Instance().Back(); }
    void OnPhysicalBack() override { Close(); }

    REFLECT(HunterBindTipsUI, UIViewBase, AwardBoxImage, BindClick, Close)

  private:
    void GetAward() { // gives the reward for signing in, once
        constexpr int kRewardDiamonds = 100;
        const Kept<bool> wasRewarded = KeptSignInReward(ServerCall::PlayerId());
        // While a cloud save is on offer, it may be about to replace this device's game, including the
        // reward.
        if (!rewardChest_ || GoogleCloudSave::IsTipCloudSave() || wasRewarded.IsThere()) return;
        wasRewarded = true;
        HuntingChestSystem::Rewards rewards;
        InTransaction([&] {
            rewards = Chests().OpenChest(*rewardChest_);
            HunterPlayer::hunterPlayer->UpdateHunterDiamond(kRewardDiamonds);
        });
        UIController::Instance().OpenWin(WinName::HunterChestUI_OpenChest, OpenFlag::Ignore,
                                         ChestOpening{.chest = rewardChest_->ID, .rewards = rewards});
    }

    std::shared_ptr<HuntingChest> rewardChest_;
};

REGISTER_COMPONENT(HunterBindTipsUI)

} // namespace
} // namespace game
