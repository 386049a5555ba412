#include "tools/src/pack/Packer.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <stdexcept>
#include <thread>

#include <fcntl.h>
#include <spawn.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fmt/core.h>
#include <nlohmann/json.hpp>

#include "engine/assets/Assets.h"
#include "engine/base/Files.h"
#include "engine/reflect/Json.h"
#include "engine/render/models/Model.h"
#include "engine/render/models/PackedModel.h"
#include "engine/render/pictures/Picture.h"
#include "game/data/GameEncryption.h"
#include "tools/src/pack/Tags.h"

namespace fs = std::filesystem;

namespace pack {

using game::GameEncryption;

namespace {

constexpr const char* kShippedListFile = "InternalManifest.json";

void ReplaceFile(const std::string& path, std::string_view bytes) {
    fs::create_directories(fs::path(path).parent_path());
    std::string temporaryFile = path + ".new";
    std::ofstream file(temporaryFile, std::ios::binary | std::ios::trunc);
    file.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    if (!file.flush()) throw std::runtime_error(path + " can't be written");
    file.close();
    fs::rename(temporaryFile, path);
}

// Returns the path of a packed file.
std::string PackedPath(const engine::PackedFile& file, const std::string& packageFolder) {
    return packageFolder + (file.location.starts_with(kPackagePrefix) ? "/" : "/builtin/") + file.file;
}

// Returns the kind of asset by the file's extension. For .json files, the keys at the top decide. Empty =
// unknown.
std::string AssetType(std::string_view location, std::string_view bytes) {
    std::string longestExtension, type;
    for (const engine::AssetKind& kind : engine::AssetKind::All())
        for (const std::string& extension : kind.extensions)
            if (location.ends_with(extension) && (extension.size() > longestExtension.size() ||
                                                  (extension == longestExtension && kind.name < type))) {
                longestExtension = extension;
                type = kind.name;
            }
    if (longestExtension != ".json") return type;
    const engine::Json json = engine::ParseJson(bytes);
    if (!json.is_object()) return "text";
    if (auto typeField = json.find("type"); typeField != json.end() && typeField->is_string()) {
        for (const engine::AssetKind& kind : engine::AssetKind::All())
            if (*typeField == kind.name) return kind.name;
        throw std::runtime_error(std::to_string(engine::LineOf(bytes, json, *typeField)) +
                                 ": there is no data object " + typeField->dump());
    }
    for (const char* key : {"children", "components", "use", "model", "rect"})
        if (json.contains(key)) return "template";
    return "text";
}

bool IsNotContent(const fs::path& path) {
    std::string name = path.filename().string();
    return name.starts_with('.') || name == "README.md" || name.ends_with(".py") || name.ends_with(".pyc");
}

// Returns a text that is different for each build of this program and of the libraries beside it.
std::string ProgramBuildID() {
    const fs::path programPath = fs::read_symlink("/proc/self/exe");
    std::set<fs::path> files{programPath};
    for (const auto& file : fs::directory_iterator(programPath.parent_path()))
        if (file.path().extension() == ".so") files.insert(file.path());
    std::string buildID;
    for (const fs::path& path : files) {
        struct stat status{};
        stat(path.c_str(), &status);
        buildID += fmt::format("{} {} {}.{} ", path.string(), status.st_size, status.st_mtim.tv_sec,
                               status.st_mtim.tv_nsec);
    }
    return buildID;
}

} // namespace

std::vector<PackStep>& Steps() {
    static std::vector<PackStep> steps;
    return steps;
}

std::vector<ContentCheck>& Checks() {
    static std::vector<ContentCheck> checks;
    return checks;
}

void ParallelFor(size_t count, const std::function<void(size_t)>& work) {
    std::atomic<size_t> nextIndex = 0;
    std::mutex exceptionMutex;
    std::exception_ptr firstException;
    std::vector<std::thread> threads;
    for (size_t t = 0; t < std::min<size_t>({count, std::thread::hardware_concurrency(), 8}); ++t)
        threads.emplace_back([&] {
            for (size_t i; (i = nextIndex++) < count;) try {
                    work(i);
                } catch (...) {
                    std::lock_guard lock(exceptionMutex);
                    if (!firstException) firstException = std::current_exception();
                }
        });
    for (std::thread& thread : threads) thread.join();
    if (firstException) std::rethrow_exception(firstException);
}

std::string RunProgram(const std::vector<std::string>& arguments) {
    int pipeEnds[2];
    if (pipe2(pipeEnds, O_CLOEXEC) != 0) throw std::runtime_error("can't create a pipe for " + arguments[0]);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, pipeEnds[1], 1);
    std::vector<char*> argumentPointers;
    for (const std::string& argument : arguments)
        argumentPointers.push_back(const_cast<char*>(argument.c_str()));
    argumentPointers.push_back(nullptr);
    pid_t process = 0;
    int spawnError =
        posix_spawnp(&process, argumentPointers[0], &actions, nullptr, argumentPointers.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    close(pipeEnds[1]);
    std::string output;
    char buffer[65536];
    for (ssize_t bytesRead; !spawnError && (bytesRead = read(pipeEnds[0], buffer, sizeof buffer)) > 0;)
        output.append(buffer, size_t(bytesRead));
    close(pipeEnds[0]);
    int status = 0;
    if (spawnError || waitpid(process, &status, 0) != process || status != 0)
        throw std::runtime_error(arguments[0] + " failed");
    return output;
}

// ---- Jobs ----

std::string PackJob::Read(const std::string& path) {
    if (auto bytes = engine::ReadFile(path)) return std::move(*bytes);
    throw std::runtime_error(path + " can't be read");
}

void PackJob::Add(std::string_view location, std::string_view bytes, std::string type) {
    // Pictures and models are packed in formats that load fast, because players wait for them most.
    std::string convertedBytes;
    if (location.ends_with(".png")) bytes = convertedBytes = engine::Picture::Read(bytes).Qoi();
    if (location.ends_with(".glb"))
        bytes = convertedBytes =
            engine::PackedModel::Write(*engine::Model::Read({std::string(location), std::string(bytes), {}}));
    engine::PackedFile file;
    file.location = location;
    bool isPackaged = location.starts_with(kPackagePrefix);
    file.file = location.substr(isPackaged ? kPackagePrefix.size() : 0);
    file.type = type.empty() ? AssetType(location, bytes) : std::move(type);
    if (file.type.empty()) throw std::runtime_error("the game can't load files with this extension");
    file.hash = GameEncryption::GetSHA256(bytes);
    file.size = static_cast<int64_t>(bytes.size());
    file.tags = TagsOf(location);
    ReplaceFile(PackedPath(file, packageFolder_), bytes);
    packedFiles_.push_back(std::move(file));
}

void PackJob::AddPart(std::string_view location, std::string_view type, std::string_view container) {
    engine::PackedFile part;
    part.location = location;
    part.type = type;
    part.in = container;
    packedFiles_.push_back(std::move(part));
}

void PackJob::AddFault(const std::string& file, int line, const std::string& message) {
    faults_.push_back(file + (line ? ":" + std::to_string(line) : "") + ": " + message);
}

// ---- The plan ----

std::vector<std::string> Packer::AllFiles(const std::string& folder, std::string_view extension) const {
    std::vector<std::string> files;
    for (const std::string& contentFolder : contentFolders)
        for (std::string& file : FilesBelow(contentFolder + "/" + folder, extension))
            files.push_back(std::move(file));
    return files;
}

std::string Packer::StateFile() const {
    return "build/pack/" + fs::path(packageFolder).filename().string() + ".json";
}

std::vector<std::string> Packer::FilesBelow(const std::string& folder, std::string_view extension) const {
    std::vector<std::string> files;
    for (auto source = sourceFiles_.lower_bound(folder + "/");
         source != sourceFiles_.end() && source->first.starts_with(folder + "/"); ++source)
        if (source->first.ends_with(extension)) files.push_back(source->first);
    return files;
}

void Packer::ScanSources() {
    std::map<std::string, SourceFile> previousSources;
    for (SourceFile& source : savedState_.sources) previousSources[source.path] = std::move(source);
    for (const char* folder : {"content", "tools/src"}) {
        if (!fs::exists(folder)) continue;
        for (const auto& entry : fs::recursive_directory_iterator(folder)) {
            struct stat status{};
            if (!entry.is_regular_file() || stat(entry.path().c_str(), &status) != 0) continue;
            SourceFile source{entry.path().string(), "", status.st_size,
                              int64_t(status.st_mtim.tv_sec) * 1'000'000'000 + status.st_mtim.tv_nsec};
            auto previousSource = previousSources.find(source.path);
            if (previousSource != previousSources.end() && previousSource->second.size == source.size &&
                previousSource->second.changed == source.changed)
                source.hash = previousSource->second.hash;
            sourceFiles_[source.path] = source;
        }
    }
}

const std::string& Packer::HashOf(const std::string& path) {
    auto source = sourceFiles_.find(path);
    if (source == sourceFiles_.end()) throw std::runtime_error(path + ": there is no such file");
    if (source->second.hash.empty())
        source->second.hash = GameEncryption::GetSHA256(engine::ReadFile(path).value_or(""));
    return source->second.hash;
}

// Plans to copy all files that no step has excluded.
void Packer::PlanCopies() {
    for (const std::string folder : {"package", "builtin"})
        for (const std::string& path : Files(folder)) {
            if (pathsNotToCopy_.contains(path) || IsNotContent(path)) continue;
            std::string location = path.substr(ContentPath(folder).size() + 1);
            if (folder == "package") location.insert(0, kPackagePrefix);
            PlanJob({path, {path}, [location](PackJob& job) { job.Add(location, job.Read(job.inputs[0])); }});
        }
}

std::vector<std::string> Packer::RunJobs() {
    std::string toolHashes(engine::PackedModel::kMark);
    for (const char* toolFolder : {"tools/src/pack", "tools/src/authoring"})
        for (const std::string& path : FilesBelow(toolFolder)) toolHashes += HashOf(path);
    std::map<std::string, const JobRecord*> previousRecords;
    for (const JobRecord& record : savedState_.jobs) previousRecords[record.name] = &record;

    std::vector<JobRecord> newRecords(jobs_.size());
    std::vector<size_t> dueJobIndices;
    for (size_t i = 0; i < jobs_.size(); ++i) {
        std::string inputHashes = toolHashes + jobs_[i].extraInput;
        for (const std::string& path : jobs_[i].inputs) inputHashes += path + HashOf(path);
        newRecords[i] = {.name = jobs_[i].name, .key = GameEncryption::GetSHA256(inputHashes)};
        auto previousRecord = previousRecords.find(jobs_[i].name);
        bool isUpToDate = previousRecord != previousRecords.end() &&
                          previousRecord->second->key == newRecords[i].key &&
                          std::ranges::all_of(previousRecord->second->files, [&](const auto& file) {
                              return !file.in.empty() || fs::exists(PackedPath(file, packageFolder));
                          });
        if (isUpToDate)
            newRecords[i] = *previousRecord->second;
        else
            dueJobIndices.push_back(i);
    }

    ParallelFor(dueJobIndices.size(), [&](size_t i) {
        PackJob& job = jobs_[dueJobIndices[i]];
        job.packageFolder_ = packageFolder;
        try {
            job.run(job);
        } catch (const std::exception& error) { // its text may begin with a line number, or with a file
            std::string message = error.what();
            bool hasLineNumber =
                message.find(':') != 0 && message.find_first_not_of("0123456789") == message.find(':');
            bool hasFile = message.starts_with("content/");
            job.faults_.push_back(hasFile ? message : job.name + (hasLineNumber ? ":" : ": ") + message);
        }
    });

    std::vector<std::string> faults;
    for (size_t i : dueJobIndices) {
        newRecords[i].files = jobs_[i].packedFiles_;
        newRecords[i].note = jobs_[i].note;
        newRecords[i].reminder = jobs_[i].reminder;
        if (!jobs_[i].faults_.empty()) newRecords[i].key.clear();
        faults.insert(faults.end(), jobs_[i].faults_.begin(), jobs_[i].faults_.end());
    }
    executedJobCount_ = static_cast<int>(dueJobIndices.size());
    jobRecords_ = std::move(newRecords);
    return faults;
}

// ---- The package ----

// Writes the list of the files that the game is installed with. The game needs it to download newer ones from
// a server.
static engine::PackedFile WriteShippedList(const engine::Manifest& manifest, const std::string& folder) {
    std::vector<std::string> fileNames;
    for (const engine::PackedFile& file : manifest.files)
        if (file.in.empty()) fileNames.push_back(file.file);
    for (std::string& name : fileNames) std::ranges::replace(name, '/', '\\');
    std::ranges::sort(fileNames);
    const std::string listJson = engine::ToJsonText(fileNames);
    if (engine::ReadFile(folder + "/" + kShippedListFile) != listJson)
        ReplaceFile(folder + "/" + kShippedListFile, listJson);
    return {kShippedListFile,
            "text",
            kShippedListFile,
            "",
            GameEncryption::GetSHA256(listJson),
            static_cast<int64_t>(listJson.size())};
}

bool Packer::WriteManifests() {
    engine::Manifest packagedManifest, builtInManifest;
    for (const JobRecord& record : jobRecords_)
        for (const engine::PackedFile& file : record.files)
            (file.location.starts_with(kPackagePrefix) ? packagedManifest : builtInManifest)
                .files.push_back(file);
    if (!IsShipped())
        for (engine::PackedFile& file : packagedManifest.files) file.tags = {"Proving"};
    if (IsShipped()) builtInManifest.files.push_back(WriteShippedList(packagedManifest, BuiltInFolder()));
    bool haveManifestsChanged = false;
    for (auto [manifest, folder] :
         {std::pair(&packagedManifest, packageFolder), std::pair(&builtInManifest, BuiltInFolder())}) {
        std::ranges::sort(manifest->files,
                          [](const auto& a, const auto& b) { return a.location < b.location; });
        const std::string manifestJson = ToJsonText(*manifest);
        if (engine::ReadFile(folder + "/manifest.json") == manifestJson) continue;
        ReplaceFile(folder + "/manifest.json", manifestJson);
        haveManifestsChanged = true;
    }
    return haveManifestsChanged;
}

void Packer::RemoveLeftOverFiles() const {
    std::set<std::string> neededPaths{packageFolder + "/manifest.json", BuiltInFolder() + "/manifest.json",
                                      BuiltInFolder() + "/" + kShippedListFile};
    for (const JobRecord& record : jobRecords_)
        for (const engine::PackedFile& file : record.files)
            if (file.in.empty()) neededPaths.insert(PackedPath(file, packageFolder));
    std::vector<fs::path> leftOverPaths;
    for (const auto& entry : fs::recursive_directory_iterator(packageFolder))
        if (entry.is_regular_file() && !neededPaths.contains(entry.path().string()))
            leftOverPaths.push_back(entry.path());
    for (const fs::path& path : leftOverPaths) fs::remove(path);
}

int Packer::Run() {
    auto startTime = std::chrono::steady_clock::now();
    fs::create_directories("build/pack");
    // Only one run at a time. The lock is released when the program ends.
    static const int lockFile = open("build/pack/lock", O_CREAT | O_RDWR | O_CLOEXEC, 0644);
    if (lockFile < 0 || flock(lockFile, LOCK_EX) != 0)
        throw std::runtime_error("build/pack can't be written");

    if (auto text = engine::ReadFile(StateFile()); text && !engine::FromJson(*text, savedState_).empty())
        savedState_ = {};
    ScanSources();
    for (PackStep step : Steps()) step(*this);
    PlanCopies();
    std::vector<std::string> faults = RunJobs();
    if (WriteManifests()) {
        RemoveLeftOverFiles();
        savedState_.checkedBy.clear();
    }
    std::string buildID = ProgramBuildID();
    if (std::ranges::find(savedState_.checkedBy, buildID) == savedState_.checkedBy.end()) {
        std::vector<std::string> packageFaults = CheckPackage(*this);
        if (packageFaults.empty()) savedState_.checkedBy.push_back(buildID);
        faults.insert(faults.end(), packageFaults.begin(), packageFaults.end());
    }

    savedState_.sources.clear();
    for (auto& [path, source] : sourceFiles_) savedState_.sources.push_back(std::move(source));
    savedState_.jobs = std::move(jobRecords_);
    ReplaceFile(StateFile(), engine::ToJsonText(savedState_));

    for (const std::string& fault : faults) fmt::print(stderr, "{}\n", fault);
    int64_t totalBytes = 0;
    size_t fileCount = 0;
    std::string notes;
    for (const JobRecord& record : savedState_.jobs) {
        if (!record.note.empty()) notes += "; " + record.note;
        if (!record.reminder.empty()) fmt::print("{}: {}\n", contentFolders.back(), record.reminder);
        for (const engine::PackedFile& file : record.files) {
            totalBytes += file.size;
            fileCount += file.in.empty();
        }
    }
    std::chrono::duration<double> elapsedSeconds = std::chrono::steady_clock::now() - startTime;
    if (executedJobCount_ || !faults.empty())
        fmt::print("{}: {} of {} jobs run, {} files with {:.1f} MB, {:.1f} s{}{}\n", contentFolders.back(),
                   executedJobCount_, savedState_.jobs.size(), fileCount, double(totalBytes) / 1e6,
                   elapsedSeconds.count(), notes,
                   faults.empty() ? "" : fmt::format("; {} faults", faults.size()));
    return faults.empty() ? 0 : 1;
}

} // namespace pack
