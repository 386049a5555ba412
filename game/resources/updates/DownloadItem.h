// One file of an update, on its way into a folder.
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
    // `name`: in that folder; empty: as the address ends.
    DownloadItem(const std::string& url, const std::string& folder, const std::string& name = {});
    virtual ~DownloadItem() = default;

    virtual void StartDownload(); // makes the folder
    virtual float GetProcess() const = 0;
    virtual int64_t GetCurrentLength() const = 0;
    virtual int64_t GetLength() const = 0; // 0 until the server has told it
    virtual void Destroy() = 0;

    bool IsDownloadComplete = false;
    const std::string& File() const { return m_saveFilePath; }

  protected:
    std::string m_srcUrl, m_savePath, m_fileNameWithoutExt;
    std::string m_fileExt; // with its dot
    std::string m_saveFilePath;
    int64_t m_fileLength = 0, m_currentLength = 0;
    bool m_isStartDownload = false; // some of it has come
};

class HttpDownloadItem : public DownloadItem, public std::enable_shared_from_this<HttpDownloadItem> {
  public:
    // `md5`: in lower case; a file with another one doesn't come into its place. Empty: any.
    HttpDownloadItem(const std::string& url, const std::string& folder, std::string md5 = {},
                     const std::string& name = {});

    Event<DownloadItem&> onDownloadStart, onDownloading, onDownloadSuccess;
    Event<const std::string&> onDownloadFaild; // what has come stays for the next time

    void StartDownload() override;
    float GetProcess() const override;
    int64_t GetCurrentLength() const override { return m_currentLength; }
    int64_t GetLength() const override { return m_fileLength; }
    void Destroy() override {}

  private:
    static Routine Transfer(std::shared_ptr<HttpDownloadItem> self);

    std::string m_tempSaveFilePath, md5_;
};

} // namespace game

namespace game::HotUpdate {

// What has to be fetched, by its path below the server's folder and the player's.
class Downloader {
  public:
    Downloader(const std::string& path, const std::string& folder, std::string md5 = {});
    void StartDownload();

    std::string url, localPath;
    std::shared_ptr<HttpDownloadItem> item; // from the start on
    engine::Event<DownloadItem&> onDownloadStart, onDownloading, onDownloadSuccess;
    engine::Event<const std::string&> onDownloadFaild;

  private:
    std::string name_, md5_;
};

} // namespace game::HotUpdate
