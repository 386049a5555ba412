#include "game/hud/results/HudUI_Hunt_BattleRoundEndPanel.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/input/Input.h"
#include "engine/ui/layout/LayoutGroup.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/HuntEvents.h"
#include "game/battle/Settlement.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"
#include "game/core/LanguageController.h"
#include "game/hud/HunterFace.h"
#include "game/hud/results/DrawGroundScene.h"
#include "game/hud/results/HudUI_Hunt_BattleEndPanel.h"
#include "game/online/reports/ReportOnce.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/ui/widgets/Appear.h"

namespace game {

REGISTER_COMPONENT(HudUI_Hunt_BattleRoundEndPanel)

void HudUI_Hunt_BattleRoundEndPanel::OnCreated() {
    EventCenter::GetEvent(ConstKey::Event_HunterBattleRoundShowEnd)
        ->Register(this, &HudUI_Hunt_BattleRoundEndPanel::CloseForm);
}

void HudUI_Hunt_BattleRoundEndPanel::InitData(const std::vector<AiHitShootInfo>& animalRecords,
                                              std::function<void()> onClose) {
    tutorialResult_.reset();
    onClose_ = GuaranteedCallback(std::move(onClose));
    ShowTurnResult(animalRecords);
    ReportTutorialSteps();
    EventCenter::Dispatch(ConstKey::Event_Chat, E_AIChatState::RoundScore, Hunt().IsPlayerRound, 0,
                          GamePanel->curScorePlayer < GamePanel->curScoreRobot, false);
}

void HudUI_Hunt_BattleRoundEndPanel::GuideInitData(const std::vector<AiHitShootInfo>& animalRecords) {
    tutorialResult_ = TutorialResult();
    for (const AiHitShootInfo& animalRecord : animalRecords)
        if (IsAnimal(animalRecord) && !animalRecord.Scores.empty())
            tutorialResult_ = {animalRecord.ScoreKill, animalRecord.ScorePrecision, animalRecord.Evaluate};
    ShowTurnResult(animalRecords);
}

void HudUI_Hunt_BattleRoundEndPanel::ShowTurnResult(const std::vector<AiHitShootInfo>& animalRecords) {
    closeRoutine_.Stop();
    Appear(object, true);
    for (const Ref<SceneObject>& each : {GuideAIScore, GuideLead}) each->SetActive(!tutorialResult_);
    ShowAnimals(animalRecords);
    ShowHunters();
    AddTurnScore(ScoreOf(animalRecords));
    DrawGroundScene(false);
    PlayUISound("BOSSqiehuan");
    closeRoutine_ = StartRoutine(this, pendingReplayCount_ == 0 ? Close(5) : CloseAfterTimeout());
    TapHint->SetActive(false);
    closeOnTapRoutine_.Stop();
    closeOnTapRoutine_ = StartRoutine(this, CloseOnTap());
    CloseForm(); // all replays may have ended before the panel opened
}

void HudUI_Hunt_BattleRoundEndPanel::ShowAnimals(const std::vector<AiHitShootInfo>& animalRecords) {
    const float topPadding = animalRecords.size() == 1 ? 420 : animalRecords.size() == 2 ? 200 : 100;
    CellParent->Get<LayoutGroup>()->padding.y = topPadding;
    ScrollRect->vertical = topPadding == 100;
    pendingReplayCount_ = 0;
    size_t cellCount = 0;
    for (const AiHitShootInfo& animalRecord : animalRecords) {
        if (animalRecord.AIID == 0) continue; // the entry for the misses
        animalCells_.At(cellCount++).Show(animalRecord);
        pendingReplayCount_ += IsKill(animalRecord.Evaluate);
    }
    animalCells_.HideFrom(cellCount);
}

void HudUI_Hunt_BattleRoundEndPanel::ShowHunters() {
    const HunterFace player = HunterFace::Player(), rival = HunterFace::Rival();
    player.Show(Icon1, TextName1, TextHuntScore3);
    rival.Show(Icon2, TextName2, TextHuntScore4);
    TextRound->text = FormatText(Words("hunt_024"), Hunt().CurNodeIndex + 1);
    const bool isPlayerTurn = Hunt().IsPlayerRound;
    TurnOver->text = Words(isPlayerTurn ? "hud_turn_over" : "hud_turn_over_rival");
    (isPlayerTurn ? player : rival).ShowHead(TurnIcon);
    const Color& hunterColor = isPlayerTurn ? PlayerColor : RivalColor;
    TurnEdge->color = TurnIconEdge->color = Plus->color = AllScore->Get<Text>()->color = hunterColor;
}

void HudUI_Hunt_BattleRoundEndPanel::AddTurnScore(int turnScore) {
    const bool isPlayerTurn = Hunt().IsPlayerRound;
    GamePanel->AddScore(turnScore, isPlayerTurn);
    const int shooterScore = isPlayerTurn ? GamePanel->scorePlayer : GamePanel->scoreRobot;
    const int otherScore = isPlayerTurn ? GamePanel->scoreRobot : GamePanel->scorePlayer;
    GameDebug::Log(FormatText(isPlayerTurn ? "curRoundScore: {0}  curPlayerScore:{1} scoreDif:{2}"
                                           : "curRoundScore: {0}  curAIScore:{1} scoreDif:{2}",
                              turnScore, shooterScore - turnScore, turnScore));
    AllScore->SetValue(0, turnScore);
    (isPlayerTurn ? TextHuntScore1 : TextHuntScore2)->SetValue(shooterScore - turnScore, shooterScore);
    (isPlayerTurn ? TextHuntScore2 : TextHuntScore1)->SetValue(otherScore, otherScore);
    BeforeNum->text = Grouped(shooterScore - turnScore);
    OtherLabel->text = Words(isPlayerTurn ? "word_rival" : "word_you");
    OtherNum->text = Grouped(otherScore);
    OtherNum->color = isPlayerTurn ? RivalColor : PlayerColor;
    LeadLabel->text = Words(shooterScore >= otherScore ? "hud_lead" : "hud_behind");
    LeadNum->text = Grouped(std::abs(shooterScore - otherScore));
    LeadNum->color = GamePanel->scorePlayer >= GamePanel->scoreRobot ? GainColor : RivalColor;
}

// ---- Until the match goes on ----

void HudUI_Hunt_BattleRoundEndPanel::CloseForm() {
    if (pendingReplayCount_ == 0) return;
    GameDebug::Log("BattleRoundEndAnimPlayEndCount preyCount: " + ToText(pendingReplayCount_));
    if (Hunt().BattleRoundEndAnimPlayEndCount < pendingReplayCount_) return;
    GameDebug::Log("BattleRoundEndAnimPlayEndCount End: ");
    pendingReplayCount_ = Hunt().BattleRoundEndAnimPlayEndCount = 0;
    closeRoutine_.Stop();
    closeRoutine_ = StartRoutine(this, Close(1));
}

// Closes the panel if the end of a kill replay is never reported. A replay takes a few seconds.
Routine HudUI_Hunt_BattleRoundEndPanel::CloseAfterTimeout() {
    co_await RealSeconds(20.0f * static_cast<float>(pendingReplayCount_));
    Log::Error(
        FormatText("the turn's result no longer waits for the replays of {0} kills", pendingReplayCount_));
    pendingReplayCount_ = Hunt().BattleRoundEndAnimPlayEndCount = 0;
    co_await Close(0);
}

// Closes the panel at a tap, but not before its numbers have stopped counting.
Routine HudUI_Hunt_BattleRoundEndPanel::CloseOnTap() {
    co_await RealSeconds(2.5f);
    Appear(TapHint, true);
    auto isTap = [](const TouchEvent& touch) { return touch.phase == TouchPhase::Began; };
    while (std::ranges::none_of(Input::TouchEvents(), isTap)) co_await NextFrame();
    pendingReplayCount_ = 0;
    closeRoutine_.Stop();
    closeRoutine_ = StartRoutine(this, Close(0));
}

Routine HudUI_Hunt_BattleRoundEndPanel::Close(float delay) {
    co_await Seconds(delay);
    AudioManager::Instance().MuteChannel(EAudioChannel::Music, false);
    DrawGroundScene(true);
    if (tutorialResult_) {
        BattleEndPanel->GuideInitData(tutorialResult_->score, tutorialResult_->precision,
                                      tutorialResult_->verdict);
        AudioManager::Instance().StopLayer(EAudioLayer::BGM);
    }
    Appear(object, false);
    onClose_.Call();
}

void HudUI_Hunt_BattleRoundEndPanel::ReportTutorialSteps() const {
    static constexpr std::pair<const char*, const char*> kStepNames[] = {
        {"tutorial_step_3-2", "tutorial_step_3-3"},   {"tutorial_step_3-4", "tutorial_step_3-5"},
        {"tutorial_step_3-6", "tutorial_step_3-7"},   {"tutorial_step_3-8", "tutorial_step_3-9"},
        {"tutorial_step_3-10", "tutorial_step_3-11"}, {"tutorial_step_3-12", "tutorial_step_3-13"}};
    size_t turnIndex = static_cast<size_t>(Hunt().CurNodeIndex * 2 + Hunt().IsPlayerRound);
    if (turnIndex >= std::size(kStepNames)) return;
    ReportOnce(kStepNames[turnIndex].first);
    ReportOnce(kStepNames[turnIndex].second);
}

} // namespace game
