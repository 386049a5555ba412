#include "game/resources/updates/MultipleDownloader.h"

#include "game/core/FileTools.h"
#include "game/core/Util.h"
#include "game/resources/HUtils.h"
#include "game/resources/LowerCase.h"
#include "game/resources/updates/DownloadFileHandler.h"
#include "game/resources/updates/DownloadMgr.h"

namespace game {

MultipleDownloader::MultipleDownloader(const std::string& category,
                                       const std::vector<std::string>& furtherCategories)
    : Category(category) {
    totalLength = InitDownloadList(category);
    for (const std::string& furtherCategory : furtherCategories)
        totalLength += AddDownloadList(furtherCategory);
}

int64_t MultipleDownloader::AddFile(const DownloadInfo& info) {
    downloadInfoList.push_back(info);
    downloadCount = downloadInfoList.size();
    const std::string partialFile = DownloadFileHandler::TemporaryFile(DownloadMgr::LocalPath(info));
    return Util::ToLong(info.length) - GameUtil::GetFileLength(partialFile);
}

int64_t MultipleDownloader::InitDownloadList(const std::string& category) {
    int64_t missingBytes = 0;
    if (const DownloadCategory* subCategories = DownloadMgr::FindCategory(category))
        for (const auto& [subCategory, fileInfos] : *subCategories)
            for (const auto& [name, fileInfo] : fileInfos)
                if (const std::string file = DownloadMgr::LocalPath(fileInfo);
                    !HUtils::IsExit(file) || GameUtil::GetFileLength(file) != Util::ToLong(fileInfo.length))
                    missingBytes += AddFile(fileInfo);
    return missingBytes;
}

MultipleDownloader& MultipleDownloader::SetParallel(bool parallel) {
    isParallel = parallel;
    return *this;
}

DownloadBase& MultipleDownloader::Start() {
    DownloadBase::Start();
    GM::Instance()->OnGameUpdate.Add(this, &MultipleDownloader::OnGameUpdate);
    return *this;
}

Routine MultipleDownloader::DownloadCoroutine(std::shared_ptr<DownloadBase>) {
    if (!HUtils::isNetworking()) co_await Until(HUtils::isNetworking);
    hasBegun_ = true;
    if (downloadInfoList.empty()) { // nothing is missing
        downloadCount = 1;
        OnFileEnded();
    }
    for (size_t i = 0; !isDisposed_ && i < downloadInfoList.size(); ++i) {
        auto fileDownload = std::make_shared<Downloader>(downloadInfoList[i]);
        fileDownload->AddDownloadCompleteCallBack(this, &MultipleDownloader::OnFileComplete);
        fileDownload->AddDownloadErrorCallBack(this, &MultipleDownloader::OnFileError);
        fileDownload->AddDownloadResumeCallBack(this, &MultipleDownloader::OnFileResume);
        downloadingList.push_back(fileDownload);
        fileDownload->Start();
        if (!isParallel)
            co_await IEnumeratorCreator::WaitUntil([this, fileDownload] {
                return isDisposed_ || fileDownload->IsComplete || fileDownload->IsError;
            });
    }
}

void MultipleDownloader::OnGameUpdate() {
    nowLength = 0;
    for (const auto& fileDownload : downloadingList) nowLength += fileDownload->NowLength();
    OnMultipleDownloading.Raise(nowLength, progress());
}

void MultipleDownloader::OnFileComplete(DownloadBase&) {
    OnFileEnded();
}

void MultipleDownloader::OnFileError(Downloader& fileDownload, const std::string& error) {
    errorDownloaders.push_back(
        {std::static_pointer_cast<Downloader>(fileDownload.shared_from_this()), error, {}});
    IsError = true;
    const bool wasLastFile = downloadCount == 1;
    if (!wasLastFile) OnMultipleDownloadError.Raise(*this, errorDownloaders);
    OnFileEnded();
}

void MultipleDownloader::OnFileEnded() {
    if (--downloadCount > 0) return;
    const auto self = shared_from_this();
    if (IsError) {
        OnMultipleDownloadError.Raise(*this, errorDownloaders); // the final call, with `HasEnded()` true
    } else {
        OnGameUpdate();
        IsComplete = true;
        OnDownloadComplete.Raise(*this);
        OnMultipleDownloadComplete.Raise(*this);
    }
    Dispose();
}

void MultipleDownloader::Dispose() {
    DownloadBase::Dispose();
    if (auto gm = GM::Instance()) gm->OnGameUpdate.Remove(this, &MultipleDownloader::OnGameUpdate);
    for (const auto& fileDownload : downloadingList) fileDownload->Dispose();
    OnMultipleDownloadComplete.Clear();
    OnMultipleDownloadStart.Clear();
    OnMultipleDownloadStop.Clear();
    OnMultipleDownloading.Clear();
    downloadInfoList.clear();
}

// ---- A list ----

CustomMutipleDownloader::CustomMutipleDownloader(const std::string& groupKey,
                                                 const std::vector<DownloadParam>& files) {
    Category = groupKey;
    assetName = LowerCase(groupKey);
    totalLength = InitDownloadList(files);
}

int64_t CustomMutipleDownloader::InitDownloadList(const std::vector<DownloadParam>& files) {
    int64_t missingBytes = 0;
    for (const DownloadParam& file : files) {
        const DownloadInfo* info = DownloadMgr::FindInfo(file);
        if (info && !HUtils::IsExit(DownloadMgr::LocalPath(*info))) missingBytes += AddFile(*info);
    }
    return missingBytes;
}

} // namespace game
