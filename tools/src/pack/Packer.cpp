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

constexpr const char* kShippedNames = "InternalManifest.json";

void Write(const std::string& path, std::string_view bytes) {
    fs::create_directories(fs::path(path).parent_path());
    std::string beside = path + ".new";
    std::ofstream file(beside, std::ios::binary | std::ios::trunc);
    file.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    if (!file.flush()) throw std::runtime_error(path + " can't be written");
    file.close();
    fs::rename(beside, path);
}

// Returns the path of a packed file.
std::string PlaceOf(const engine::PackedFile& file, const std::string& package) {
    return package + (file.location.starts_with(kPackaged) ? "/" : "/builtin/") + file.file;
}

// Returns the kind of asset by the file's extension. For .json files, the keys at the top decide. Empty =
// unknown.
std::string TypeOf(std::string_view location, std::string_view bytes) {
    std::string best, type;
    for (const engine::AssetKind& kind : engine::AssetKind::All())
        for (const std::string& extension : kind.extensions)
            if (location.ends_with(extension) &&
                (extension.size() > best.size() || (extension == best && kind.name < type))) {
                best = extension;
                type = kind.name;
            }
    if (best != ".json") return type;
    const engine::Json json = engine::ParseJson(bytes);
    if (!json.is_object()) return "text";
    if (auto named = json.find("type"); named != json.end() && named->is_string()) {
        for (const engine::AssetKind& kind : engine::AssetKind::All())
            if (*named == kind.name) return kind.name;
        throw std::runtime_error(std::to_string(engine::LineOf(bytes, json, *named)) +
                                 ": there is no data object " + named->dump());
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
std::string ThisProgram() {
    const fs::path self = fs::read_symlink("/proc/self/exe");
    std::set<fs::path> files{self};
    for (const auto& file : fs::directory_iterator(self.parent_path()))
        if (file.path().extension() == ".so") files.insert(file.path());
    std::string built;
    for (const fs::path& path : files) {
        struct stat file{};
        stat(path.c_str(), &file);
        built += fmt::format("{} {} {}.{} ", path.string(), file.st_size, file.st_mtim.tv_sec,
                             file.st_mtim.tv_nsec);
    }
    return built;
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
    std::atomic<size_t> next = 0;
    std::mutex mutex;
    std::exception_ptr first;
    std::vector<std::thread> threads;
    for (size_t t = 0; t < std::min<size_t>({count, std::thread::hardware_concurrency(), 8}); ++t)
        threads.emplace_back([&] {
            for (size_t i; (i = next++) < count;) try {
                    work(i);
                } catch (...) {
                    std::lock_guard lock(mutex);
                    if (!first) first = std::current_exception();
                }
        });
    for (std::thread& thread : threads) thread.join();
    if (first) std::rethrow_exception(first);
}

std::string RunProgram(const std::vector<std::string>& arguments) {
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) throw std::runtime_error("can't create a pipe for " + arguments[0]);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], 1);
    std::vector<char*> words;
    for (const std::string& argument : arguments) words.push_back(const_cast<char*>(argument.c_str()));
    words.push_back(nullptr);
    pid_t process = 0;
    int failed = posix_spawnp(&process, words[0], &actions, nullptr, words.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    close(ends[1]);
    std::string output;
    char part[65536];
    for (ssize_t size; !failed && (size = read(ends[0], part, sizeof part)) > 0;)
        output.append(part, size_t(size));
    close(ends[0]);
    int status = 0;
    if (failed || waitpid(process, &status, 0) != process || status != 0)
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
    std::string quick;
    if (location.ends_with(".png")) bytes = quick = engine::Picture::Read(bytes).Qoi();
    if (location.ends_with(".glb"))
        bytes = quick =
            engine::PackedModel::Write(*engine::Model::Read({std::string(location), std::string(bytes), {}}));
    engine::PackedFile file;
    file.location = location;
    bool packaged = location.starts_with(kPackaged);
    file.file = location.substr(packaged ? kPackaged.size() : 0);
    file.type = type.empty() ? TypeOf(location, bytes) : std::move(type);
    if (file.type.empty()) throw std::runtime_error("the game can't load files with this extension");
    file.hash = GameEncryption::GetSHA256(bytes);
    file.size = static_cast<int64_t>(bytes.size());
    file.tags = TagsOf(location);
    Write(PlaceOf(file, package_), bytes);
    files_.push_back(std::move(file));
}

void PackJob::AddPart(std::string_view location, std::string_view type, std::string_view in) {
    engine::PackedFile part;
    part.location = location;
    part.type = type;
    part.in = in;
    files_.push_back(std::move(part));
}

