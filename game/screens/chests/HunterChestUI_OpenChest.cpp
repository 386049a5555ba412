// Plays the opening of a chest: it drops in, waits for a tap and reveals one card after another, each
// announced by light in the colour of its grade. The rewards were granted before, so nothing is lost if the
// player leaves or the game is killed.

#include "engine/frame/Time.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/UiTweens.h"
#include "game/core/LanguageController.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/hud/GroundPicture.h"
#include "game/online/reports/ReportOnce.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/progression/chests/ChestPages.h"
#include "game/progression/chests/HuntingChestSystem.h"
#include "game/progression/tasks/HunterTaskSystem.h"
#include "game/resources/ResMgr.h"
#include "game/screens/chests/ChestAnimation.h"
#include "game/screens/chests/RewardCard.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/widgets/FlyingCoins.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

constexpr int kEpicGrade = 4;       // the lowest grade that gets a longer show
constexpr float kVeilAlpha = 0.78f; // opacity of the veil behind the chest

class HunterChestUI_OpenChest : public UIViewBase {
  public:
    Ref<RawImage> rawImage;       // the 3D chest
    Ref<Image> Ground;            // the ground that the chest comes from
    Ref<Image> Veil, Rays, Flash; // dark veil; light in the colour of the next reward
    std::vector<Ref<Image>> Halo; // around a rare card
    Ref<Text> ChestName, ChestGround, remainCards;
    Ref<SceneObject> tapOpen, skipButton, Left;
    Ref<RewardCard> Reward;
    Ref<EarlierReward> GoldChip, DiamondChip; // money that was revealed before
    Ref<FlyingCoins> EffectParent;

    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        openingRoutine.Stop(); // the window may get another chest while it is open
        // `HunterChestUI_ShowChest` unmutes it.
        AudioManager::Instance().MuteChannel(EAudioChannel::Voice, true);
        const auto chestOpening = args.As<ChestOpening>();
        summary = {HuntingChestSystem::ChestRewardSort(chestOpening.rewards), chestOpening.openedBy};
        Tasks().CheckShowPopup();

