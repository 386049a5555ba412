#include "game/resources/updates/DownloadItem.h"

#include <algorithm>
#include <filesystem>

#include "engine/services/Web.h"
#include "game/core/GameDebug.h"
#include "game/core/Singleton.h"
#include "game/resources/HConstant.h"
#include "game/resources/HUtils.h"
#include "game/resources/updates/DownloadFileHandler.h"

namespace game {

DownloadItem::DownloadItem(const std::string& url, const std::string& folder, const std::string& name)
    : m_srcUrl(url), m_savePath(folder) {
    const std::filesystem::path fileName = name.empty() ? url.substr(url.rfind('/') + 1) : name;
    m_fileNameWithoutExt = fileName.stem();
    m_fileExt = fileName.extension();
    m_saveFilePath = m_savePath + "/" + m_fileNameWithoutExt + m_fileExt;
}

void DownloadItem::StartDownload() {
    if (!m_srcUrl.empty() && !m_savePath.empty()) HUtils::CreateDirectory(m_saveFilePath);
}

HttpDownloadItem::HttpDownloadItem(const std::string& url, const std::string& folder, std::string md5,
                                   const std::string& name)
    : DownloadItem(url, folder, name), m_tempSaveFilePath(DownloadFileHandler::TemporaryFile(m_saveFilePath)),
      expectedMd5_(std::move(md5)) {}

float HttpDownloadItem::GetProcess() const {
    if (m_fileLength <= 0) return 0;
    return std::clamp(static_cast<float>(m_currentLength) / static_cast<float>(m_fileLength), 0.0f, 1.0f);
}

void HttpDownloadItem::StartDownload() {
    DownloadItem::StartDownload();
    StartOnRoot(TransferFile(shared_from_this()));
}

Routine HttpDownloadItem::TransferFile(std::shared_ptr<HttpDownloadItem> self) {
    std::error_code error;
    const auto partialSize = std::filesystem::file_size(self->m_tempSaveFilePath, error);
    const int64_t earlierBytes = error ? 0 : static_cast<int64_t>(partialSize);
    const auto request = Web::Download(
        self->m_srcUrl, self->m_tempSaveFilePath, {},
        {.safely = true, .digest = self->expectedMd5_.empty() ? "" : "MD5 " + self->expectedMd5_});
    while (request->IsBusy()) {
        co_await NextFrame();
        if (request->BytesWhole() <= 0) continue;
        self->m_fileLength = earlierBytes + request->BytesWhole();
        self->m_currentLength = earlierBytes + request->BytesDone();
        if (!std::exchange(self->m_isStartDownload, true)) self->onDownloadStart.Raise(*self);
        self->onDownloading.Raise(*self);
    }
    self->m_isStartDownload = false;
    std::string errorText = request->Answer().error;
    if (request->Answer().ok) {
        std::filesystem::rename(self->m_tempSaveFilePath, self->m_saveFilePath, error);
        errorText = error ? error.message() : "";
    }
    self->IsDownloadComplete = errorText.empty();
    if (errorText.empty()) {
        self->onDownloadSuccess.Raise(*self);
    } else {
        GameDebug::Log("下载出错", errorText);
        self->onDownloadFaild.Raise(errorText);
    }
}

namespace HotUpdate {

Downloader::Downloader(const std::string& relativePath, const std::string& localFolder, std::string md5)
    : url(HConstant::LOCALE_ASSETS_BUNDLE_URL() + HUtils::GetPlatform()), localPath(localFolder),
      fileName_(relativePath.substr(relativePath.rfind('/') + 1)), expectedMd5_(std::move(md5)) {
    for (const auto& folderOrFile : std::filesystem::path(relativePath))
        url += "/" + Web::Escape(folderOrFile.string());
    if (const size_t lastSlash = relativePath.rfind('/'); lastSlash != std::string::npos)
        localPath += relativePath.substr(0, lastSlash);
}

void Downloader::StartDownload() {
    GameDebug::Log("开始下载资源：" + url);
    item = std::make_shared<HttpDownloadItem>(url, localPath, expectedMd5_, fileName_);
    item->onDownloadStart.Add([this](DownloadItem& each) { onDownloadStart.Raise(each); });
    item->onDownloading.Add([this](DownloadItem& each) { onDownloading.Raise(each); });
    item->onDownloadSuccess.Add([this](DownloadItem& each) { onDownloadSuccess.Raise(each); });
    item->onDownloadFaild.Add([this](const std::string& error) { onDownloadFaild.Raise(error); });
    item->StartDownload();
}

} // namespace HotUpdate

} // namespace game
