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

constexpr size_t kMaxListSize = 16 << 20;

std::string Trimmed(std::string text) {
    const char* blanks = " \t\r";
    text.erase(0, text.find_first_not_of(blanks));
    text.erase(text.find_last_not_of(blanks) + 1);
    return text;
}

bool HasFile(const std::string& file, const std::string& md5) {
    return HUtils::IsExit(file) && HUtils::md5file(file) == md5;
}

} // namespace

AsyncLoadProcess HFunctions::UpdateResource() {
    if (updating_.Running()) return process_;
    process_ = {};
    updating_ = StartCoroutine(Update(process_));
    return process_;
}

Routine HFunctions::Update(AsyncLoadProcess process) {
    TotalProgress = downloadingProgress = 0;
    hasDownloadCount = totalCount = 0;
    isUpdateComplete = false;
    downloadList.clear();

    // The current time in the address prevents a cached answer.
    std::string stamp;
    for (const char letter : DateTime::Now().ToString())
        if (letter >= '0' && letter <= '9') stamp += letter;
    const auto list = Web::Get(HConstant::LOCALE_ASSETS_BUNDLE_URL() + HUtils::GetPlatform() + "/" +
                                   HConstant::UPDATE_RESOURCE_FILE_LIST + "?v=" + stamp,
                               {}, {.bytes = kMaxListSize, .safely = true});
    co_await list;
    std::string fault = list->Answer().error;
    if (list->Answer().ok) {
        StagedFolder folder(HUtils::DataPathWithPlatform());
        co_await ReadList(list->Answer().body, folder, fault);
        if (fault.empty()) co_await DownloadAll(fault);
        const bool isWhole =
            fault.empty() &&
            WriteFile(folder.Stage() + HConstant::UPDATE_RESOURCE_FILE_LIST, list->Answer().body) &&
            folder.KeepAll() && folder.Swap();
        if (fault.empty() && !isWhole) fault = "the new content can't be put into its place";
    }
    downloadList.clear();
    if (!fault.empty()) {
        OnUpdateFaild.Raise(fault);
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
Routine HFunctions::ReadList(std::string list, StagedFolder& folder, std::string& fault) {
    std::istringstream lines(list);
    for (std::string line; fault.empty() && std::getline(lines, line);) {
        if (Trimmed(line).empty()) continue;
        const size_t bar = line.find('|');
        const std::string path = Trimmed(line.substr(0, bar));
        const std::string md5 = bar == std::string::npos ? "" : Trimmed(line.substr(bar + 1));
        if (path.empty() || path.ends_with('/') || !StaysInside(path) || md5.size() != 32) {
            fault = "the list of files can't be read: " + line.substr(0, 200);
            break;
        }
        co_await NextFrame(); // reading a file takes a while
        if (HasFile(folder.Stage() + path, md5)) continue;
        if (HasFile(HUtils::DataPathWithPlatform() + path, md5) && folder.Keep(path)) continue;
        auto download = std::make_shared<HotUpdate::Downloader>(path, folder.Stage(), LowerCase(md5));
        download->onDownloadSuccess.Add(this, &HFunctions::OnDownloadSuccess);
        downloadList.push_back(download);
    }
    totalCount = static_cast<int>(downloadList.size());
}

Routine HFunctions::DownloadAll(std::string& fault) {
    if (totalCount > 0) OnUpdateStart.Raise();
    for (const auto& download : downloadList) {
        bool failed = false;
        download->onDownloadFaild.Add([&](const std::string& what) {
            fault = what;
            failed = true;
        });
        download->StartDownload();
        while (!download->item->IsDownloadComplete && !failed) {
            co_await EndOfFrame();
            downloadingProgress = download->item->GetProcess();
            if (downloadingProgress <= 0 || downloadingProgress >= 1) continue;
            TotalProgress =
                (downloadingProgress + static_cast<float>(hasDownloadCount)) / static_cast<float>(totalCount);
            OnUpdating.Raise(TotalProgress);
        }
        if (failed) co_return;
    }
}

// ---- Restoring the content that came with the game ----

AsyncLoadProcess HFunctions::CheckExtractResource() {
    AsyncLoadProcess process;
    StartCoroutine(Extract(process));
    return process;
}

Routine HFunctions::Extract(AsyncLoadProcess process) {
    const std::string from = HUtils::AppContentPath();
    StagedFolder folder(HUtils::DataPathWithPlatform());
    folder.Empty();
    std::string files = std::string(HConstant::VERSION_TXT) + "\n" + HConstant::FIRST_PACKAGE_FILE_LIST +
                        "\n" + ReadFile(from + HConstant::FIRST_PACKAGE_FILE_LIST).value_or("");
    std::istringstream lines(files);
    std::string fault;
    for (std::string line; fault.empty() && std::getline(lines, line);) {
        const std::string path = Trimmed(line.substr(0, line.find('|')));
        if (path.empty()) continue;
        GameDebug::Log("正在解包文件：" + from + path);
        std::error_code error;
        if (StaysInside(path)) {
            HUtils::CreateDirectory(folder.Stage() + path);
            std::filesystem::copy_file(from + path, folder.Stage() + path,
                                       std::filesystem::copy_options::overwrite_existing, error);
        } else {
            error = std::make_error_code(std::errc::invalid_argument);
        }
        if (error) fault = path + ": " + error.message();
        co_await EndOfFrame();
    }
    if (fault.empty() && !folder.Swap()) fault = "the folder can't be changed";
    if (fault.empty()) {
        GameDebug::Log("解包资源完毕！！！");
    } else {
        folder.Empty(); // frees the space, in case the disk is full
        OnUpdateFaild.Raise(fault);
    }
    process.SetComplete();
}

} // namespace game