void PackJob::Fault(const std::string& file, int line, const std::string& what) {
    faults_.push_back(file + (line ? ":" + std::to_string(line) : "") + ": " + what);
}

// ---- The plan ----

std::vector<std::string> Packer::AllFiles(const std::string& folder, std::string_view extension) const {
    std::vector<std::string> files;
    for (const std::string& content : contents)
        for (std::string& file : FilesBelow(content + "/" + folder, extension))
            files.push_back(std::move(file));
    return files;
}

std::string Packer::StateFile() const {
    return "build/pack/" + fs::path(package).filename().string() + ".json";
}

std::vector<std::string> Packer::FilesBelow(const std::string& folder, std::string_view extension) const {
    std::vector<std::string> files;
    for (auto each = sources_.lower_bound(folder + "/");
         each != sources_.end() && each->first.starts_with(folder + "/"); ++each)
        if (each->first.ends_with(extension)) files.push_back(each->first);
    return files;
}

void Packer::ScanSources() {
    std::map<std::string, SourceFile> old;
    for (SourceFile& source : state_.sources) old[source.path] = std::move(source);
    for (const char* folder : {"content", "tools/src"}) {
        if (!fs::exists(folder)) continue;
        for (const auto& entry : fs::recursive_directory_iterator(folder)) {
            struct stat file{};
            if (!entry.is_regular_file() || stat(entry.path().c_str(), &file) != 0) continue;
            SourceFile source{entry.path().string(), "", file.st_size,
                              int64_t(file.st_mtim.tv_sec) * 1'000'000'000 + file.st_mtim.tv_nsec};
            auto known = old.find(source.path);
            if (known != old.end() && known->second.size == source.size &&
                known->second.changed == source.changed)
                source.hash = known->second.hash;
            sources_[source.path] = source;
        }
    }
}

const std::string& Packer::HashOf(const std::string& path) {
    auto source = sources_.find(path);
    if (source == sources_.end()) throw std::runtime_error(path + ": there is no such file");
    if (source->second.hash.empty())
        source->second.hash = GameEncryption::GetSHA256(engine::ReadFile(path).value_or(""));
    return source->second.hash;
}

// Plans to copy all files that no step has taken.
void Packer::PlanCopies() {
    for (const std::string folder : {"package", "builtin"})
        for (const std::string& path : Files(folder)) {
            if (taken_.contains(path) || IsNotContent(path)) continue;
            std::string location = path.substr(In(folder).size() + 1);
            if (folder == "package") location.insert(0, kPackaged);
            Plan({path, {path}, [location](PackJob& job) { job.Add(location, job.Read(job.inputs[0])); }});
        }
}

std::vector<std::string> Packer::RunJobs() {
    std::string tool(engine::PackedModel::kMark);
    for (const char* part : {"tools/src/pack", "tools/src/authoring"})
        for (const std::string& path : FilesBelow(part)) tool += HashOf(path);
    std::map<std::string, const JobRecord*> last;
    for (const JobRecord& record : state_.jobs) last[record.name] = &record;

    std::vector<JobRecord> records(jobs_.size());
    std::vector<size_t> due;
    for (size_t i = 0; i < jobs_.size(); ++i) {
        std::string inputs = tool + jobs_[i].also;
        for (const std::string& path : jobs_[i].inputs) inputs += path + HashOf(path);
        records[i] = {.name = jobs_[i].name, .key = GameEncryption::GetSHA256(inputs)};
        auto known = last.find(jobs_[i].name);
        bool isCurrent = known != last.end() && known->second->key == records[i].key &&
                         std::ranges::all_of(known->second->files, [&](const auto& file) {
                             return !file.in.empty() || fs::exists(PlaceOf(file, package));
                         });
        if (isCurrent)
            records[i] = *known->second;
        else
            due.push_back(i);
    }

    ParallelFor(due.size(), [&](size_t i) {
        PackJob& job = jobs_[due[i]];
        job.package_ = package;
        try {
            job.run(job);
        } catch (const std::exception& error) { // its text may begin with a line number, or with a file
            std::string what = error.what();
            bool line = what.find(':') != 0 && what.find_first_not_of("0123456789") == what.find(':');
            bool place = what.starts_with("content/");
            job.faults_.push_back(place ? what : job.name + (line ? ":" : ": ") + what);
        }
    });

    std::vector<std::string> faults;
    for (size_t i : due) {
        records[i].files = jobs_[i].files_;
        records[i].note = jobs_[i].note;
        records[i].reminder = jobs_[i].reminder;
        if (!jobs_[i].faults_.empty()) records[i].key.clear();
        faults.insert(faults.end(), jobs_[i].faults_.begin(), jobs_[i].faults_.end());
    }
    changed_ = static_cast<int>(due.size());
    done_ = std::move(records);
    return faults;
}

// ---- The package ----

// Writes the list of the files that the game is installed with. The game needs it to download newer ones from
// a server.
static engine::PackedFile WriteShippedNames(const engine::Manifest& packaged, const std::string& folder) {
    std::vector<std::string> names;
    for (const engine::PackedFile& file : packaged.files)
        if (file.in.empty()) names.push_back(file.file);
    for (std::string& name : names) std::ranges::replace(name, '/', '\\');
    std::ranges::sort(names);
    const std::string text = engine::ToJsonText(names);
    if (engine::ReadFile(folder + "/" + kShippedNames) != text) Write(folder + "/" + kShippedNames, text);
    return {kShippedNames,
            "text",
            kShippedNames,
            "",
            GameEncryption::GetSHA256(text),
            static_cast<int64_t>(text.size())};
}

bool Packer::WriteManifests() {
    engine::Manifest packaged, builtIn;
    for (const JobRecord& record : done_)
        for (const engine::PackedFile& file : record.files)
            (file.location.starts_with(kPackaged) ? packaged : builtIn).files.push_back(file);
    if (!IsShipped())
        for (engine::PackedFile& file : packaged.files) file.tags = {"Proving"};
    if (IsShipped()) builtIn.files.push_back(WriteShippedNames(packaged, BuiltIn()));
    bool differs = false;
    for (auto [manifest, folder] : {std::pair(&packaged, package), std::pair(&builtIn, BuiltIn())}) {
        std::ranges::sort(manifest->files,
                          [](const auto& a, const auto& b) { return a.location < b.location; });
        const std::string text = ToJsonText(*manifest);
        if (engine::ReadFile(folder + "/manifest.json") == text) continue;
        Write(folder + "/manifest.json", text);
        differs = true;
    }
    return differs;
}

void Packer::RemoveLeftOvers() const {
    std::set<std::string> wanted{package + "/manifest.json", BuiltIn() + "/manifest.json",
                                 BuiltIn() + "/" + kShippedNames};
    for (const JobRecord& record : done_)
        for (const engine::PackedFile& file : record.files)
            if (file.in.empty()) wanted.insert(PlaceOf(file, package));
    std::vector<fs::path> leftOver;
    for (const auto& entry : fs::recursive_directory_iterator(package))
        if (entry.is_regular_file() && !wanted.contains(entry.path().string()))
            leftOver.push_back(entry.path());
    for (const fs::path& path : leftOver) fs::remove(path);
}

int Packer::Run() {
    auto begin = std::chrono::steady_clock::now();
    fs::create_directories("build/pack");
    // Only one run at a time. The lock is released when the program ends.
    static const int lock = open("build/pack/lock", O_CREAT | O_RDWR | O_CLOEXEC, 0644);
    if (lock < 0 || flock(lock, LOCK_EX) != 0) throw std::runtime_error("build/pack can't be written");

    if (auto text = engine::ReadFile(StateFile()); text && !engine::FromJson(*text, state_).empty())
        state_ = {};
    ScanSources();
    for (PackStep step : Steps()) step(*this);
    PlanCopies();
    std::vector<std::string> faults = RunJobs();
    if (WriteManifests()) {
        RemoveLeftOvers();
        state_.checkedBy.clear();
    }
    std::string program = ThisProgram();
    if (std::ranges::find(state_.checkedBy, program) == state_.checkedBy.end()) {
        std::vector<std::string> found = CheckPackage(*this);
        if (found.empty()) state_.checkedBy.push_back(program);
        faults.insert(faults.end(), found.begin(), found.end());
    }

    state_.sources.clear();
    for (auto& [path, source] : sources_) state_.sources.push_back(std::move(source));
    state_.jobs = std::move(done_);
    Write(StateFile(), engine::ToJsonText(state_));

    for (const std::string& fault : faults) fmt::print(stderr, "{}\n", fault);
    int64_t bytes = 0;
    size_t files = 0;
    std::string notes;
    for (const JobRecord& record : state_.jobs) {
        if (!record.note.empty()) notes += "; " + record.note;
        if (!record.reminder.empty()) fmt::print("{}: {}\n", contents.back(), record.reminder);
        for (const engine::PackedFile& file : record.files) {
            bytes += file.size;
            files += file.in.empty();
        }
    }
    std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - begin;
    if (changed_ || !faults.empty())
        fmt::print("{}: {} of {} jobs run, {} files with {:.1f} MB, {:.1f} s{}{}\n", contents.back(),
                   changed_, state_.jobs.size(), files, double(bytes) / 1e6, seconds.count(), notes,
                   faults.empty() ? "" : fmt::format("; {} faults", faults.size()));
    return faults.empty() ? 0 : 1;
}

} // namespace pack