        auto chestRow = Row<HuntingChest>(chestOpening.chest);
        chestGrade = chestRow ? chestRow->grade : 1;
        bestGrade = 0;
        ChestName->text = chestRow ? Words(chestRow->name) : "";
        ChestGround->text = chestRow ? FormatText(Words("hunt_077"), chestRow->tour) : "";
        if (auto ground = Row<HuntingGround>(chestRow ? chestRow->tour : 0))
            Ground->sprite = PictureOf(*ground);
        Tweens::Kill(Rays);
        Rays->color.a = Flash->color.a = 0; // hidden until the chest arrives
        DarkenScreen(kVeilAlpha, 0);        // the previous chest may have left it darker
        for (SceneObject* element : {tapOpen.Get(), skipButton.Get(), Left.Get(), Reward->object,
                                     GoldChip->object, DiamondChip->object})
            element->SetActive(false);
        for (const Ref<Image>& light : Halo) light->object->SetActive(false);
        openingRoutine = StartRoutine(this, PlayOpening());
    }

    void OnUpdate() override {
        if (!chest) return;
        rawImage->texture = chest->Picture();
        Rays->transform->SetPosition(Vector3(ToCanvas(chest->Mouth()), 0));
    }

    void OnClickChest() { isTapped = true; }
    void OnClickTapToOpenIt() {
        ReportOnce("tutorial_step_4_5");
        isTapped = true;
    }
    void OpenHunterChestShow() { // skips the remaining cards
        if (!openingRoutine) return;
        openingRoutine.Stop();
        OpenSummary();
    }
    void OnPhysicalBack() override {} // only taps and the skip button continue

    REFLECT(HunterChestUI_OpenChest, UIViewBase, rawImage, Ground, Veil, Rays, Flash, ChestName, ChestGround,
            remainCards, tapOpen, skipButton, Left, Reward, GoldChip, DiamondChip, Halo, EffectParent,
            OnClickChest, OnClickTapToOpenIt, OpenHunterChestShow)

  private:
    // Loads the 3D scene. It is kept for later chests, and inactive while the window is hidden.
    Routine LoadScene() {
        auto sceneRequest = AssetKit::ResMgr::Instance().AsyncLoadAssets<ObjectTree>("Scene/Chest/Chest");
        co_await sceneRequest;
        if (auto sceneTemplate = sceneRequest->ResultAs<ObjectTree>())
            chest = Instantiate(sceneTemplate, object)->Get<ChestAnimation>();
        co_await NextFrame();
    }

    Routine PlayOpening() {
        if (!chest) co_await LoadScene();
        if (!chest) co_return OpenSummary();
        TintRays(chestGrade, 0.6f);
        chest->Arrive(chestGrade);
        PlayUISound("baoxiangfeiru");
        co_await Seconds(ChestAnimation::kLandingSeconds);
        chest->Shake(1.2f);
        co_await Until([this] { return !chest->IsArriving(); });
        chest->PlayAnim("DaiJi");
        Appear(tapOpen, true);
        constexpr double kFirstShiver = 0.9, kShiverInterval = 2; // seconds, as in the idle animation
        isTapped = false;
        for (double nextShiver = Time::time + kFirstShiver; !isTapped; co_await NextFrame()) {
            if (Time::time < nextShiver) continue;
            PlayUISound("Chest_Shiver");
            nextShiver += kShiverInterval;
        }

        Appear(tapOpen, false);
        Appear(skipButton, true);
        for (size_t i = 0; i < summary.Award.size(); ++i) {
            co_await RevealReward(RewardLook::Of(summary.Award[i]), summary.Award[i], i == 0);
            ShowRemainingCardCount(summary.Award.size() - i - 1);
            co_await WaitForTap();
            DismissCard(summary.Award[i]);
        }
        OpenSummary();
    }

    void ShowRemainingCardCount(size_t cardCount) {
        Appear(Left, cardCount > 0);
        if (cardCount == 0) return; // the label keeps its text while it fades out
        remainCards->text = FormatText(Words("chest_cards_left"), cardCount);
    }

    // Waits for a new tap. Earlier taps, during the animation, don't count.
    Routine WaitForTap() {
        isTapped = false;
        co_await Until([this] { return isTapped; });
    }

    // Reveals one reward: the lid opens, light announces the grade, a card flies out and turns over.
    // Takes about 1.3 seconds for the first reward and 0.9 for others. Epic and better ones take longer. If
    // such a reward is better than all before it, the chest also rattles before the lid opens.
    Routine RevealReward(RewardLook rewardLook, HunterChestInfo reward, bool isFirst) {
        const bool isEpicOrBetter = rewardLook.grade >= kEpicGrade,
                   isNewBest = isEpicOrBetter && rewardLook.grade > bestGrade;
        bestGrade = std::max(bestGrade, rewardLook.grade);
        chest->SetEffect(0);
        if (isNewBest) co_await AnnounceReward(rewardLook.grade);
        PlayUISound("oneOpenChest");
        chest->PlayAnim(isFirst || isNewBest ? "BoxOpen" : "ZaiCiDakai");
        co_await Seconds(isFirst || isNewBest ? 0.44f : 0.26f);
        chest->SetEffect(rewardLook.grade);
        TintRays(rewardLook.grade, 1);
        if (isFirst || isNewBest) PlayUISound("Chest_Burst");
        if (isNewBest) PlayFlash(rewardLook.grade, 0.6f);
        if (isFirst) {
            co_await Seconds(0.16f);
            chest->StepAside(0.5f);
        }
        co_await Seconds(isFirst ? 0.15f : 0.06f);
        Reward->FlyFrom(ToCanvas(chest->Mouth()), rewardLook, reward);
        co_await Seconds(RewardCard::kFlightSeconds);
        if (isEpicOrBetter) {
            TintRays(rewardLook.grade, 1.4f);
            Reward->Tremble();
            co_await Seconds(0.5f);
            co_await Reward->Spin();
            PlayFlash(rewardLook.grade, 0.35f);
        }
        const bool isMoney = rewardLook.kind == RewardLook::Gold || rewardLook.kind == RewardLook::Diamonds;
        PlayUISound(isMoney ? "getGold" : isEpicOrBetter ? "Rare_Card" : "getWeapon");
        TintRays(rewardLook.grade, 0.5f);
        chest->DimLight();
        if (isEpicOrBetter) ShowHalo(rewardLook.grade);
        co_await Reward->TurnFaceUp();
    }

    // Darkens the screen and rattles the closed chest.
    Routine AnnounceReward(int rewardGrade) {
        PlayUISound("Rare_Rattle");
        TintRays(rewardGrade, 0);
        DarkenScreen(0.94f, 0.25f);
        chest->Rattle(rewardGrade);
        co_await Seconds(ChestAnimation::kRattleSeconds);
        DarkenScreen(kVeilAlpha, 0.2f);
    }
    void DarkenScreen(float alpha, float seconds) {
        Color colour = Veil->color;
        colour.a = alpha;
        Tweens::Kill(Veil);
        TweenColor(Veil, colour, seconds);
    }
    void PlayFlash(int rewardGrade, float strength) {
        Color colour = LightColour(rewardGrade);
        colour.a = strength;
        Tweens::Kill(Flash);
        Flash->color = colour;
        colour.a = 0;
        TweenColor(Flash, colour, 0.4f);
    }

    void ShowHalo(int rewardGrade) {
        Color colour = LightColour(rewardGrade);
        colour.a = 0.25f;
        for (size_t i = 0; i < Halo.size(); ++i) {
            Halo[i]->color = colour;
            Appear(Halo[i], true);
            Halo[i]->transform->SetLocalScale(Vector3(0.3f));
            TweenScale(Halo[i]->transform, 1, 0.3f + 0.15f * static_cast<float>(i)).Eased(Ease::OutBack);
        }
    }

    void DismissCard(const HunterChestInfo& reward) {
        Reward->Leave();
        for (const Ref<Image>& light : Halo) Appear(light, false);
        if (reward.AwardType != ChestAwardType::Currency) return;
        const Ref<EarlierReward> chip = reward.CurrencyID == "gold" ? GoldChip : DiamondChip;
        chip->Show(reward.CurrencyCount);
        EffectParent->Fly(Reward->Currency_icon, chip->Icon->transform, [chip] { chip->Bump(); });
    }

    Color LightColour(int rewardGrade) const {
        return chest->lights.at(static_cast<size_t>(std::clamp(rewardGrade, 1, 6) - 1));
    }
    void TintRays(int rewardGrade, float strength) { // rarer rewards shine brighter
        Color colour = LightColour(rewardGrade);
        colour.a = (0.1f + 0.05f * static_cast<float>(rewardGrade)) * strength;
        TweenColor(Rays, colour, 0.2f);
    }

    // Converts a share of the screen to canvas units from the centre.
    Vector2 ToCanvas(Vector2 screenFraction) const {
        return (screenFraction - Vector2(0.5f)) * rawImage->Rectangle()->Size();
    }

    void OpenSummary() {
        CloseSelf();
        UIController::Instance().OpenWin(WinName::HunterChestUI_ShowChest, OpenFlag::Popup, summary);
    }

    Ref<ChestAnimation> chest;
    ShowChestRewardSummary summary;
    int chestGrade = 1, bestGrade = 0; // `bestGrade`: of the rewards that were revealed so far
    bool isTapped = false;
    RoutineHandle openingRoutine;
};

REGISTER_COMPONENT(HunterChestUI_OpenChest)

} // namespace
} // namespace game
