// The player's profile: name, portrait, statistics of all hunts, and the accounts that save them.

#include "engine/services/Application.h"
#include "game/account/cloud/GoogleCloudSave.h"
#include "game/account/signin/SignInNodes.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/Percent.h"
#include "game/core/WinName.h"
#include "game/data/Rows.h"
#include "game/data/config/RankTables.h"
#include "game/http/ServerCall.h"
#include "game/player/HunterPlayer.h"
#include "game/player/Player.h"
#include "game/player/PlayerEvents.h"
#include "game/screens/profile/Account.h"
#include "game/screens/rank/RankCells.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/widgets/UIBtnBase.h"
#include "game/ui/windows/PopWinCtrl.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

class HunterPlayerInfoUI : public UIViewBase {
  public:
    Ref<Image> headImage, RankImage;
    Ref<Text> PlayerName, uidText, MaxRank, RankNum;
    Stars Star;
    Ref<Text> HunterGold, AccumulativeGold;
    Ref<Text> BattleCount, BattleWinCount, BattleWinRate, HunterWinningStreak, MaxBattleWS;
    Ref<Text> KillPreyCount, PerfectKillCount, PerfectKillRate, HeadKillCount, HeartKillCount;
    Ref<SceneObject> googleBtnLogin, faceBookBtnLogin; // cover the buttons of bound accounts

    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        EventCenter::GetEvent(ConstKey::Event_ChangeName)
            ->Register(this, &HunterPlayerInfoUI::RefreshPlayerName);
        EventCenter::GetEvent(ConstKey::Event_ChangeHead)
            ->Register(this, &HunterPlayerInfoUI::RefreshHeadImage);
        RefreshPlayerName();
        RefreshHeadImage();
        uidText->text = "UID:" + ServerCall::PlayerId();
        ShowCareer();
        SetBtnLogin();
        CheckAccount();
    }

    void OnPlayerChanged() override { ShowCareer(); }

    void OnCloseStart() override {
        UIViewBase::OnCloseStart();
        EventCenter::GetEvent(ConstKey::Event_ChangeName)
            ->Unregister(this, &HunterPlayerInfoUI::RefreshPlayerName);
        EventCenter::GetEvent(ConstKey::Event_ChangeHead)
            ->Unregister(this, &HunterPlayerInfoUI::RefreshHeadImage);
    }

    void CopyUID() {
        Application::SetClipboard(ServerCall::PlayerId());
        BlackFlyTipSpawner::Show(Words("hunt_226"));
    }
    void ChangeName() { OpenPopup(WinName::ChangeNamePopUI); }
    void ChangeHead() { OpenPopup(WinName::ChangeHeadImagePopUI); }
    void Google() { Login(LoginType::googlepc); }
    void FaceBook() { Login(LoginType::facebook); }
    void OpenSettingUI() { UIController::Instance().OpenWin(WinName::HunterSetting); }
    void Close() { UIController::Instance().Back(); }
    void OnPhysicalBack() override { Close(); }

    REFLECT(HunterPlayerInfoUI, UIViewBase, headImage, RankImage, PlayerName, uidText, MaxRank, RankNum, Star,
            HunterGold, AccumulativeGold, BattleCount, BattleWinCount, BattleWinRate, HunterWinningStreak,
            MaxBattleWS, KillPreyCount, PerfectKillCount, PerfectKillRate, HeadKillCount, HeartKillCount,
            googleBtnLogin, faceBookBtnLogin, CopyUID, ChangeName, ChangeHead, Google, FaceBook,
            OpenSettingUI, Close)

  private:
    void RefreshPlayerName() {
        PlayerName->plain = true;
        PlayerName->text = Player::player->nickName;
    }
    void RefreshHeadImage() { ShowPicture(headImage, PortraitPath(Player::player->HeadImage)); }

    void OpenPopup(WinName popup) {
        // Does nothing while another popup is open.
        if (UIController::Instance().currentUI() == UIController::Instance().Get(winName))
            PopWinCtrl::Instance().PushPopWin(winName, popup);
    }

    void ShowCareer() {
        const HunterPlayer& career = *HunterPlayer::hunterPlayer;
        const std::pair<Ref<Text>, int64_t> numbers[] = {
            {RankNum, career.HunterScore},
            {HunterGold, career.HunterGold.ownCount},
            {AccumulativeGold, career.AccumulativeGold},
            {BattleCount, career.BattleCount},
            {BattleWinCount, career.BattleWinCount},
            {HunterWinningStreak, career.HunterWinningStreak},
            {MaxBattleWS, career.MaxBattleWS},
            {KillPreyCount, career.KillPreyCount},
            {PerfectKillCount, career.PerfectKillCount},
            {HeadKillCount, career.HeadKillCount},
            {HeartKillCount, career.HeartKillCount},
        };
        for (const auto& [text, number] : numbers) text->text = Grouped(number);
        const auto huntCount = static_cast<float>(career.BattleCount),
                   winCount = static_cast<float>(career.BattleWinCount);
        BattleWinRate->text = ReachedPercent(huntCount > 0 ? winCount / huntCount : 0);
        PerfectKillRate->text = ReachedPercent(career.PerfectKillRate);
        MaxRank->text = Words("Rank_" + std::to_string(career.MaxRank));
        if (auto tier = Row<HunterRank>(career.PlayerRank)) ShowTier(*tier, RankImage, Star);
    }

    void SetBtnLogin() { // marks the bound accounts
        googleBtnLogin->SetActive(GamePlay::Instance()->bindGoogle);
        faceBookBtnLogin->SetActive(GamePlay::Instance()->bindFacebook);
    }

    // Asks the server in the background whether another device has saved since, and which accounts are bound.
    void CheckAccount() {
        auto checkTree = std::make_shared<FSMTree>(std::make_shared<DownLoadCloudNode>());
        auto bindNode = std::make_shared<ServerBindNode>(LoginType::Default, true);
        checkTree->head->AddYesNode(bindNode);
        checkTree->head->AddNoNode(bindNode);
        checkTree->onRunComplete = [self = Ref<HunterPlayerInfoUI>(this)] {
            if (self) self->SetBtnLogin();
        };
        checkTree->Run();
    }

    void Login(LoginType type) {
        auto self = Ref<HunterPlayerInfoUI>(this);
        SignIn(
            type,
            [=] {
                if (self) self->Refresh({});
            },
            [=] {
                if (self) self->SetBtnLogin();
            });
    }
};

REGISTER_COMPONENT(HunterPlayerInfoUI)

} // namespace
} // namespace game
