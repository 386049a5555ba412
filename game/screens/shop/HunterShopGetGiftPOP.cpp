// Thanks the player for a purchase and shows what they received.
#include "engine/scene/SceneObject.h"
#include "engine/ui/Text.h"
#include "game/core/FormatText.h"
#include "game/core/WinName.h"
#include "game/progression/shop/ShopPages.h"
#include "game/screens/parts/RewardLook.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

class HunterShopGetGiftPOP : public UIViewBase {
  public:
    Ref<Text> rewardText;
    Ref<SceneObject> diamondIcon, goldIcon;
    Ref<Image> goodsIcon;

    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        const auto thanks = args.As<PurchaseThanks>();
        if (thanks.rewards.empty()) return;
        const HunterChestInfo& reward = thanks.rewards.front();
        const RewardLook rewardLook = RewardLook::Of(reward);
        const bool isBullets = rewardLook.kind == RewardLook::Bullet;
        rewardText->text = Grouped(isBullets ? reward.BulletCount : reward.CurrencyCount);
        goldIcon->SetActive(rewardLook.kind == RewardLook::Gold);
        diamondIcon->SetActive(rewardLook.kind == RewardLook::Diamonds);
        ShowPicture(goodsIcon, isBullets ? rewardLook.bulletBoxPicture : "Gift/" + thanks.item->m_data->icon);
    }
    void OnPhysicalBack() override { UIController::Instance().CloseWin(WinName::HunterShopGetGiftPOP); }

    REFLECT(HunterShopGetGiftPOP, UIViewBase, rewardText, diamondIcon, goldIcon, goodsIcon)
};

REGISTER_COMPONENT(HunterShopGetGiftPOP)

} // namespace
} // namespace game
