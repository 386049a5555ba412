#include "game/resources/updates/ResHotUpdate.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <future>
#include <set>

#include "engine/assets/AddPackage.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Fetching.h"
#include "engine/base/Files.h"
#include "engine/base/FromOutside.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/services/Application.h"
#include "engine/services/Settings.h"
#include "engine/services/Web.h"
#include "game/core/GameDebug.h"
#include "game/resources/HUtils.h"

namespace fs = std::filesystem;

namespace game {

namespace {

constexpr const char* kPackageName = "DefaultPackage";
constexpr const char* kListFile = "/manifest.json";
constexpr const char* kRejectedListFile = "/refused.json"; // with the last such list, the game couldn't start
constexpr float kTimeoutSeconds = 60;                      // the start waits no longer
constexpr size_t kMaxManifestBytes = 64 << 20;

// Returns the folder for updated file lists. It depends on the installed package, so that a new installation
// never uses an old update.
std::string ListsFolder() {
    return Application::DataFolder() + "/fetched/lists/" +
           FileDigest("SHA256", HUtils::AppContentPath() + kListFile);
}

// Returns the files that must arrive before the new list can be used: changed files that came with the game,
// and files without tags, because nothing downloads those later.
std::vector<PackedFile> RequiredFiles(const Package& newPackage, const Package& installedPackage) {
    const InternalQueryServices shippedFiles;
    std::vector<PackedFile> requiredFiles;
    for (const PackedFile& file : newPackage.Files()) {
        if (!file.in.empty() || newPackage.Has(file)) continue;
        const PackedFile* oldFile = installedPackage.Find(file.location);
        if (oldFile && oldFile->hash == file.hash && installedPackage.Has(*oldFile)) continue;
        if (file.tags.empty() || shippedFiles.QueryPackagedAssets(kPackageName, file.file))
            requiredFiles.push_back(file);
    }
    return requiredFiles;
}

// Flushes a file's directory entry to the disk, on a background thread.
Routine FlushDirectoryEntry(std::string path) {
    const std::shared_future<void> flushTask = std::async(std::launch::async, FlushFolderOf, path);
    if (Time::simulated) flushTask.wait(); // the number of frames mustn't depend on the disk's speed
    co_await Until(
        [flushTask] { return flushTask.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
}

void RemoveObsoleteFiles(const Package& oldPackage, const Package& newPackage) {
    std::set<std::string> newHashes;
    for (const PackedFile& file : newPackage.Files()) newHashes.insert(file.hash);
    std::error_code error;
    for (const PackedFile& file : oldPackage.Files())
        if (!newHashes.contains(file.hash)) fs::remove(Fetching::StoragePathOf(file), error);
}

} // namespace

// ---- Services ----

InternalQueryServices::InternalQueryServices() {
    const auto fileList = Assets::LoadBuiltIn<TextAsset>("InternalManifest");
    if (!fileList) return;
    for (const std::string& error : FromJson(fileList->text, files)) Log::Error("InternalManifest:" + error);
}

bool InternalQueryServices::QueryPackagedAssets(const std::string&, std::string file) const {
    std::ranges::replace(file, '/', '\\');
    return std::binary_search(files.begin(), files.end(), file);
}

std::string RemoteServices::GetRemoteMainURL(const std::string& file) const {
    return ResHotUpdate::hotUrl() + ResHotUpdate::version + "/" + file;
}

// ---- Updates ----

std::string ResHotUpdate::hotUrl() {
    return Settings::Text("updates.address") + "Android/Assets/";
}

void ResHotUpdate::OpenLastUpdate() {
    const std::string currentFolder = ListsFolder() + "/now";
    if (HUtils::IsExit(currentFolder + kListFile)) AddPackage(currentFolder);
}

void ResHotUpdate::RejectLastUpdate() {
    const std::string currentList = ListsFolder() + "/now" + kListFile;
    if (!HUtils::IsExit(currentList)) return;
    std::error_code error;
    fs::rename(currentList, ListsFolder() + kRejectedListFile, error);
    Log::Error("the game can't start with its last update; the next start ignores it");
}

Routine ResHotUpdate::UpdatePackageVersion() {
    const std::string timestamp = std::to_string(static_cast<int64_t>(Time::UnixNow()));
    const auto request = Web::Get(RemoteServices().GetRemoteMainURL("PackageVersion") + "?" + timestamp, {},
                                  {.timeout = kTimeoutSeconds, .bytes = 1000, .safely = true});
    co_await request;
    if (request->Answer().ok)
        Log::Info("Updated package Version : " + request->Answer().body);
    else
        Log::Error(request->Answer().error);
}

Routine ResHotUpdate::UpdatePackageManifest() {
    const RemoteServices remoteServices;
    const std::string listsFolder = ListsFolder(), currentFolder = listsFolder + "/now",
                      nextFolder = listsFolder + "/next";
    const double deadline = Time::realTime + kTimeoutSeconds;
    auto untilDoneOrTimeout = [deadline](auto request) {
        return Until([request, deadline] { return !request->IsBusy() || Time::realTime > deadline; });
    };
    const auto hashRequest =
        Web::Get(remoteServices.GetRemoteMainURL("manifest.sha256"), {}, {.bytes = 1000, .safely = true});
    co_await untilDoneOrTimeout(hashRequest);
    if (!hashRequest->Answer().ok) co_return GameDebug::Log("no new list: " + hashRequest->Answer().error);
    const std::string newListHash = hashRequest->Answer().body.substr(0, 64);
    if (FileDigest("SHA256", listsFolder + kRejectedListFile) == newListHash)
        co_return GameDebug::Log("the server still offers the update with which the game can't start");
    const bool isInstalledList =
        !HUtils::IsExit(currentFolder + kListFile) && listsFolder.ends_with("/" + newListHash);
    if (isInstalledList || FileDigest("SHA256", currentFolder + kListFile) == newListHash)
        co_return GameDebug::Log("更细资源Manifest成功");

    std::error_code error;
    fs::remove_all(nextFolder, error);
    fs::create_directories(nextFolder, error);
    fs::create_directories(currentFolder, error);
    const auto listRequest = Web::Get(remoteServices.GetRemoteMainURL("manifest.json"), {},
                                      {.bytes = kMaxManifestBytes, .safely = true});
    co_await untilDoneOrTimeout(listRequest);
    if (listRequest->IsBusy()) listRequest->Cancel();
    if (!listRequest->Answer().ok) co_return GameDebug::Log("no new list: " + listRequest->Answer().error);
    if (!WriteFile(nextFolder + kListFile, listRequest->Answer().body) ||
        FileDigest("SHA256", nextFolder + kListFile) != newListHash)
        co_return GameDebug::Log("the new list has the wrong hash");
    const auto newPackage = Package::Open(nextFolder),
               installedPackage = Package::Open(HUtils::AppContentPath());
    if (!newPackage || !installedPackage) co_return GameDebug::Log("the new list can't be read");

    const auto fileDownload = Fetching::Begin(RequiredFiles(*newPackage, *installedPackage));
    co_await untilDoneOrTimeout(fileDownload);
    // Files that arrive later are used at the next start.
    if (!fileDownload->HasAll()) co_return GameDebug::Log("not all of the new package could be fetched");
    const auto oldPackage =
        HUtils::IsExit(currentFolder + kListFile) ? Package::Open(currentFolder) : nullptr;
    // Safe against power cuts: the new files are on the disk before the new list replaces the old one, and
    // the old files are only deleted after that.
    co_await FlushDirectoryEntry(Application::DataFolder() + "/fetched/");
    fs::rename(nextFolder + kListFile, currentFolder + kListFile, error);
    co_await FlushDirectoryEntry(currentFolder + kListFile);
    if (error || !AddPackage(currentFolder))
        co_return GameDebug::Log("the new list can't replace the old one");
    if (oldPackage) RemoveObsoleteFiles(*oldPackage, *newPackage);
    GameDebug::Log("更细资源Manifest成功");
}

std::string ResHotUpdate::PathOf(const std::string& file) {
    const std::string currentFolder = ListsFolder() + "/now", installedFile = HUtils::AppContentPath() + file;
    if (Settings::Text("assets.mode") != "host" || !HUtils::IsExit(currentFolder + kListFile))
        return installedFile;
    const auto package = Package::Open(currentFolder);
    const PackedFile* listedFile = package ? package->Find("Assets/HotRes/" + file) : nullptr;
    const std::string fetchedFile = listedFile ? Fetching::StoragePathOf(*listedFile) : "";
    return HUtils::IsExit(fetchedFile) ? fetchedFile : installedFile;
}

} // namespace game
