#include "game/resources/updates/DownloadMgr.h"

#include <algorithm>
#include <filesystem>

#include <nlohmann/json.hpp>

#include "engine/base/Files.h"
#include "engine/base/FromOutside.h"
#include "engine/base/Log.h"
#include "engine/reflect/Json.h"
#include "engine/services/Web.h"
#include "game/core/CoroutineMgr.h"
#include "game/core/FileTools.h"
#include "game/core/GameDebug.h"
#include "game/core/Singleton.h"
#include "game/resources/GameConstKey.h"
#include "game/resources/HUtils.h"
#include "game/resources/Kept.h"
#include "game/resources/LowerCase.h"

namespace game {

namespace {

bool IsFileName(const std::string& name) {
    return !name.empty() && name != "." && name != ".." && name.find('/') == std::string::npos;
}

// Returns whether the entry's file is inside the download folder, so that an index can't replace other files.
bool StaysInFolder(const DownloadInfo& info) {
    return IsFileName(info.assetName) && IsFileName(info.url.substr(info.url.rfind('/') + 1)) &&
           StaysInside(info.savePath);
}

std::nullptr_t LogMissingDownload(const DownloadParam& file) {
    GameDebug::LogError("there is no download " + file.category + "/" + file.subCategory + "/" +
                        file.assetName);
    return nullptr;
}

} // namespace

// ---- Start and end ----

AsyncProcess DownloadMgr::Init(AsyncProcess process) {
    process.Reset();
    Dispose();
    NeedJudgeAsset = !kSkipsHashChecks;
    auto readIndex = [](DownloadMgr* mgr, AsyncProcess initProcess) -> Routine {
        co_await NextFrame();
        mgr->ReadIndex();
        initProcess.SetComplete();
        if (!mgr->DownloadInfoDic.empty()) mgr->CheckAllAssetUpdate();
    };
    StartRoutine(GM::Instance().Get(), readIndex(this, process)); // stops with `GM`, which owns this manager
    return process;
}

void DownloadMgr::ReadIndex() {
    DownloadInfoDic.clear();
    const std::string path = GameConstKey::PATH_DOWNLOAD_RES_FILE();
    const std::optional<std::string> text = ReadFile(path);
    if (!text) return GameDebug::LogError("there is no index of downloads: " + path);
    DownloadIndex index;
    try {
        const Json json = ParseJson(*text);
        for (const auto& [platform, categories] : json.items())
            for (const auto& [category, subCategories] : categories.items())
                for (const auto& [subCategory, files] : subCategories.items())
                    for (const auto& [name, fileJson] : files.items()) {
                        DownloadInfo info;
                        const auto errors = FromJson(fileJson.dump(), info, false);
                        if (!errors.empty()) throw std::runtime_error(name + ": " + errors.front());
                        if (StaysInFolder(info))
                            index[platform][category][subCategory][name] = info;
                        else
                            Log::Error(path + ": " + name + " leads out of its folder and is left out");
                    }
    } catch (const std::exception& error) {
        return GameDebug::LogError(path + " can't be read: " + error.what());
    }
    DownloadInfoDic = std::move(index);
}

void DownloadMgr::Dispose() {
    if (auto gm = GM::Instance()) gm->OnGameUpdate.Remove(this, &DownloadMgr::OnGameUpdate);
    IsRuningUpdate = false;
    for (const Download_& each : std::exchange(waitList, {})) each->Dispose();
    for (const Download_& each : std::exchange(downloadingList, {})) each->Dispose();
    downloadDic.clear();
    downloaderDIC.clear();
    textDownloadCallbacks_.clear();
}

DownloadMgr* DownloadMgr::FindManager() {
    auto gm = GM::Instance();
    return gm ? gm->GetMgr<DownloadMgr>() : nullptr;
}

// ---- The index ----

const DownloadCategory* DownloadMgr::FindCategory(const std::string& category) {
    const DownloadMgr* mgr = FindManager();
    if (!mgr) return nullptr;
    const auto platform = mgr->DownloadInfoDic.find(GameConstKey::PLATFORM);
    if (platform == mgr->DownloadInfoDic.end()) return nullptr;
    const auto found = platform->second.find(category);
    return found == platform->second.end() ? nullptr : &found->second;
}

const DownloadInfo* DownloadMgr::FindInfo(const DownloadParam& file) {
    const DownloadCategory* subCategories = FindCategory(file.category);
    if (!subCategories) return nullptr;
    const auto subCategory = subCategories->find(file.subCategory);
    if (subCategory == subCategories->end()) return nullptr;
    const auto found = subCategory->second.find(file.assetName);
    return found == subCategory->second.end() ? nullptr : &found->second;
}

std::string DownloadMgr::LocalPath(const DownloadInfo& info) {
    return HUtils::DataPathWithOutPlatform() + info.savePath + "/" + info.assetName;
}

// ---- Existing files ----

void DownloadMgr::CheckAllAssetUpdate() {
    for (const char* category :
         {"pvp", "gve", "general", "animatorprefab", "weapon", "gamble", "chapter6", "chapterchristmas"})
        CheckAssetUpdate(category);
    for (int chapter = 2; chapter <= 5; ++chapter)
        CheckAssetUpdate("chapter" + std::to_string(chapter), "animatorprefab");
    for (int chapter = 2; chapter <= 6; ++chapter)
        CheckAssetUpdate("chapter" + std::to_string(chapter), "leveldata");
}

void DownloadMgr::CheckAssetUpdate(const std::string& category) {
    const DownloadCategory* subCategories = FindCategory(category);
    if (!subCategories) return GameDebug::LogError("检测的资源目录错误" + category);
    for (const auto& [subCategory, fileInfos] : *subCategories) CheckAssetUpdate(category, subCategory);
}

void DownloadMgr::CheckAssetUpdate(const std::string& category, const std::string& subCategory) {
    const DownloadCategory* subCategories = FindCategory(category);
    if (!subCategories) return GameDebug::LogError("检测的资源目录错误" + category);
    const auto fileInfos = subCategories->find(subCategory);
    if (fileInfos == subCategories->end())
        return GameDebug::LogError("检测的资源目录错误" + category + "/" + subCategory);
    std::vector<DownloadInfo> existingFiles;
    for (const auto& [name, fileInfo] : fileInfos->second)
        if (NeedJudgeAsset && HUtils::IsExit(LocalPath(fileInfo))) existingFiles.push_back(fileInfo);
    if (!existingFiles.empty()) StartOnRoot(DeleteOutdatedFiles(std::move(existingFiles)));
}

// Checks one file per frame, because hashing takes time.
Routine DownloadMgr::DeleteOutdatedFiles(std::vector<DownloadInfo> files) {
    for (const DownloadInfo& info : files) {
        const std::string file = LocalPath(info);
        std::error_code error;
        if (!info.md5.empty() && HUtils::IsExit(file) && GameUtil::GetFileMD5(file) != info.md5)
            std::filesystem::remove(file, error);
        co_await NextFrame();
    }
}

void DownloadMgr::RemoveTempFile() {
    std::error_code error;
    const std::filesystem::path folder = HUtils::DataPathWithOutPlatform() + HUtils::GetPlatform();
    for (const auto& subfolder : std::filesystem::directory_iterator(folder, error)) {
        if (!subfolder.is_directory()) continue;
        for (const auto& file : std::filesystem::directory_iterator(subfolder.path(), error))
            if (file.path().extension() == ".temp") std::filesystem::remove(file.path(), error);
    }
}

// ---- New downloads ----

DownloadMgr::Download_ DownloadMgr::DownloadSingleFile(const std::string& category,
                                                       const std::string& subCategory,
                                                       const std::string& assetName,
                                                       DownloadPriorty priority) {
    GameDebug::Log("获取资源路径", GameConstKey::PLATFORM, category, subCategory, assetName);
    const DownloadParam file{category, subCategory, assetName};
    const DownloadInfo* info = FindInfo(file);
    if (!info) return LogMissingDownload(file);
    GameDebug::Log("下载：" + info->url);
    Download_& download = downloadDic[info->assetName];
    if (download) return download;
    const auto newDownload = std::make_shared<Downloader>(*info);
    newDownload->AddDownloadErrorCallBack(this, &DownloadMgr::OnDownloadErrorCallBack);
    download = newDownload;
    AddList(download, priority);
    return download;
}

std::shared_ptr<MultipleDownloader>
DownloadMgr::DownloadMultipleFiles(const std::string& category,
                                   const std::vector<std::string>& furtherCategories,
                                   DownloadPriorty priority) {
    if (!FindCategory(category)) {
        GameDebug::LogError("there are no downloads " + category);
        return nullptr;
    }
    Download_& download = downloadDic[category];
    if (download) return std::dynamic_pointer_cast<MultipleDownloader>(download);
    const auto group = std::make_shared<MultipleDownloader>(category, furtherCategories);
    group->AddMultipleDownloadErrorCallBack(this, &DownloadMgr::OnMultipleDownloadErrorCallBack);
    download = group;
    AddList(download, priority);
    return group;
}

DownloadMgr::Download_ DownloadMgr::DownloadCustomMutipleFiles(const std::string& groupKey,
                                                               const std::vector<DownloadParam>& files,
                                                               DownloadPriorty priority) {
    if (const auto found = downloaderDIC.find(groupKey); found != downloaderDIC.end()) {
        const bool isUnderWay =
            std::ranges::count(waitList, found->second) || std::ranges::count(downloadingList, found->second);
        if (isUnderWay) return found->second;
        downloaderDIC.erase(found);
    }
    for (const DownloadParam& file : files)
        if (!FindInfo(file)) return LogMissingDownload(file);
    const auto group = std::make_shared<CustomMutipleDownloader>(groupKey, files);
    group->AddMultipleDownloadErrorCallBack(this, &DownloadMgr::OnMultipleDownloadErrorCallBack);
    AddDownloadCache(groupKey, group);
    AddList(group, priority);
    return group;
}

void DownloadMgr::DownloadNetworkText(const std::string& address,
                                      std::function<void(const std::string&)> callback, DownloadPriorty) {
    auto& waitingCallbacks = textDownloadCallbacks_[address];
    waitingCallbacks.push_back(std::move(callback));
    if (waitingCallbacks.size() > 1) return;
    auto fetchText = [](std::string textAddress) -> Routine {
        const auto request = Web::Get(textAddress);
        co_await request;
        DownloadMgr* mgr = FindManager();
        if (!mgr) co_return;
        // A callback may request the same text again.
        const auto callbacks = std::exchange(mgr->textDownloadCallbacks_[textAddress], {});
        mgr->textDownloadCallbacks_.erase(textAddress);
        for (const auto& each : callbacks)
            if (each) each(request->Answer().ok ? request->Answer().body : "");
    };
    GM::Instance()->GetMgr<CoroutineMgr>()->CreatCoroutine(fetchText(address), CoroutinePriority::Queue);
}

// ---- The queue ----

void DownloadMgr::AddList(const Download_& download, DownloadPriorty priority) {
    if (priority == DownloadPriorty::High)
        waitList.push_front(download);
    else
        waitList.push_back(download);
    // Registered here, because a download can be stopped while it waits in the queue.
    download->AddDownloadStopCallBack(this, &DownloadMgr::OnOneDownloadComplete);
    RegistUpdate();
}

void DownloadMgr::RegistUpdate() {
    if (std::exchange(IsRuningUpdate, true)) return;
    GM::Instance()->OnGameUpdate.Add(this, &DownloadMgr::OnGameUpdate);
}

// Starts waiting downloads, in reverse order, while fewer than `maxDownloadCount` are running.
void DownloadMgr::OnGameUpdate() {
    const size_t countToStart = std::min(waitList.size(), maxDownloadCount - downloadingList.size());
    std::vector<Download_> downloadsToStart(waitList.begin(),
                                            waitList.begin() + static_cast<long>(countToStart));
    waitList.erase(waitList.begin(), waitList.begin() + static_cast<long>(countToStart));
    for (auto download = downloadsToStart.rbegin(); download != downloadsToStart.rend(); ++download) {
        downloadingList.push_back(*download);
        (*download)->Start();
        (*download)->AddDownloadCompleteCallBack(this, &DownloadMgr::OnOneDownloadComplete);
    }
}

void DownloadMgr::OnOneDownloadComplete(DownloadBase& download) {
    ForgetDownload(download);
}
void DownloadMgr::OnDownloadErrorCallBack(Downloader& download, const std::string& error) {
    GameDebug::LogError(FormatText("下载异常：{0}", error));
    ForgetDownload(download);
}
void DownloadMgr::OnMultipleDownloadErrorCallBack(MultipleDownloader& group,
                                                  const std::vector<DownloaderError>&) {
    if (group.HasEnded()) ForgetDownload(group); // until then, the group's other files continue
}

void DownloadMgr::ForgetDownload(const DownloadBase& download) {
    const auto* group = dynamic_cast<const MultipleDownloader*>(&download);
    const auto found = downloadDic.find(group ? group->Category : download.assetName);
    if (found != downloadDic.end() && found->second.get() == &download) downloadDic.erase(found);
    const auto isThisDownload = [&](const Download_& each) { return each.get() == &download; };
    std::erase_if(waitList, isThisDownload);
    std::erase_if(downloadingList, isThisDownload);
    if (!waitList.empty() || !downloadingList.empty()) return;
    GM::Instance()->OnGameUpdate.Remove(this, &DownloadMgr::OnGameUpdate);
    IsRuningUpdate = false;
}

// ---- Static functions, which find the manager themselves ----

DownloadMgr::Download_ DownloadMgr::Download(const std::string& category, const std::string& subCategory,
                                             const std::string& assetName, DownloadPriorty priority) {
    if (DownloadMgr* mgr = FindManager())
        return mgr->DownloadSingleFile(category, subCategory, assetName, priority);
    GameDebug::LogError("mgr is null");
    return nullptr;
}

std::shared_ptr<MultipleDownloader> DownloadMgr::Download(const std::string& category,
                                                          const std::vector<std::string>& furtherCategories,
                                                          DownloadPriorty priority) {
    if (DownloadMgr* mgr = FindManager())
        return mgr->DownloadMultipleFiles(category, furtherCategories, priority);
    GameDebug::LogError("mgr is null");
    return nullptr;
}

void DownloadMgr::AddDownloadCache(const std::string& groupKey, Download_ download) {
    if (DownloadMgr* mgr = FindManager()) mgr->downloaderDIC.try_emplace(groupKey, std::move(download));
}

DownloadMgr::Download_ DownloadMgr::FetchWeaponFiles(int weaponId, const std::string& weaponName,
                                                     bool hasTimeLine) {
    DownloadMgr* mgr = FindManager();
    if (!mgr) return nullptr;
    std::vector<DownloadParam> files;
    if (hasTimeLine)
        files.push_back({"animatorprefab", "animatorprefab", std::to_string(weaponId) + "_timeline"});
    files.push_back({"weapon", "weapon", LowerCase(weaponName)});
    return mgr->DownloadCustomMutipleFiles(weaponName, files, DownloadPriorty::Queue);
}

bool DownloadMgr::HasWeaponFiles(int weaponId, const std::string& weaponName, bool hasTimeLine) {
    const std::string folder = HUtils::DataPathWithPlatform();
    if (hasTimeLine && !HUtils::IsExit(folder + "animatorprefab/" + std::to_string(weaponId) + "_timeline"))
        return false;
    return HUtils::IsExit(folder + "weapon/" + LowerCase(weaponName));
}

} // namespace game
