// The summary of a chest. Lists all rewards, then returns to the window that opened the chest. If a rifle can
// now be unlocked or levelled up, a tap on its row opens it.

#include <algorithm>

#include "engine/frame/Routine.h"
#include "engine/frame/Tween.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/ScrollArea.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/WinName.h"
#include "game/online/reports/ReportOnce.h"
#include "game/player/CultivateSystem.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/player/weapons/RiflePages.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/progression/shop/NewGiftType.h"
#include "game/screens/ScreenEvents.h"
#include "game/screens/parts/RewardLook.h"
#include "game/screens/parts/RiflePanel.h"
#include "game/ui/widgets/ClassTag.h"
#include "game/ui/widgets/ListRows.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/windows/UICommpont.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

class HunterRewardSummaryCell : public Component {
  public:
    Ref<ClassTag> ChestClassColor;
    Ref<Text> Name, number;
    Ref<Image> jinbiIcon, diamondIcon, weaponIcon, bulletIcon; // gold, diamonds, rifle, bullet
    Ref<Image> Card;
    Ref<Text> Pieces;       // the word "pieces" after the number
    Ref<SceneObject> Ready; // the rifle can be unlocked or levelled up
    Ref<Text> ReadyText;

    void Show(const HunterChestInfo& reward) {
        rifleId_ = reward.WeaponDebrisID;
        const RewardLook rewardLook = RewardLook::Of(reward);
        Name->text = rewardLook.name;
        number->text = rewardLook.amount;
        ChestClassColor->Show(rewardLook.grade);
        ShowPicture(Card, rewardLook.pieceIcon);
        Pieces->text = FormatText(Words("chest_pieces"), reward.WeaponDebrisCount);
        for (const auto& [kind, image] : {std::pair(RewardLook::Gold, jinbiIcon),
                                          {RewardLook::Diamonds, diamondIcon},
                                          {RewardLook::Rifle, weaponIcon},
                                          {RewardLook::Bullet, bulletIcon}})
            ShowPicture(image, kind == rewardLook.kind ? rewardLook.picture : "");

        const HunterWeaponSystem& rifles = Rifles();
        const bool isReady = rewardLook.kind == RewardLook::Rifle && rifles.CanLevelUp(reward.WeaponDebrisID);
        Ready->SetActive(isReady);
        if (isReady)
            ReadyText->text =
                Words(rifles.IsHaveWeapon(reward.WeaponDebrisID) ? "rifle_level_up" : "rifle_unlock");
    }
    void Click() { OpenRifle(*Rifles().GetWeapon(rifleId_)); }

    REFLECT(HunterRewardSummaryCell, Component, ChestClassColor, Name, number, jinbiIcon, diamondIcon,
            weaponIcon, bulletIcon, Card, Pieces, Ready, ReadyText, Click)

  private:
    int rifleId_ = 0;
};

class HunterChestUI_ShowChest : public UIViewBase {
  public:
    Ref<game::HunterRewardSummaryCell> HunterRewardSummaryCell;
    Ref<SceneObject> CellParent;
    Ref<ScrollArea> Scrollview;
    Ref<ClassTag> Chest; // like the rays, in the colour of the best reward
    Ref<Image> Rays;

