// Downloads files that a package lists, but that aren't on disk: ten at once, with up to ten retries each. A
// retry resumes the transfer where it stopped, even in a later session. A file is used only once its size and
// hash match the manifest.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/Package.h"
#include "engine/frame/Routine.h"

namespace engine {

class WebCall;

class Fetching {
  public:
    // Sets the server's address for the rest of the session. It must use HTTPS or be on this machine. The
    // path of each file is appended to it.
    static void SetServerAddress(const std::string& address);

    // Returns the path at which a downloaded file is stored. Its name is the file's hash, so that versions of
    // a package never mix up their files. Empty if the manifest has no valid hash.
    static std::string StoragePathOf(const PackedFile& file);

    struct Listener {
        std::function<void(const std::string& location)> onFile; // the download of this file starts
        std::function<void(const std::string& location, const std::string& message)> onError;
    };
    // Starts in the next frame. Runs to its end even if the returned pointer is dropped.
    static std::shared_ptr<Fetching> Begin(const std::vector<PackedFile>& files, Listener listener = {});

    bool IsBusy() const { return isBusy_; }
    bool HasAll() const;
    int64_t BytesDone() const;

  private:
    struct File {
        PackedFile packedFile;
        std::shared_ptr<WebCall> download;
        int64_t earlierBytes = 0; // on disk from earlier transfers
        bool isDownloaded = false;
    };
    static Routine FetchAllFiles(std::shared_ptr<Fetching> self);
    static Routine FetchFile(std::shared_ptr<Fetching> self, File& file);

    std::vector<File> files_;
    Listener listener_;
    bool isBusy_ = true;
};

} // namespace engine
