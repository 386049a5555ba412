#include "game/hud/results/HudUI_Hunt_GmaeFinalPanel.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/ui/UiTweens.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/GroundScore.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/data/Rows.h"
#include "game/data/config/ShopTables.h"
#include "game/data/config/WorldTables.h"
#include "game/hud/HuntChat.h"
#include "game/hud/HunterFace.h"
#include "game/hud/results/DrawGroundScene.h"
#include "game/online/reports/ReportOnce.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterMissionController.h"
#include "game/player/HunterPlayer.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/progression/tasks/HunterTaskSystem.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/widgets/UIBtnBase.h"

namespace game {

REGISTER_COMPONENT(HudUI_Hunt_GmaeFinalPanel)

namespace {

// Returns the rival's comment in quotation marks. Empty if the rival is muted, or has only an emoji to say.
std::string RivalComment(MatchResult result) {
    const auto& rival = Hunt().HunterRobot;
    if (!rival || !HuntChat::RivalMaySpeak()) return "";
    auto mood = RobotChat::Mood(rival->FriendlyNum, {.reason = E_AIChatState::AllRoundScore,
                                                     .hasPlayerLost = result == MatchResult::Lost});
    const std::string phrase = mood ? RobotChat::Says(*mood, false).phrase : "";
    return phrase.empty() ? "" : "“" + Words(phrase) + "”";
}

void ShowGainOrLoss(const Ref<SceneObject>& plate, const Ref<Text>& label, const std::string& changeText) {
    plate->SetActive(changeText.find_first_of("123456789") != std::string::npos);
    label->text = changeText;
}

} // namespace

void HudUI_Hunt_GmaeFinalPanel::InitData(std::function<void()> onClose) {
    onClose_ = GuaranteedCallback(std::move(onClose));
    const auto& ground = Hunt().HuntingGround;
    if (!ground) {
        Log::Error("HudUI_Hunt_GmaeFinalPanel: no ground was hunted on");
        return onClose_.Call();
    }
    Chat->CloseChatNow();
    Tasks().CheckShowPopup();
    Appear(object, true);
    CloseClick->SetActive(false);
    PlayUISound("BOSSjinru");

    const HunterFace player = HunterFace::Player(), rival = HunterFace::Rival();
    const Settlement& settlement = LastSettlement();
    const MatchResult result = settlement.result;
    player.ShowHead(PlayerIcon);
    rival.ShowHead(AIIcon);
    player.ShowName(PlayerName);
    rival.ShowName(AIName);
    Word->text = RivalComment(result);
    PlayerAllScoer->SetValue(settlement.playerBefore, settlement.playerBefore);
    AIAllScoer->SetValue(settlement.robotBefore, settlement.robotBefore);
    ShowGainOrLoss(PlayerAddScoerObj, PlayerAddScoer, settlement.playerScore);
    ShowGainOrLoss(PlayerAddMoneyObj, PlayerAddMoney, settlement.playerMoney);
    ShowGainOrLoss(AIAddScoerObj, AIAddScoer, settlement.robotScore);
    ShowGainOrLoss(AIAddMoneyObj, AIAddMoney, settlement.robotMoney);
    PlayerStar->color = PlayerAddScoer->color = GainOrLossColor(settlement.playerScore);
    AIStar->color = AIAddScoer->color = GainOrLossColor(settlement.robotScore);
    RivalWins->plain = true;
    RivalWins->text = FormatText(Words("hud_lose"), rival.name);
    for (const Ref<SceneObject>& effect : PlayerWinEffect) effect->SetActive(result == MatchResult::Won);
    for (const Ref<SceneObject>& effect : AIWinEffect) effect->SetActive(result == MatchResult::Lost);
    Draw->SetActive(result == MatchResult::Draw);
    for (const Ref<SceneObject>& panel : ClosePanels) Appear(panel, false);

    ShowGround(*ground, settlement.groundScoreBefore);
    ShowChest(result);
    if (result != MatchResult::Draw) StartRoutine(this, AnimateScores(settlement));
    StartRoutine(this, ShowCloseButton());
    ReportOnce("tutorial_step_3-16");
}

Color HudUI_Hunt_GmaeFinalPanel::GainOrLossColor(const std::string& changeText) const {
    return changeText.starts_with('-') ? LossColor : GainColor;
}

void HudUI_Hunt_GmaeFinalPanel::ShowGround(const HuntingGround& ground, int oldScore) {
    CurChapter->text = Words(ground.GroundName);
    CurChapterName->text =
        "<color=#F64141><size=60>" + CurChapter->text + "</size></color>\u00A0\u00A0" + Words(ground.Name);
    ShowGroundScore(ground, WinAdd, LoseDif, SliderNum);
    // Shows how many points the next win on this ground adds. Hidden once the bar is full: the number would
    // be 0, and players could think that this win has brought nothing.
    WinAdd->object->Parent()->SetActive(ScoreOn(ground) < ground.MaxScore);
    Slider->maximum = static_cast<float>(ground.MaxScore);
    Slider->SetValue(static_cast<float>(oldScore));
    TweenValue(Slider, static_cast<float>(ScoreOn(ground)), 1).Delay(1.5f).RealTime();
    auto showScore = [label = SliderNum, maxScore = ground.MaxScore](int score) {
        label->text = Grouped(std::min(score, maxScore)) + "/" + Grouped(maxScore);
    };
    showScore(oldScore);
    TweenBetween(SliderNum, oldScore, ScoreOn(ground), 1, showScore).Delay(1.5f).RealTime();

    auto openedGround = Row<HuntingGround>(LastSettlement().openedGroundID);
    Opened->SetActive(openedGround != nullptr);
    if (openedGround) {
        OpenedName->text = Words(openedGround->Name);
        OpenedPrize->text = Grouped(openedGround->Award);
        Next->SetActive(false);
        return AllOpen->SetActive(false);
    }
    const HunterPlayer& player = *HunterPlayer::hunterPlayer;
    const HuntingGround* nextGround = nullptr;
    for (const auto& candidate : HunterMissionController::Instance().HunterMission)
        if (!nextGround && !player.IsGroundOpen(*candidate)) nextGround = candidate.get();
    Next->SetActive(nextGround);
    AllOpen->SetActive(!nextGround);
    if (!nextGround) return;
    NextName->text = FormatText(Words("hud_next_ground"), Words(nextGround->Name));
    // Shows the points that are missing, not the total. Next to this ground's bar, the total would be taken
    // for the bar's maximum.
    NextScore->text = FormatText(Words("hunt_120"), Grouped(nextGround->UnlockScore - player.HunterScore), 0);
}

void HudUI_Hunt_GmaeFinalPanel::ShowChest(MatchResult result) {
    int& wonChestId = Hunt().GameFinaShowChestId;
    PlayerAddAwardBox->SetActive(wonChestId != -1);
    NoRoom->SetActive(wonChestId == -1 && result != MatchResult::Lost); // no slot for a chest was free
    if (wonChestId == -1 || result == MatchResult::Lost) return;
    auto chest = Row<HuntingChest>(wonChestId);
    for (const Ref<Image>& icon : {AwardBoxIcon, AIAwardBoxIcon})
        ShowPicture(icon, chest ? kChestPictures.Of(chest->icon) : "");
    AwardBoxName->text = Words(chest ? chest->name : "hud_chest");
    wonChestId = -1;
}

Routine HudUI_Hunt_GmaeFinalPanel::AnimateScores(Settlement settlement) {
    co_await RealSeconds(1.5f);
    PlayUISound("Reward1");
    PlayerAllScoer->SetValue(settlement.playerBefore, settlement.playerAfter);
    AIAllScoer->SetValue(settlement.robotBefore, settlement.robotAfter);
}

Routine HudUI_Hunt_GmaeFinalPanel::ShowCloseButton() {
    co_await RealSeconds(2);
    Appear(CloseClick, true);
}

void HudUI_Hunt_GmaeFinalPanel::OnDisabled() {
    onClose_.Call();
    object->SetActive(false); // so that it is still hidden in the next hunt
}

void HudUI_Hunt_GmaeFinalPanel::Close() {
    ReportOnce("tutorial_step_3-17");
    DrawGroundScene(true);
    CloseClick->SetActive(false);
    onClose_.Call(); // the panel stays visible until the loading screen covers it
}

void HudUI_Hunt_GmaeFinalPanel::AgainClick() {
    AgainBtn->interactable = false;
    Appear(Qipao, true);
    static const std::vector<const char*> kRematchAnswers{"rematch_1", "rematch_2", "rematch_3", "rematch_4"};
    QipaoText->text = Words(Random::Pick(kRematchAnswers));
}

} // namespace game