    // Without arguments, shows the same rewards as before, because the player has returned from a rifle.
    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        revealRoutine.Stop(); // the window may be refreshed while it is open
        scrollTween_.Kill();
        const auto* newSummary = args.Get<ShowChestRewardSummary>();
        if (!newSummary) {
            for (size_t i = 0; i < summary.Award.size(); ++i) cells.At(i).Show(summary.Award[i]);
            return;
        }
        summary = *newSummary;
        cells.HideFrom(0);
        Scrollview->SetVertical(1);
        ShowBestRewardColour();
        revealRoutine = StartRoutine(this, DelayShowChestItem());
        ReportOnce("tutorial_step_4_6");
    }

    void CloseChestUI() {
        ReportOnce("tutorial_step_4_7");
        CloseSelf();
        GoBack();
    }
    void OnPhysicalBack() override { CloseChestUI(); }
    void OnCloseStart() override {
        UIViewBase::OnCloseStart();
        // Muted by `HunterChestUI_OpenChest`.
        AudioManager::Instance().MuteChannel(EAudioChannel::Voice, false);
        UICommpont::Instance()->HunterTaskPopup->ClosePopup(); // would cover the chests on the main screen
    }

    REFLECT(HunterChestUI_ShowChest, UIViewBase, HunterRewardSummaryCell, CellParent, Scrollview, Chest, Rays,
            CloseChestUI)

  private:
    void ShowBestRewardColour() {
        int bestGrade = 1;
        for (const HunterChestInfo& reward : summary.Award)
            bestGrade = std::max(bestGrade, RewardLook::Of(reward).grade);
        Chest->Show(bestGrade);
        const float alpha = Rays->color.a;
        Rays->color = Chest->Get<Image>()->color;
        Rays->color.a = alpha;
    }

    // Lists the rewards one after another.
    Routine DelayShowChestItem() {
        for (size_t i = 0; i < summary.Award.size(); ++i) {
            co_await Seconds(0.15f);
            game::HunterRewardSummaryCell& cell = cells.At(i);
            cell.Show(summary.Award[i]);
            cell.transform->SetLocalScale(Vector3(0.8f));
            TweenScale(cell.transform, 1, 0.2f).Eased(Ease::OutBack);
            PlayUISound("tongyonganniu");
        }
        co_await Seconds(0.4f);
        // If the list is longer than the window, scrolls to its end and back to the best rewards.
        ScrollTo(0);
        co_await Seconds(1.6f);
        if (Scrollview->NormalizedPosition().y == 0) ScrollTo(1);
    }
    // Scrolls to `heightFraction` (1 = the top). Stops if the player drags the list.
    void ScrollTo(float heightFraction) {
        auto setHeight = [this](float newFraction) {
            if (Scrollview->IsDragged())
                scrollTween_.Kill();
            else
                Scrollview->SetVertical(newFraction);
        };
        scrollTween_ = TweenTo(
            Scrollview, [this] { return Scrollview->NormalizedPosition().y; }, setHeight, heightFraction,
            0.6f);
    }

    void GoBack() {
        const std::string& openedBy = summary.openedBy;
        WinName nextWindow = WinName::HunterMainUI;
        WinArgs arguments{WinName::HunterChestUI_ShowChest}; // makes the main screen restart its music
        if (openedBy == "HunterBulletInfoView") {
            nextWindow = WinName::HunterBulletInfoView;
            arguments = BulletPage{.bullet = Bullets().currentBulletInfoView};
        } else if (openedBy.starts_with("GiftBagUI")) {
            bool isPackPage = openedBy == "GiftBagUI" || openedBy == "GiftBagUI_GigBag";
            nextWindow = WinName::GiftBagUI;
            arguments = {isPackPage ? NewGiftType::GigBag : NewGiftType::HunterChest};
        } else if (openedBy == "HunterShop") {
            nextWindow = WinName::HunterShop;
        } else if (openedBy == "HunterRankSeasonEndPopup") {
            EventCenter::Dispatch(ConstKey::Event_closeHunterRankSeasonEndPopup);
        }
        UIController::Instance().OpenWin(nextWindow, OpenFlag::Ignore, std::move(arguments));
    }

    ListRows<game::HunterRewardSummaryCell> cells{HunterRewardSummaryCell, CellParent};
    RoutineHandle revealRoutine;
    Tween scrollTween_;
    ShowChestRewardSummary summary;
};

REGISTER_COMPONENT(HunterRewardSummaryCell)
REGISTER_COMPONENT(HunterChestUI_ShowChest)

} // namespace
} // namespace game
