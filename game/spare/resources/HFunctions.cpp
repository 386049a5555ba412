#include "game/spare/resources/HFunctions.h"

#include <filesystem>
#include <sstream>

#include "engine/base/Files.h"
#include "engine/base/FromOutside.h"
#include "engine/services/Web.h"
#include "game/core/GameDebug.h"
#include "game/core/Util.h"
#include "game/resources/HConstant.h"
#include "game/resources/HUtils.h"
#include "game/resources/LowerCase.h"
#include "game/spare/resources/StagedFolder.h"

namespace game {

namespace {

constexpr size_t kMaxFileListBytes = 16 << 20;

std::string TrimBlanks(std::string text) {
    const char* blanks = " \t\r";
    text.erase(0, text.find_first_not_of(blanks));
    text.erase(text.find_last_not_of(blanks) + 1);
    return text;
}

bool HasFileWithHash(const std::string& file, const std::string& md5) {
    return HUtils::IsExit(file) && HUtils::md5file(file) == md5;
}

} // namespace

AsyncLoadProcess HFunctions::UpdateResource() {
    if (updateRoutine_.Running()) return updateProcess_;
    updateProcess_ = {};
    updateRoutine_ = StartCoroutine(UpdateContent(updateProcess_));
    return updateProcess_;
}

Routine HFunctions::UpdateContent(AsyncLoadProcess process) {
    TotalProgress = downloadingProgress = 0;
    hasDownloadCount = totalCount = 0;
    isUpdateComplete = false;
    downloadList.clear();

    // The current time in the address prevents a cached answer.
    std::string timestamp;
    for (const char character : DateTime::Now().ToString())
        if (character >= '0' && character <= '9') timestamp += character;
    const auto listRequest = Web::Get(HConstant::LOCALE_ASSETS_BUNDLE_URL() + HUtils::GetPlatform() + "/" +
                                          HConstant::UPDATE_RESOURCE_FILE_LIST + "?v=" + timestamp,
                                      {}, {.bytes = kMaxFileListBytes, .safely = true});
    co_await listRequest;
    std::string errorMessage = listRequest->Answer().error;
    if (listRequest->Answer().ok) {
        StagedFolder stagedFolder(HUtils::DataPathWithPlatform());
        co_await QueueMissingFiles(listRequest->Answer().body, stagedFolder, errorMessage);
        if (errorMessage.empty()) co_await DownloadMissingFiles(errorMessage);
        const bool isContentReplaced =
            errorMessage.empty() &&
            WriteFile(stagedFolder.StagingFolder() + HConstant::UPDATE_RESOURCE_FILE_LIST,
                      listRequest->Answer().body) &&
            stagedFolder.KeepAll() && stagedFolder.Swap();
        if (errorMessage.empty() && !isContentReplaced)
            errorMessage = "the new content can't be put into its place";
    }
    downloadList.clear();
    if (!errorMessage.empty()) {
        OnUpdateFaild.Raise(errorMessage);
    } else {
        TotalProgress = 1;
        if (totalCount > 0) OnUpdating.Raise(TotalProgress);
        isUpdateComplete = true;
        OnUpdateComplete.Raise();
        if (HConstant::SERVIER_GAME_VERSION.empty())
            GameDebug::LogError("版本错误！！！请检查！！！");
        else
            HUtils::SetLocalGameVersion(HConstant::SERVIER_GAME_VERSION);
    }
    process.SetComplete();
}

// Reads the list: on each line a path, "|" and an MD5. Reuses files that exist already, and adds the others
// to `downloadList`.
Routine HFunctions::QueueMissingFiles(std::string fileList, StagedFolder& stagedFolder,
                                      std::string& errorMessage) {
    std::istringstream lines(fileList);
    for (std::string line; errorMessage.empty() && std::getline(lines, line);) {
        if (TrimBlanks(line).empty()) continue;
        const size_t separator = line.find('|');
        const std::string path = TrimBlanks(line.substr(0, separator));
        const std::string md5 = separator == std::string::npos ? "" : TrimBlanks(line.substr(separator + 1));
        if (path.empty() || path.ends_with('/') || !StaysInside(path) || md5.size() != 32) {
            errorMessage = "the list of files can't be read: " + line.substr(0, 200);
            break;
        }
        co_await NextFrame(); // reading a file takes a while
        if (HasFileWithHash(stagedFolder.StagingFolder() + path, md5)) continue;
        if (HasFileWithHash(HUtils::DataPathWithPlatform() + path, md5) && stagedFolder.Keep(path)) continue;
        auto download =
            std::make_shared<HotUpdate::Downloader>(path, stagedFolder.StagingFolder(), LowerCase(md5));
        download->onDownloadSuccess.Add(this, &HFunctions::OnDownloadSuccess);
        downloadList.push_back(download);
    }
    totalCount = static_cast<int>(downloadList.size());
}

Routine HFunctions::DownloadMissingFiles(std::string& errorMessage) {
    if (totalCount > 0) OnUpdateStart.Raise();
    for (const auto& download : downloadList) {
        bool hasFailed = false;
        download->onDownloadFaild.Add([&](const std::string& message) {
            errorMessage = message;
            hasFailed = true;
        });
        download->StartDownload();
        while (!download->item->IsDownloadComplete && !hasFailed) {
            co_await EndOfFrame();
            downloadingProgress = download->item->GetProcess();
            if (downloadingProgress <= 0 || downloadingProgress >= 1) continue;
            TotalProgress =
                (downloadingProgress + static_cast<float>(hasDownloadCount)) / static_cast<float>(totalCount);
            OnUpdating.Raise(TotalProgress);
        }
        if (hasFailed) co_return;
    }
}

// ---- Restoring the content that came with the game ----

AsyncLoadProcess HFunctions::CheckExtractResource() {
    AsyncLoadProcess process;
    StartCoroutine(ExtractContent(process));
    return process;
}

Routine HFunctions::ExtractContent(AsyncLoadProcess process) {
    const std::string contentFolder = HUtils::AppContentPath();
    StagedFolder stagedFolder(HUtils::DataPathWithPlatform());
    stagedFolder.Clear();
    std::string fileList = std::string(HConstant::VERSION_TXT) + "\n" + HConstant::FIRST_PACKAGE_FILE_LIST +
                           "\n" + ReadFile(contentFolder + HConstant::FIRST_PACKAGE_FILE_LIST).value_or("");
    std::istringstream lines(fileList);
    std::string errorMessage;
    for (std::string line; errorMessage.empty() && std::getline(lines, line);) {
        const std::string path = TrimBlanks(line.substr(0, line.find('|')));
        if (path.empty()) continue;
        GameDebug::Log("正在解包文件：" + contentFolder + path);
        std::error_code error;
        if (StaysInside(path)) {
            HUtils::CreateDirectory(stagedFolder.StagingFolder() + path);
            std::filesystem::copy_file(contentFolder + path, stagedFolder.StagingFolder() + path,
                                       std::filesystem::copy_options::overwrite_existing, error);
        } else {
            error = std::make_error_code(std::errc::invalid_argument);
        }
        if (error) errorMessage = path + ": " + error.message();
        co_await EndOfFrame();
    }
    if (errorMessage.empty() && !stagedFolder.Swap()) errorMessage = "the folder can't be changed";
    if (errorMessage.empty()) {
        GameDebug::Log("解包资源完毕！！！");
    } else {
        stagedFolder.Clear(); // frees the space, in case the disk is full
        OnUpdateFaild.Raise(errorMessage);
    }
    process.SetComplete();
}

} // namespace game
