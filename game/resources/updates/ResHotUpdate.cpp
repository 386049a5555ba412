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

constexpr const char* kPackage = "DefaultPackage";
constexpr const char* kList = "/manifest.json";
constexpr const char* kRefused = "/refused.json"; // the last file list with which the game couldn't start
constexpr float kTimeout = 60;                    // seconds that the start waits at most
constexpr size_t kLongestManifest = 64 << 20;

// Returns the folder for updated file lists. It depends on the installed package, so that a new installation
// never uses an old update.
std::string ListsFolder() {
    return Application::DataFolder() + "/fetched/lists/" +
           FileDigest("SHA256", HUtils::AppContentPath() + kList);
}

// Returns the files that must arrive before the new list can be used: changed files that came with the game,
// and files without tags, because nothing downloads those later.
std::vector<PackedFile> RequiredFiles(const Package& fresh, const Package& installed) {
    const InternalQueryServices shipped;
    std::vector<PackedFile> due;
    for (const PackedFile& file : fresh.Files()) {
        if (!file.in.empty() || fresh.Has(file)) continue;
        const PackedFile* old = installed.Find(file.location);
        if (old && old->hash == file.hash && installed.Has(*old)) continue;
        if (file.tags.empty() || shipped.QueryPackagedAssets(kPackage, file.file)) due.push_back(file);
    }
    return due;
}

// Flushes a file's directory entry to the disk, on a background thread.
Routine FlushName(std::string path) {
    const std::shared_future<void> kept = std::async(std::launch::async, FlushFolderOf, path);
    if (Time::simulated) kept.wait(); // the number of frames mustn't depend on the disk's speed
    co_await Until([kept] { return kept.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
}

void RemoveObsoleteFiles(const Package& old, const Package& fresh) {
    std::set<std::string> wanted;
    for (const PackedFile& file : fresh.Files()) wanted.insert(file.hash);
    std::error_code error;
    for (const PackedFile& file : old.Files())
        if (!wanted.contains(file.hash)) fs::remove(Fetching::PlaceOf(file), error);
}

} // namespace

// ---- Services ----

InternalQueryServices::InternalQueryServices() {
    const auto list = Assets::LoadBuiltIn<TextAsset>("InternalManifest");
    if (!list) return;
    for (const std::string& fault : FromJson(list->text, files)) Log::Error("InternalManifest:" + fault);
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
    const std::string now = ListsFolder() + "/now";
    if (HUtils::IsExit(now + kList)) AddPackage(now);
}

void ResHotUpdate::RejectLastUpdate() {
    const std::string now = ListsFolder() + "/now" + kList;
    if (!HUtils::IsExit(now)) return;
    std::error_code error;
    fs::rename(now, ListsFolder() + kRefused, error);
    Log::Error("the game can't start with its last update; the next start ignores it");
}

Routine ResHotUpdate::UpdatePackageVersion() {
    const std::string time = std::to_string(static_cast<int64_t>(Time::UnixNow()));
    const auto call = Web::Get(RemoteServices().GetRemoteMainURL("PackageVersion") + "?" + time, {},
                               {.timeout = kTimeout, .bytes = 1000, .safely = true});
    co_await call;
    if (call->Answer().ok)
        Log::Info("Updated package Version : " + call->Answer().body);
    else
        Log::Error(call->Answer().error);
}

Routine ResHotUpdate::UpdatePackageManifest() {
    const RemoteServices remote;
    const std::string lists = ListsFolder(), now = lists + "/now", next = lists + "/next";
    const double end = Time::realTime + kTimeout;
    auto orTimeout = [end](auto work) {
        return Until([work, end] { return !work->IsBusy() || Time::realTime > end; });
    };
    const auto digest =
        Web::Get(remote.GetRemoteMainURL("manifest.sha256"), {}, {.bytes = 1000, .safely = true});
    co_await orTimeout(digest);
    if (!digest->Answer().ok) co_return GameDebug::Log("no new list: " + digest->Answer().error);
    const std::string hash = digest->Answer().body.substr(0, 64);
    if (FileDigest("SHA256", lists + kRefused) == hash)
        co_return GameDebug::Log("the server still offers the update with which the game can't start");
    const bool isShipped = !HUtils::IsExit(now + kList) && lists.ends_with("/" + hash);
    if (isShipped || FileDigest("SHA256", now + kList) == hash)
        co_return GameDebug::Log("更细资源Manifest成功");

    std::error_code error;
    fs::remove_all(next, error);
    fs::create_directories(next, error);
    fs::create_directories(now, error);
    const auto list =
        Web::Get(remote.GetRemoteMainURL("manifest.json"), {}, {.bytes = kLongestManifest, .safely = true});
    co_await orTimeout(list);
    if (list->IsBusy()) list->Cancel();
    if (!list->Answer().ok) co_return GameDebug::Log("no new list: " + list->Answer().error);
    if (!WriteFile(next + kList, list->Answer().body) || FileDigest("SHA256", next + kList) != hash)
        co_return GameDebug::Log("the new list has the wrong hash");
    const auto fresh = Package::Open(next), installed = Package::Open(HUtils::AppContentPath());
    if (!fresh || !installed) co_return GameDebug::Log("the new list can't be read");

    const auto files = Fetching::Begin(RequiredFiles(*fresh, *installed));
    co_await orTimeout(files);
    // Files that arrive later are used at the next start.
    if (!files->HasAll()) co_return GameDebug::Log("not all of the new package could be fetched");
    const auto old = HUtils::IsExit(now + kList) ? Package::Open(now) : nullptr;
    // Safe against power cuts: the new files are on the disk before the new list replaces the old one, and
    // the old files are only deleted after that.
    co_await FlushName(Application::DataFolder() + "/fetched/");
    fs::rename(next + kList, now + kList, error);
    co_await FlushName(now + kList);
    if (error || !AddPackage(now)) co_return GameDebug::Log("the new list can't replace the old one");
    if (old) RemoveObsoleteFiles(*old, *fresh);
    GameDebug::Log("更细资源Manifest成功");
}

std::string ResHotUpdate::PlaceOf(const std::string& file) {
    const std::string now = ListsFolder() + "/now", shipped = HUtils::AppContentPath() + file;
    if (Settings::Text("assets.mode") != "host" || !HUtils::IsExit(now + kList)) return shipped;
    const auto package = Package::Open(now);
    const PackedFile* listed = package ? package->Find("Assets/HotRes/" + file) : nullptr;
    const std::string fetched = listed ? Fetching::PlaceOf(*listed) : "";
    return HUtils::IsExit(fetched) ? fetched : shipped;
}

} // namespace game
