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
std::string LastWord(MatchResult result) {
    const auto& rival = Hunt().HunterRobot;
    if (!rival || !HuntChat::RivalMaySpeak()) return "";
    auto mood = RobotChat::Mood(
        rival->FriendlyNum, {.state = E_AIChatState::AllRoundScore, .allScore = result == MatchResult::Lost});
    const std::string phrase = mood ? RobotChat::Says(*mood, false).phrase : "";
    return phrase.empty() ? "" : "“" + Words(phrase) + "”";
}

void ShowChange(const Ref<SceneObject>& plate, const Ref<Text>& label, const std::string& change) {
    plate->SetActive(change.find_first_of("123456789") != std::string::npos);
    label->text = change;
}

} // namespace

void HudUI_Hunt_GmaeFinalPanel::InitData(std::function<void()> onClose) {
    close_ = GuaranteedCallback(std::move(onClose));
    const auto& ground = Hunt().HuntingGround;
    if (!ground) {
        Log::Error("HudUI_Hunt_GmaeFinalPanel: no ground was hunted on");
        return close_.Call();
    }
    Chat->CloseChatNow();
    Tasks().CheckShowPopup();
    Appear(object, true);
    CloseClick->SetActive(false);
    PlayUISound("BOSSjinru");

    const HunterFace player = HunterFace::Player(), rival = HunterFace::Rival();
    const Settlement& settled = LastSettlement();
    const MatchResult result = settled.result;
    player.ShowHead(PlayerIcon);
    rival.ShowHead(AIIcon);
    player.ShowName(PlayerName);
    rival.ShowName(AIName);
    Word->text = LastWord(result);
    PlayerAllScoer->SetValue(settled.playerBefore, settled.playerBefore);
    AIAllScoer->SetValue(settled.robotBefore, settled.robotBefore);
    ShowChange(PlayerAddScoerObj, PlayerAddScoer, settled.playerScore);
    ShowChange(PlayerAddMoneyObj, PlayerAddMoney, settled.playerMoney);
    ShowChange(AIAddScoerObj, AIAddScoer, settled.robotScore);
    ShowChange(AIAddMoneyObj, AIAddMoney, settled.robotMoney);
    PlayerStar->color = PlayerAddScoer->color = ColorOf(settled.playerScore);
    AIStar->color = AIAddScoer->color = ColorOf(settled.robotScore);
    RivalWins->plain = true;
    RivalWins->text = FormatText(Words("hud_lose"), rival.name);
    for (const Ref<SceneObject>& effect : PlayerWinEffect) effect->SetActive(result == MatchResult::Won);
    for (const Ref<SceneObject>& effect : AIWinEffect) effect->SetActive(result == MatchResult::Lost);
    Draw->SetActive(result == MatchResult::Draw);
    for (const Ref<SceneObject>& panel : ClosePanels) Appear(panel, false);

    ShowGround(*ground, settled.groundBefore);
    ShowChest(result);
    if (result != MatchResult::Draw) StartRoutine(this, CountScores(settled));
    StartRoutine(this, ShowClose());
    ReportOnce("tutorial_step_3-16");
}

Color HudUI_Hunt_GmaeFinalPanel::ColorOf(const std::string& change) const {
    return change.starts_with('-') ? LossColor : GainColor;
}

void HudUI_Hunt_GmaeFinalPanel::ShowGround(const HuntingGround& ground, int before) {
    CurChapter->text = Words(ground.GroundName);
    CurChapterName->text =
        "<color=#F64141><size=60>" + CurChapter->text + "</size></color>\u00A0\u00A0" + Words(ground.Name);
    ShowGroundScore(ground, WinAdd, LoseDif, SliderNum);
    // Shows how many points the next win on this ground adds. Hidden once the bar is full: the number would
    // be 0, and players could think that this win has brought nothing.
    WinAdd->object->Parent()->SetActive(ScoreOn(ground) < ground.MaxScore);
    Slider->maximum = static_cast<float>(ground.MaxScore);
    Slider->SetValue(static_cast<float>(before));
    TweenValue(Slider, static_cast<float>(ScoreOn(ground)), 1).Delay(1.5f).RealTime();
    auto write = [label = SliderNum, most = ground.MaxScore](int score) {
        label->text = Grouped(std::min(score, most)) + "/" + Grouped(most);
    };
    write(before);
    TweenBetween(SliderNum, before, ScoreOn(ground), 1, write).Delay(1.5f).RealTime();

    auto opened = Row<HuntingGround>(LastSettlement().opened);
    Opened->SetActive(opened != nullptr);
    if (opened) {
        OpenedName->text = Words(opened->Name);
        OpenedPrize->text = Grouped(opened->Award);
        Next->SetActive(false);
        return AllOpen->SetActive(false);
    }
    const HunterPlayer& hunter = *HunterPlayer::hunterPlayer;
    const HuntingGround* next = nullptr;
    for (const auto& other : HunterMissionController::Instance().HunterMission)
        if (!next && !hunter.IsGroundOpen(*other)) next = other.get();
    Next->SetActive(next);
    AllOpen->SetActive(!next);
    if (!next) return;
    NextName->text = FormatText(Words("hud_next_ground"), Words(next->Name));
    // Shows the points that are missing, not the total. Next to this ground's bar, the total would be taken
    // for the bar's maximum.
    NextScore->text = FormatText(Words("hunt_120"), Grouped(next->UnlockScore - hunter.HunterScore), 0);
}

void HudUI_Hunt_GmaeFinalPanel::ShowChest(MatchResult result) {
    int& won = Hunt().GameFinaShowChestId;
    PlayerAddAwardBox->SetActive(won != -1);
    NoRoom->SetActive(won == -1 && result != MatchResult::Lost); // no slot for a chest was free
    if (won == -1 || result == MatchResult::Lost) return;
    auto chest = Row<HuntingChest>(won);
    for (const Ref<Image>& icon : {AwardBoxIcon, AIAwardBoxIcon})
        ShowPicture(icon, chest ? kChestPictures.Of(chest->icon) : "");
    AwardBoxName->text = Words(chest ? chest->name : "hud_chest");
    won = -1;
}

Routine HudUI_Hunt_GmaeFinalPanel::CountScores(Settlement settled) {
    co_await RealSeconds(1.5f);
    PlayUISound("Reward1");
    PlayerAllScoer->SetValue(settled.playerBefore, settled.playerAfter);
    AIAllScoer->SetValue(settled.robotBefore, settled.robotAfter);
}

Routine HudUI_Hunt_GmaeFinalPanel::ShowClose() {
    co_await RealSeconds(2);
    Appear(CloseClick, true);
}

void HudUI_Hunt_GmaeFinalPanel::OnDisabled() {
    close_.Call();
    object->SetActive(false); // so that it is still hidden in the next hunt
}

void HudUI_Hunt_GmaeFinalPanel::Close() {
    ReportOnce("tutorial_step_3-17");
    DrawGroundScene(true);
    CloseClick->SetActive(false);
    close_.Call(); // the panel stays visible until the loading screen covers it
}

void HudUI_Hunt_GmaeFinalPanel::AgainClick() {
    AgainBtn->interactable = false;
    Appear(Qipao, true);
    static const std::vector<const char*> kAnswers{"rematch_1", "rematch_2", "rematch_3", "rematch_4"};
    QipaoText->text = Words(Random::Pick(kAnswers));
}

} // namespace game
