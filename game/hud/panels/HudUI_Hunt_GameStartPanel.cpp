// The window between the start button and the hunt. A rival is found, both hunters pay their stake, and the
// prize counts up, while the match is prepared. The player can't go back from here.
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/frame/Routine.h"
#include "engine/frame/Time.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/controls/Slider.h"
#include "game/account/cloud/GoogleCloudSave.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/GroundScore.h"
#include "game/battle/Settlement.h"
#include "game/battle/TestLevelData.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/SceneName.h"
#include "game/core/Util.h"
#include "game/core/WinName.h"
#include "game/data/config/WorldTables.h"
#include "game/hud/GroundPicture.h"
#include "game/hud/HunterFace.h"
#include "game/hud/panels/HudUI_Hunt_AnimalsCell.h"
#include "game/hud/panels/MatchOutcome.h"
#include "game/online/reports/ReportOnce.h"
#include "game/player/HunterPlayer.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/widgets/TextFlash.h"
#include "game/ui/windows/UIController.h"
#include "game/ui/windows/UIViewBase.h"
#include "game/world/ChapterController.h"
#include "game/world/levels/Mission.h"

namespace game {
namespace {

// Returns the ambient sound of a level, by its scene, weather and time of day.
std::string AmbientSoundOf(const LevelInfo& level) {
    const char* landName = level.sceneName == SceneName::Hunt02          ? "Lake"
                           : level.sceneName == SceneName::Hunt02_Winter ? "Snow"
                           : level.sceneName == SceneName::Hunt03        ? "Canyon"
                                                                         : "Valley";
    switch (level.sceneAtmosphere) {
    case SceneAtmosphere::Rain: return "Rain";
    case SceneAtmosphere::Night: return std::string(landName) + "_Night";
    case SceneAtmosphere::Dusk:
    case SceneAtmosphere::Mist:
    case SceneAtmosphere::Snowfall: return std::string(landName) + "_Dusk";
    default: return std::string(landName) + "_Day";
    }
}

class HudUI_Hunt_GameStartPanel : public UIViewBase {
  public:
    Ref<SceneObject> Matching, GameStartPanel; // the search and its result; the start of the hunt
    std::vector<Ref<SceneObject>> Matching_Effect;
    // Of each pair, the first is shown while searching, and the second once a rival is found.
    Ref<SceneObject> Image2, MatchingEnd_Image2;
    Ref<SceneObject> left_PanelUserInfo, right_PanelUserInfo;
    Ref<SceneObject> MatchingEnd_left_PanelUserInfo, MatchingEnd_right_PanelUserInfo;
    Ref<Image> MatchingPlayerIcon, MatchingEnd_MatchingPlayerIcon, MatchingAIIcon, MatchingEnd_MatchingAIIcon;
    Ref<Text> MatchingPlayerName, MatchingPlayerAllScore, MatchingPlayerBettng;
    Ref<Text> MatchingAIName, MatchingAIAllScore, MatchingAIBettng;
    Ref<Image> Icon1, Icon2;
    Ref<Text> TextName1, TextHuntScore1, TextHuntCoin1, TextName2, TextHuntScore2, TextHuntCoin2;
    Ref<SceneObject> Prey, Progress; // shown while searching; shown once a rival is found
    std::vector<Ref<HudUI_Hunt_AnimalsCell>> PreyCell;
    Ref<SceneObject> Pool; // the prize, after both have paid
    Ref<TextFlash> TextGoldPool;
    Ref<Text> CurChapter, CurChapterName, GroundScore, WinAdd, LoseDif, SliderNum;
    Ref<Slider> Slider; // the player's score, as a share of the ground's maximum
    std::vector<std::shared_ptr<Sprite>> aiIcons;
    std::vector<std::shared_ptr<Sprite>> BGImage; // while searching; once a rival is found
    Ref<Image> MatchingImage;

    // Takes a `RivalSearch`. Without one, uses the current ground.
    void Refresh(const WinArgs& args) override;
    void OnPhysicalBack() override {} // the back key does nothing
    void OnUpdate() override;         // shows random portraits during the search

