// Turns a folder of content into an asset package, doing again only what changed since the last run:
// content/, and on top of it content/proving/, which no player gets. The tables and texts of what lies on top
// hold the rows below as well.
//
// A step plans jobs; a job reads some files of content/ and adds files to the package. A step of its own is a
// file in this folder:
//
//     static void PackTables(Packer& packer) {
//         packer.Plan({"tables", packer.Files("tables", ".csv"), [](PackJob& job) {
//             for (const std::string& csv : job.inputs) … job.Read(csv) … job.Fault(csv, line, "there is no
//             prey 140"); job.Add("Assets/HotRes/Config_lock202.db", "database", bytes);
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

// Everything at these locations lies in the package; all other locations are built in.
constexpr std::string_view kPackaged = "Assets/HotRes/";

// A file of content/ as it was when it was last read.
struct SourceFile {
    std::string path, hash;
    int64_t size = 0, changed = 0; // changed: nanoseconds
    REFLECT(SourceFile, void, path, hash, size, changed)
};

// What a job made; kept from one run to the next.
struct JobRecord {
    std::string name, key, note, reminder; // the key changes with any input
    std::vector<engine::PackedFile> files;
    REFLECT(JobRecord, void, name, key, note, reminder, files)
};

class PackJob {
  public:
    std::string name;                  // unlike all others
    std::vector<std::string> inputs;   // paths from the top folder
    std::function<void(PackJob&)> run; // jobs run side by side
    std::string also;                  // what else its result depends on; another text makes it run again
    std::string note;                  // said in the tool's line, also while the job needn't run
    std::string reminder;              // said by every run until it is settled, but no fault

    PackJob(std::string theName, std::vector<std::string> theInputs, std::function<void(PackJob&)> theWork)
        : name(std::move(theName)), inputs(std::move(theInputs)), run(std::move(theWork)) {}

    std::string Read(const std::string& path); // an input's bytes
    // Adds a file to the package. `type` names the kind of asset; without it, the kind is found by the
    // extension.
    void Add(std::string_view location, std::string_view bytes, std::string type = {});
    // A location of its own for a part of an added file, such as a sprite of an atlas.
    void AddPart(std::string_view location, std::string_view type, std::string_view in);
    // Line 0 when the fault has no line. A job with faults runs again next time.
    void Fault(const std::string& file, int line, const std::string& what);

  private:
    friend class Packer;
    std::string package_;
    std::vector<engine::PackedFile> files_;
    std::vector<std::string> faults_;
};

class Packer {
  public:
    // `contents`: the folder that is packed stands last, after those that it lies on.
    Packer(std::vector<std::string> contents, std::string package)
        : contents(std::move(contents)), package(std::move(package)) {}

    const std::vector<std::string> contents;
    const std::string package;
    bool IsShipped() const { return contents.size() == 1; }
    std::string In(const std::string& path) const { return contents.back() + "/" + path; }

    // Files below a folder of the content, in order of their names; `extension` may be empty.
    std::vector<std::string> Files(const std::string& folder, std::string_view extension = {}) const {
        return FilesBelow(In(folder), extension);
    }
    // The same with those that it lies on, which come first.
    std::vector<std::string> AllFiles(const std::string& folder, std::string_view extension = {}) const;
    void Plan(PackJob job) { jobs_.push_back(std::move(job)); }
    // Keeps a file of content/package or content/builtin from being packed as it is.
    void Take(const std::string& path) { taken_.insert(path); }

    int Run(); // the program's exit status

  private:
    struct State {
        std::vector<SourceFile> sources;
        std::vector<JobRecord> jobs;
        std::vector<std::string> checkedBy; // the programs that found no fault in this package
        REFLECT(State, void, sources, jobs, checkedBy)
    };

    std::vector<std::string> FilesBelow(const std::string& folder, std::string_view extension = {}) const;
    std::string BuiltIn() const { return package + "/builtin"; }
    std::string StateFile() const;
    void PlanCopies();
    void LookAtSources();
    const std::string& HashOf(const std::string& path);
    std::vector<std::string> RunJobs(); // faults
    bool WriteManifests();              // whether they differ from the last ones
    void RemoveLeftOvers() const;

    std::vector<PackJob> jobs_;
    std::set<std::string> taken_;
    std::map<std::string, SourceFile> sources_;
    State state_;
    std::vector<JobRecord> done_;
    int changed_ = 0;
};

// Loads all of the package as the game would, and returns what is wrong, each with file and place.
std::vector<std::string> CheckPackage(const Packer& packer);

using PackStep = void (*)(Packer&);
std::vector<PackStep>& Steps();
#define REGISTER_PACK_STEP(FUNCTION)                                                                         \
    [[maybe_unused]] static const bool planned##FUNCTION = (pack::Steps().push_back(FUNCTION), true);

// A check of one's own, run when the package is open; it returns what is wrong: "file:line: what".
using ContentCheck = std::vector<std::string> (*)(const Packer&);
std::vector<ContentCheck>& Checks();
#define REGISTER_CONTENT_CHECK(FUNCTION)                                                                     \
    [[maybe_unused]] static const bool checked##FUNCTION = (pack::Checks().push_back(FUNCTION), true);

// Calls `work` with 0 to count - 1 on several threads; the first error goes on to the caller when all have
// ended.
void SideBySide(size_t count, const std::function<void(size_t)>& work);
// Runs a program of the system and returns what it wrote; throws when it fails.
std::string RunProgram(const std::vector<std::string>& arguments);

} // namespace pack
