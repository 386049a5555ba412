// Downloads one file of an update into a folder.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/base/Event.h"
#include "engine/frame/Routine.h"
#include "game/core/Common.h"

namespace game {

class DownloadItem {
  public:
    // `name` is the file's name in `folder`; if empty, the last part of `url`.
    DownloadItem(const std::string& url, const std::string& folder, const std::string& name = {});
    virtual ~DownloadItem() = default;

    virtual void StartDownload();         // creates the folder
    virtual float GetProcess() const = 0; // progress from 0 to 1
    virtual int64_t GetCurrentLength() const = 0;
    virtual int64_t GetLength() const = 0; // 0 until the server has sent it
    virtual void Destroy() = 0;

    bool IsDownloadComplete = false;
    const std::string& File() const { return m_saveFilePath; }

  protected:
    std::string m_srcUrl, m_savePath, m_fileNameWithoutExt; // `m_savePath`: the folder for the file
    std::string m_fileExt;                                  // with the dot
    std::string m_saveFilePath;                             // the whole path
    int64_t m_fileLength = 0, m_currentLength = 0;
    bool m_isStartDownload = false; // some data has arrived
};

class HttpDownloadItem : public DownloadItem, public std::enable_shared_from_this<HttpDownloadItem> {
  public:
    // `md5` is in lower case; empty accepts any file. A file with a different hash isn't kept.
    HttpDownloadItem(const std::string& url, const std::string& folder, std::string md5 = {},
                     const std::string& name = {});

    Event<DownloadItem&> onDownloadStart, onDownloading, onDownloadSuccess;
    Event<const std::string&> onDownloadFaild; // the next attempt resumes the partial file

    void StartDownload() override;
    float GetProcess() const override;
    int64_t GetCurrentLength() const override { return m_currentLength; }
    int64_t GetLength() const override { return m_fileLength; }
    void Destroy() override {}

  private:
    static Routine TransferFile(std::shared_ptr<HttpDownloadItem> self);

    std::string m_tempSaveFilePath, expectedMd5_;
};

} // namespace game

namespace game::HotUpdate {

// Downloads a file of the server's update folder to the same path in a local folder.
class Downloader {
  public:
    Downloader(const std::string& relativePath, const std::string& localFolder, std::string md5 = {});
    void StartDownload();

    std::string url, localPath;
    std::shared_ptr<HttpDownloadItem> item; // null before `StartDownload`
    Event<DownloadItem&> onDownloadStart, onDownloading, onDownloadSuccess;
    Event<const std::string&> onDownloadFaild;

  private:
    std::string fileName_, expectedMd5_;
};

} // namespace game::HotUpdate