    REFLECT(HudUI_Hunt_GameStartPanel, UIViewBase, Matching, GameStartPanel, Matching_Effect, Image2,
            MatchingEnd_Image2, left_PanelUserInfo, right_PanelUserInfo, MatchingEnd_left_PanelUserInfo,
            MatchingEnd_right_PanelUserInfo, MatchingPlayerIcon, MatchingEnd_MatchingPlayerIcon,
            MatchingAIIcon, MatchingEnd_MatchingAIIcon, MatchingPlayerName, MatchingPlayerAllScore,
            MatchingPlayerBettng, MatchingAIName, MatchingAIAllScore, MatchingAIBettng, Icon1, Icon2,
            TextName1, TextHuntScore1, TextHuntCoin1, TextName2, TextHuntScore2, TextHuntCoin2, Prey,
            Progress, PreyCell, Pool, TextGoldPool, CurChapter, CurChapterName, GroundScore, WinAdd, LoseDif,
            SliderNum, Slider, aiIcons, BGImage, MatchingImage)

  private:
    Routine PrepareMatch(); // plays the search, charges the player, and enters the hunt at the end
    void ShowSearchState(bool isRivalFound);
    void ShowGround(const Mission& mission);
    void ShowRival();
    Mission* ChooseMission() const;
    void CancelMatch();

    std::shared_ptr<const HuntingGround> ground_;
    TestLevelData testLevel_;
    RoutineHandle preparationRoutine_;
    bool isShufflingPortraits_ = false; // shows random portraits
    float secondsSincePortrait_ = 0;    // seconds since the last random portrait
};

REGISTER_COMPONENT(HudUI_Hunt_GameStartPanel)

void HudUI_Hunt_GameStartPanel::Refresh(const WinArgs& args) {
    UIViewBase::Refresh(args);
    preparationRoutine_.Stop();
    isShufflingPortraits_ = false;
    GameStartPanel->SetActive(false);
    Matching->SetActive(true);
    const auto search = args.As<RivalSearch>();
    ground_ = search.ground ? search.ground : Hunt().HuntingGround;
    testLevel_ = search.test ? *search.test : TestLevelData();
    if (!ground_) {
        Log::Error("HudUI_Hunt_GameStartPanel: no ground to hunt on");
        return CancelMatch();
    }
    BGImage.assign(2, PictureOf(*ground_));
    // Hidden at once, so that the last hunt's rival doesn't fade out in this search.
    for (const Ref<SceneObject>& each : {MatchingEnd_Image2, Progress}) each->SetActive(false);
    ShowSearchState(false);
    GoogleCloudSave::UploadData2Cloud(true);
    Hunt().SetHunterRobot();
    // Loads the rival's portrait before it is shown.
    HunterFace::Rival().ShowHead(MatchingEnd_MatchingAIIcon);
    Hunt().ThrowNum();

    Pool->SetActive(false);
    TextGoldPool->SetValue(0, 0);
    HunterFace player = HunterFace::Player();
    player.score = HunterPlayer::hunterPlayer->HunterScore;
    player.Show(Icon1, TextName1, TextHuntScore1);
    player.Show(MatchingPlayerIcon, MatchingPlayerName, MatchingPlayerAllScore);
    player.ShowHead(MatchingEnd_MatchingPlayerIcon);
    for (const Ref<Text>& feeText : {TextHuntCoin1, TextHuntCoin2, MatchingPlayerBettng, MatchingAIBettng})
        feeText->text = Grouped(ground_->EntranceCost);
    preparationRoutine_ = StartRoutine(this, PrepareMatch());
}

Routine HudUI_Hunt_GameStartPanel::PrepareMatch() {
    // Checked before the player is charged.
    Mission* mission = ChooseMission();
    if (!mission || !Hunt().CanEnterBattle(*mission)) {
        CancelMatch();
        co_return;
    }
    PlayUISound("matching1", true);
    ShowGround(*mission);
    co_await Seconds(0.3f);
    isShufflingPortraits_ = true;
    co_await Seconds(static_cast<float>(Random::Int(3, 6)));

    isShufflingPortraits_ = false;
    ShowRival();
    ShowSearchState(true);
    AudioManager::Instance().StopChannel(EAudioChannel::Effect);
    // The ground's scene plays this sound itself once it is loaded.
    AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::Environment,
                                  AmbientSoundOf(*mission->levelData()), true);
    co_await Seconds(1.3f);

    for (const Ref<SceneObject>& effect : Matching_Effect) Appear(effect, false);
    GameStartPanel->SetActive(true); // shows the same cards in the same place
    Matching->SetActive(false);
    ChargeMatch(*ground_);
    PlayUISound("matching2");
    ReportOnce("tutorial_step_3-1");
    co_await Seconds(1.35f);

