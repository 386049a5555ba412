// Downloads files that are listed in an index. Runs up to ten downloads at once; the others wait in a queue.
//
//     auto file = DownloadMgr::Download("weapon", "weapon", "reed", DownloadPriorty::High);
//     if (file) file->AddDownloadCompleteCallBack(this, &Shelf::OnWeapon);
//
// The game creates this manager, but doesn't use it. Call `Init` before the first download. Entries of the
// index that lead out of the download folder are ignored.
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/core/GM.h"
#include "game/resources/updates/MultipleDownloader.h"

namespace game {

class DownloadMgr : public GameSystemManager {
  public:
    using Download_ = std::shared_ptr<DownloadBase>;

    AsyncProcess Init(AsyncProcess process) override; // reads the index; also completes if there is none
    void Dispose() override;                          // cancels all downloads; `Init` may be called again

    // ---- Downloads; null, with an error in the log, if the index doesn't list the file ----
    Download_ DownloadSingleFile(const std::string& category, const std::string& subCategory,
                                 const std::string& assetName, DownloadPriorty priority);
    std::shared_ptr<MultipleDownloader>
    DownloadMultipleFiles(const std::string& category, const std::vector<std::string>& furtherCategories,
                          DownloadPriorty priority);
    Download_ DownloadCustomMutipleFiles(const std::string& groupKey, const std::vector<DownloadParam>& files,
                                         DownloadPriorty priority);
    // Downloads a text from any address. The callback gets "" if that fails.
    void DownloadNetworkText(const std::string& address, std::function<void(const std::string&)> callback,
                             DownloadPriorty priority);

    // ---- Existing files ----
    // These three delete files whose MD5 differs from the index. The next request downloads them again.
    void CheckAllAssetUpdate();
    void CheckAssetUpdate(const std::string& category);
    void CheckAssetUpdate(const std::string& category, const std::string& subCategory);
    void RemoveTempFile(); // deletes the files of interrupted downloads
    static bool IsMultipleDownloaded(const std::string&) { return true; }

    // ---- Static functions, which find the manager themselves ----
    static Download_ Download(const std::string& category, const std::string& subCategory,
                              const std::string& assetName, DownloadPriorty priority);
    static std::shared_ptr<MultipleDownloader> Download(const std::string& category,
                                                        DownloadPriorty priority) {
        return Download(category, std::vector<std::string>{}, priority);
    }
    static std::shared_ptr<MultipleDownloader> Download(const std::string& category,
                                                        const std::vector<std::string>& furtherCategories,
                                                        DownloadPriorty priority);
    static bool IsAllDownloaded(const std::string&) { return true; }
    static void AddDownloadCache(const std::string& groupKey, Download_ download);

    // ---- Weapons. They came with the game, so the first three functions find nothing to download ----
    template <class Weapon>
    static Download_ RequireWeapon(const Weapon& weapon) {
        if (DownloadMgr* mgr = FindManager()) mgr->downloaderDIC.erase(weapon.name);
        return nullptr;
    }
    template <class Weapon>
    static Download_ DownloadWeapon(const Weapon& weapon) {
        return RequireWeapon(weapon);
    }
    template <class Weapon>
    static bool WeaponNeedDownload(const Weapon&) {
        return false;
    }
    template <class Weapon> // downloads the files nevertheless; the game doesn't need that
    static Download_ DownloadSpanWeapon(const Weapon& weapon) {
        return FetchWeaponFiles(weapon.weaponID, weapon.name, HasTimeLineFile(weapon));
    }
    template <class Weapon> // whether these files have been downloaded
    static bool WeaponFileExit(const Weapon& weapon) {
        return HasWeaponFiles(weapon.weaponID, weapon.name, HasTimeLineFile(weapon));
    }

    // ---- The index ----
    static const DownloadCategory* FindCategory(const std::string& category);
    static const DownloadInfo* FindInfo(const DownloadParam& file);
    static std::string LocalPath(const DownloadInfo& info);

    // Whether MD5 hashes are checked. The preference "IngoreJudgeAsset" switches it off.
    static inline bool NeedJudgeAsset = true;
    std::map<std::string, Download_> downloaderDIC; // downloads of several files, by their key

  private:
    static constexpr size_t maxDownloadCount = 10; // at the same time
    static DownloadMgr* FindManager();
    template <class Weapon>
    static bool HasTimeLineFile(const Weapon& weapon) { // hunting rifles don't have one
        if constexpr (requires { weapon.showTimeLine; })
            return weapon.showTimeLine;
        else
            return false;
    }
    static Download_ FetchWeaponFiles(int weaponId, const std::string& weaponName, bool hasTimeLine);
    static bool HasWeaponFiles(int weaponId, const std::string& weaponName, bool hasTimeLine);

    void ReadIndex();
    static Routine DeleteOutdatedFiles(std::vector<DownloadInfo> files);
    void AddList(const Download_& download, DownloadPriorty priority); // adds it to the queue
    void RegistUpdate(); // has `OnGameUpdate` called in each frame
    void OnGameUpdate();
    void OnOneDownloadComplete(DownloadBase& download);
    void OnDownloadErrorCallBack(Downloader& download, const std::string& error);
    void OnMultipleDownloadErrorCallBack(MultipleDownloader& group, const std::vector<DownloaderError>&);
    void ForgetDownload(const DownloadBase& download);

    DownloadIndex DownloadInfoDic;                // the index of all files
    std::map<std::string, Download_> downloadDic; // by asset name or category
    std::deque<Download_> waitList;
    std::vector<Download_> downloadingList;
    // Callbacks by address.
    std::map<std::string, std::vector<std::function<void(const std::string&)>>> textDownloadCallbacks_;
    bool IsRuningUpdate = false; // whether `OnGameUpdate` is called in each frame
};

} // namespace game
