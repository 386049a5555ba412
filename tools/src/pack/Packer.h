// Packs a folder of content into an asset package. Only runs the jobs whose inputs have changed since the
// last time. The folder is content/, or content/proving/, which extends it and isn't shipped. Tables and
// texts of content/proving/ are packed together with those of content/.
//
// A step plans jobs. A job reads some files of content/ and adds files to the package. Each step has a file
// in this folder:
//
//     static void PackTables(Packer& packer) {
//         packer.PlanJob({"tables", packer.Files("tables", ".csv"), [](PackJob& job) {
//             for (const std::string& csv : job.inputs) … job.Read(csv) …
//             job.AddFault(csv, line, "there is no prey 140");
//             job.Add("Assets/HotRes/Config_lock202.db", bytes, "database");
//         }});
//     }
//     REGISTER_PACK_STEP(PackTables)
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Package.h"

namespace pack {

// The beginning of all locations in the package. Other locations are built in.
constexpr std::string_view kPackagePrefix = "Assets/HotRes/";

// A source file as it was when it was last read.
struct SourceFile {
    std::string path, hash;
    int64_t size = 0, changed = 0; // changed: nanoseconds
    REFLECT(SourceFile, void, path, hash, size, changed)
};

// The result of a job, kept for the next run.
struct JobRecord {
    std::string name, key, note, reminder; // the key changes with any input
    std::vector<engine::PackedFile> files;
    REFLECT(JobRecord, void, name, key, note, reminder, files)
};

class PackJob {
  public:
    std::string name;                  // unique
    std::vector<std::string> inputs;   // paths of the files that it reads
    std::function<void(PackJob&)> run; // called on another thread, beside other jobs
    std::string extraInput; // anything else that the result depends on; the job runs again if it changes
    std::string note;       // added to the tool's summary, even if the job didn't have to run
    std::string reminder;   // printed by each run until it is settled; not a fault

    PackJob(std::string theName, std::vector<std::string> theInputs, std::function<void(PackJob&)> theWork)
        : name(std::move(theName)), inputs(std::move(theInputs)), run(std::move(theWork)) {}

    std::string Read(const std::string& path); // an input's bytes
    // Adds a file to the package. `type` is the kind of asset; empty = found by the extension.
    void Add(std::string_view location, std::string_view bytes, std::string type = {});
    // Gives a part of the added file `container` a location of its own, such as a sprite of an atlas.
    void AddPart(std::string_view location, std::string_view type, std::string_view container);
    // `line`: 0 = the whole file. A job with faults runs again next time.
    void AddFault(const std::string& file, int line, const std::string& message);

  private:
    friend class Packer;
    std::string packageFolder_;
    std::vector<engine::PackedFile> packedFiles_;
    std::vector<std::string> faults_;
};

class Packer {
  public:
    // Packs the last folder of `contentFolders`, which extends the folders before it.
    Packer(std::vector<std::string> contentFolders, std::string packageFolder)
        : contentFolders(std::move(contentFolders)), packageFolder(std::move(packageFolder)) {}

    const std::vector<std::string> contentFolders;
    const std::string packageFolder;
    bool IsShipped() const { return contentFolders.size() == 1; }
    std::string ContentPath(const std::string& path) const { return contentFolders.back() + "/" + path; }

    // Returns the files below a folder of the packed content, sorted by path. `extension`: empty = all.
    std::vector<std::string> Files(const std::string& folder, std::string_view extension = {}) const {
        return FilesBelow(ContentPath(folder), extension);
    }
    // Like `Files`, but for all `contentFolders`, in their order.
    std::vector<std::string> AllFiles(const std::string& folder, std::string_view extension = {}) const;
    void PlanJob(PackJob job) { jobs_.push_back(std::move(job)); }
    // Keeps a file of content/package or content/builtin from being copied.
    void ExcludeFromCopies(const std::string& path) { pathsNotToCopy_.insert(path); }

    int Run(); // the program's exit status

  private:
    struct State {
        std::vector<SourceFile> sources;
        std::vector<JobRecord> jobs;
        std::vector<std::string> checkedBy; // builds of this program that found no fault in the package
        REFLECT(State, void, sources, jobs, checkedBy)
    };

    std::vector<std::string> FilesBelow(const std::string& folder, std::string_view extension = {}) const;
    std::string BuiltInFolder() const { return packageFolder + "/builtin"; }
    std::string StateFile() const;
    void PlanCopies();
    void ScanSources();
    const std::string& HashOf(const std::string& path);
    std::vector<std::string> RunJobs(); // returns the faults
    bool WriteManifests();              // returns whether they have changed
    void RemoveLeftOverFiles() const;

    std::vector<PackJob> jobs_;
    std::set<std::string> pathsNotToCopy_;
    std::map<std::string, SourceFile> sourceFiles_;
    State savedState_; // of the last run, in `StateFile`
    std::vector<JobRecord> jobRecords_;
    int executedJobCount_ = 0;
};

// Loads the whole package as the game would. Returns the faults, each with its file and place.
std::vector<std::string> CheckPackage(const Packer& packer);

using PackStep = void (*)(Packer&);
std::vector<PackStep>& Steps();
#define REGISTER_PACK_STEP(FUNCTION)                                                                         \
    [[maybe_unused]] static const bool isStepRegistered##FUNCTION = (pack::Steps().push_back(FUNCTION), true);

// An additional check, called while the package is open. Returns faults such as "file:line: what".
using ContentCheck = std::vector<std::string> (*)(const Packer&);
std::vector<ContentCheck>& Checks();
#define REGISTER_CONTENT_CHECK(FUNCTION)                                                                     \
    [[maybe_unused]] static const bool isCheckRegistered##FUNCTION =                                         \
        (pack::Checks().push_back(FUNCTION), true);

// Calls `work` with 0 to count - 1 on several threads. Waits for all, then rethrows the first exception.
void ParallelFor(size_t count, const std::function<void(size_t)>& work);
// Runs a program of the system and returns its output. Throws if it fails.
std::string RunProgram(const std::vector<std::string>& arguments);

} // namespace pack
