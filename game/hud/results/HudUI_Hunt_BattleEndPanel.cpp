#include "game/hud/results/HudUI_Hunt_BattleEndPanel.h"

#include "game/battle/BattleHuntController.h"
#include "game/battle/HuntEvents.h"
#include "game/battle/Settlement.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/hud/HunterFace.h"
#include "game/hud/results/DrawGroundScene.h"
#include "game/online/reports/AnalyticsSDKManager.h"
#include "game/online/reports/ReportOnce.h"
#include "game/player/HunterGuideSystam.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/windows/UIController.h"

namespace game {

REGISTER_COMPONENT(HudUI_Hunt_MonsterIcon)
REGISTER_COMPONENT(HudUI_Hunt_ruondCell)
REGISTER_COMPONENT(RoundCellParent)
REGISTER_COMPONENT(HudUI_Hunt_BattleEndCell)
REGISTER_COMPONENT(HudUI_Hunt_BattleEndPanel)

namespace {

constexpr int kTutorialPreyId = 128;

void ShowPrey(int preyId, const Ref<Image>& picture, const Ref<Text>& nameText) {
    auto prey = Row<HuntingPrey>(preyId);
    ShowPicture(picture, prey ? kPreyPictures.Of(prey->Pic) : "");
    nameText->text = prey ? Words(prey->Name) : "";
}

void SetAllActive(const std::vector<Ref<SceneObject>>& objects, bool isActive) {
    for (const Ref<SceneObject>& each : objects) each->SetActive(isActive);
}

} // namespace

// ---- An animal ----

void HudUI_Hunt_ruondCell::Show(const RoundLine& line) {
    ShowPrey(line.preyID, PrayIcon, PrayName);
    HunterFace::Player().ShowHead(PlayerIcon);
    PlayerScoer->text = Grouped(line.player);
    PlayerKillImage->sprite = VerdictIcon(line.playerVerdict);
    SetAllActive(GuideAIInfo, line.hasRobot);
    if (!line.hasRobot) return;
    HunterFace::Rival().ShowHead(AIIcon);
    AIScoer->text = Grouped(line.robot);
    AIKillImage->sprite = VerdictIcon(line.robotVerdict);
}

const std::shared_ptr<Sprite>& HudUI_Hunt_ruondCell::VerdictIcon(E_ShootEvaluate verdict) const {
    switch (verdict) {
    case E_ShootEvaluate::Kill: return Kill;
    case E_ShootEvaluate::OnRedKill: return PerfectKill;
    case E_ShootEvaluate::OnYellowKill: return OneShootKill;
    default: return NotKill;
    }
}

void RoundCellParent::Show(const std::vector<RoundLine>& lines, float lineHeight) {
    for (size_t i = 0; i < lines.size(); ++i) {
        HudUI_Hunt_ruondCell& cell = Cells.At(i);
        cell.Show(lines[i]);
        cell.Get<RectTransform>()->SetAnchoredY(-lineHeight * static_cast<float>(i));
    }
    Cells.HideFrom(lines.size());
}

// ---- A round ----

void HudUI_Hunt_BattleEndCell::Show(const RoundScores& round, int roundIndex) {
    Round->text = FormatText(Words("hunt_024"), roundIndex + 1);
    PlayerScoer->text = Grouped(round.player);
    AIScoer->text = Grouped(round.robot);
    HunterFace::Player().ShowHead(PlayerIcon);
    HunterFace::Rival().ShowHead(AIIcon);
    SetAllActive(GuideAIInfo, round.lines.empty() || round.lines[0].hasRobot);
    RoundCellParent->Show(round.lines, CellParentHeight);
    CellRect->SetPivot({0.5f, 1}); // it unfolds downwards
    for (size_t i = 0; i < round.lines.size(); ++i) {
        HudUI_Hunt_MonsterIcon& icon = animalIcons_.At(i);
        ShowPrey(round.lines[i].preyID, icon.MonsterIcon, icon.MonsterName);
    }
    animalIcons_.HideFrom(round.lines.size());
    unfoldedHeight_ = CellParentHeight * static_cast<float>(round.lines.size());
    ZhedieArror->SetLocalScale(Vector3(1));
}

void HudUI_Hunt_BattleEndCell::ShowRuondCellList() {
    if (unfoldedHeight_ <= 0 || foldTween_) return;
    roundCellParentIsShow = !roundCellParentIsShow;
    ZhedieArror->SetLocalScale({1, roundCellParentIsShow ? -1 : 1, 1});
    RoundCellParent->object->SetActive(true);
    const float startHeight = roundCellParentIsShow ? 0 : unfoldedHeight_;
    foldTween_ =
        TweenBetween(CellRect, startHeight, unfoldedHeight_ - startHeight, unfoldedHeight_ / ZhedieSpeed,
                     [this](float height) {
                         CellRect->SetHeight(height);
                         Get<RectTransform>()->SetHeight(BattleEndCellRectHeight + height);
                     })
            .RealTime()
            .OnComplete([this] { RoundCellParent->object->SetActive(roundCellParentIsShow); });
}

// ---- The match ----

void HudUI_Hunt_BattleEndPanel::InitData(const std::vector<HuntRoundInfo>& rounds,
                                         std::function<void()> onClose) {
    onClose_ = GuaranteedCallback(std::move(onClose));
    DrawGroundScene(false);
    Appear(object, true);
    HunterFace::Player().Show(PlayerIcon, PlayerName, PlayerAllScoer);
    HunterFace::Rival().Show(AIIcon, AIName, AIAllScoer);
    const MatchTotals totals(rounds);
    PlayerScoer->text = Grouped(totals.player);
    AIScoer->text = Grouped(totals.robot);
    ShowResult(LastSettlement().result);
    EventCenter::Dispatch(ConstKey::Event_Chat, E_AIChatState::AllRoundScore, Hunt().IsPlayerRound, 0, false,
                          LastSettlement().result == MatchResult::Lost);
    for (size_t i = 0; i < rounds.size(); ++i)
        battleEndCells.At(i).Show(RoundScores(rounds[i]), static_cast<int>(i));
    ReportOnce("tutorial_step_3-14");
}

void HudUI_Hunt_BattleEndPanel::GuideInitData(int killScore, int precisionScore, E_ShootEvaluate verdict) {
    DrawGroundScene(false);
    Appear(object, true);
    GuideAIInfo->SetActive(false);
    ChatBtn2->SetActive(false);
    HunterFace::Player().Show(PlayerIcon, PlayerName, PlayerAllScoer);
    PlayerScoer->text = Grouped(killScore + precisionScore);
    ShowResult(MatchResult::Won);
    Title->text = Words("hud_first_prey"); // there was no rival to beat
    battleEndCells.At(0).Show(
        RoundScores(RoundLine{kTutorialPreyId, killScore + precisionScore, 0, verdict, {}, false}), 0);
}

void HudUI_Hunt_BattleEndPanel::ShowResult(MatchResult result) {
    Title->plain = true; // no markup, because it may contain the rival's name
    Title->text = result == MatchResult::Won    ? Words("hud_win")
                  : result == MatchResult::Lost ? FormatText(Words("hud_lose"), HunterFace::Rival().name)
                                                : Words("hud_draw");
    SetAllActive(PlayerWin, result == MatchResult::Won);
    SetAllActive(AIWin, result == MatchResult::Lost);
    if (result != MatchResult::Draw) PlayUISound(result == MatchResult::Won ? "guanqshengli" : "guanqshibai");
}

void HudUI_Hunt_BattleEndPanel::Close() {
    PlayUISound("tongyonganniu");
    if (!IsTutorial()) {
        GmaeFinalPanel->InitData(onClose_.Release());
    } else {
        DrawGroundScene(true);
        UIController::Instance().OpenWin(WinName::HunterGuideBattleEnd);
        AnalyticsSDKManager::AnalyticsEvent("guide", E_AnalyticsType::QarnData,
                                            {{"guide_id", "tutorial_step_2_9"}});
    }
    Appear(object, false);
    ReportOnce("tutorial_step_3-15");
}

} // namespace game