    Appear(Pool, true);
    TextGoldPool->time = 1.5f;
    TextGoldPool->SetValue(0, ground_->Award);
    PlayUISound("zhifuhuangjin");
    co_await Seconds(3);

    const LevelInfo& level = *mission->levelData();
    AIPaths routes;
    for (const NodeInfo& node : level.nodeInfos) {
        auto& nodeRoutes = routes.emplace_back();
        for (const auto& animal : node.aiInfo.aiItems)
            nodeRoutes.push_back({animal.ID, animal.PathName.empty() ? "" : Random::Pick(animal.PathName)});
    }
    MatchOutcome plannedOutcome = MatchOutcome::GetAI(*ground_, mission->missionID);
    if (testLevel_.IsTest && testLevel_.Score != -1) plannedOutcome = {testLevel_.Score, testLevel_.IsWin};
    co_await Hunt().InitAI(static_cast<float>(plannedOutcome.score), plannedOutcome.robotWins, level.ID,
                           std::move(routes));
    Hunt().EnterBattle(*mission);
    CloseSelf();
}

Mission* HudUI_Hunt_GameStartPanel::ChooseMission() const {
    const std::string levelIds = ground_->ConnectLevel;
    int levelId =
        testLevel_.IsTest ? testLevel_.LevelID : Util::ToInt(Random::Pick(Util::Split(levelIds, '|')));
    Mission* mission = ChapterController::Instance().FindMission(levelId);
    if (!mission)
        Log::Error(
            FormatText("HudUI_Hunt_GameStartPanel: ground {0} has no level {1}", ground_->ID, levelId));
    return mission;
}

void HudUI_Hunt_GameStartPanel::CancelMatch() {
    BlackFlyTipSpawner::Show(Words("match_closed"));
    // Returns to the main screen, where the player came from.
    UIController::Instance().OpenWin(WinName::HunterMainUI, OpenFlag::CheckRepeat);
}

// ---- Display ----

void HudUI_Hunt_GameStartPanel::ShowSearchState(bool isRivalFound) {
    for (const Ref<SceneObject>& effect : Matching_Effect) Appear(effect, isRivalFound);
    Appear(Image2, !isRivalFound);
    Appear(MatchingEnd_Image2, isRivalFound);
    // Without fading: the cards overlap, and would show through each other.
    for (const Ref<SceneObject>& card : {left_PanelUserInfo, right_PanelUserInfo})
        card->SetActive(!isRivalFound);
    for (const Ref<SceneObject>& card : {MatchingEnd_left_PanelUserInfo, MatchingEnd_right_PanelUserInfo})
        card->SetActive(isRivalFound);
    Appear(Prey, !isRivalFound);
    Appear(Progress, isRivalFound);
    if (isRivalFound < BGImage.size()) MatchingImage->sprite = BGImage[isRivalFound];
}

void HudUI_Hunt_GameStartPanel::ShowGround(const Mission& mission) {
    HudUI_Hunt_AnimalsCell::ShowPrey(*ground_, PreyCell);
    CurChapter->text = Words(ground_->GroundName);
    CurChapterName->text = "<color=#F64141><size=60>" + CurChapter->text + "</size></color>\u00A0\u00A0" +
                           Words(mission.missionData->missionName);
    GroundScore->text = FormatText(Words("match_ground_score"), Words(ground_->Name));
    ShowGroundScore(*ground_, WinAdd, LoseDif, SliderNum);
    const int score = ScoreOn(*ground_);
    Slider->SetValue(score == 0 ? 0 : static_cast<float>(score) / static_cast<float>(ground_->MaxScore));
}

void HudUI_Hunt_GameStartPanel::ShowRival() {
    HunterFace rival = HunterFace::Rival();
    rival.Show(Icon2, TextName2, TextHuntScore2);
    rival.Show(MatchingAIIcon, MatchingAIName, MatchingAIAllScore);
    rival.ShowHead(MatchingEnd_MatchingAIIcon);
}

void HudUI_Hunt_GameStartPanel::OnUpdate() {
    if (!isShufflingPortraits_ || aiIcons.empty()) return;
    secondsSincePortrait_ += Time::dt;
    if (secondsSincePortrait_ < 0.1f) return;
    secondsSincePortrait_ = 0;
    MatchingAIIcon->sprite = Random::Pick(aiIcons);
}

} // namespace
} // namespace game
