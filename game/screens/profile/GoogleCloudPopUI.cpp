// The dialog of the cloud save. Its pages:
//   C1  compares this device's game with the cloud save
//   C5  asks before the cloud save replaces this device's game
//   C2  closes the game after that
//   C7  asks before this device's game replaces the cloud save
//   C4  asks before this device's game is uploaded
//   C3  shows an error; C6 is the same page with the caller's text

#include "engine/services/Application.h"
#include "game/account/cloud/GoogleCloudSave.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/Util.h"
#include "game/player/HunterPlayer.h"
#include "game/resources/HUtils.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

class GoogleCloudPopUI : public UIViewBase {
  public:
    Ref<SceneObject> C1, C2, C3, C4, C5, C7;
    Ref<Text> LocalGold, LocalDim, LocalScore, LocalMaxChapter;
    Ref<Text> CloudGold, CloudlDim, CloudScore, CloudMaxChapter;
    Ref<Text> C3Tip, C7Text;

    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        UIController::Instance().CloseLoading(0, {}); // the loading screen would cover the dialog
        const auto requestedPage = args.As<CloudPage>();
        ShowContent(requestedPage.name == "C6" ? "C3" : requestedPage.name);
        if (requestedPage.name == "C6") C3Tip->text = requestedPage.text;
        if (!isPageShown_) CloseSelf(); // an empty dialog would block all touches
    }

    // `DownloadCloudData` and `KeepLocalData` only ask for confirmation. `SaveCloudData2Local` and
    // `CancleSaveCloudData2Local` then replace the other save.
    void DownloadCloudData() { ShowContent("C5"); }
    void SaveCloudData2Local() { ShowContent(GoogleCloudSave::CloudData2Local() ? "C2" : "C3"); }
    void KeepLocalData() { ShowContent("C7"); }
    void CancleSaveCloudData2Local() { UploadIfOnline(&GoogleCloudSave::KeepLocal); }
    void UploadData2Cloud() {
        UploadIfOnline([] { GoogleCloudSave::UploadData2Cloud(false); });
    }
    void OnPhysicalBack() override {
        if (pageName_ == "C2") return Application::Quit(); // the running game still has the replaced progress
        if (pageName_ == "C1") GoogleCloudSave::AskLater();
        CloseSelf();
    }

    REFLECT(GoogleCloudPopUI, UIViewBase, C1, C2, C3, C4, C5, C7, LocalGold, LocalDim, LocalScore,
            LocalMaxChapter, CloudGold, CloudlDim, CloudScore, CloudMaxChapter, C3Tip, C7Text,
            DownloadCloudData, SaveCloudData2Local, KeepLocalData, CancleSaveCloudData2Local,
            UploadData2Cloud)

  private:
    void UploadIfOnline(void (*upload)()) {
        if (!HUtils::isNetworking()) {
            BlackFlyTipSpawner::Show(Words("Save13"));
            return ShowContent("C3");
        }
        CloseSelf();
        upload(); // opens C3 if the upload fails
    }
    void ShowContent(const std::string& pageName) {
        pageName_ = pageName;
        const std::pair<const char*, Ref<SceneObject>> pages[] = {{"C1", C1}, {"C2", C2}, {"C3", C3},
                                                                  {"C4", C4}, {"C5", C5}, {"C7", C7}};
        isPageShown_ = false;
        for (const auto& [name, content] : pages) {
            content->SetActive(pageName == name);
            isPageShown_ |= pageName == name;
        }
        if (pageName == "C1") ShowComparison();
        if (pageName == "C3") C3Tip->text = Words("download01");
        if (pageName == "C7")
            C7Text->text =
                Words(GoogleCloudSave::HasOtherPurchases() ? "cloud_keep_paid" : "cloud_keep_text");
    }

    void ShowComparison() {
        const HunterPlayer& career = *HunterPlayer::hunterPlayer;
        LocalGold->text = Grouped(career.HunterGold.ownCount);
        LocalDim->text = Grouped(career.HunterDiamond);
        LocalScore->text = Grouped(career.HunterScore);
        LocalMaxChapter->text = std::to_string(career.CurLockChapter);
        const GoogleCloudSave::Figures cloudFigures = GoogleCloudSave::GetHunterPlayerSomeDataFromJson();
        auto groupedNumber = [](const std::string& digits) {
            return digits.empty() ? "" : Grouped(Util::ToLong(digits));
        };
        CloudGold->text = groupedNumber(cloudFigures.gold);
        CloudlDim->text = groupedNumber(cloudFigures.diamonds);
        CloudScore->text = groupedNumber(cloudFigures.score);
        CloudMaxChapter->text = cloudFigures.chapter;
    }

    std::string pageName_;
    bool isPageShown_ = false;
};

REGISTER_COMPONENT(GoogleCloudPopUI)

} // namespace
} // namespace game
