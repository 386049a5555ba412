// The target of a download: a temporary file in the same folder, which is renamed when it is complete.
#pragma once

#include <cstdint>
#include <string>

namespace game {

class DownloadFileHandler {
  public:
    DownloadFileHandler(const std::string& folder, const std::string& name);

    // Returns the temporary file's name. Also used to find out how much of a file has arrived.
    static std::string TemporaryFile(const std::string& file) { return file + ".temp"; }

    const std::string savePath;           // ends with "/"
    const std::string fileName, pathName; // `pathName`: path of the temporary file
    int64_t totalLength = 0;              // 0 until the server has sent it
    int64_t NowLength = 0;
    bool IsComplete = false;
    float DownloadProgress() const;

    void ReceiveContentLength(int64_t contentLength) { totalLength = contentLength + earlierBytes_; }
    // `bytes`: all that this transfer has received so far.
    void ReceiveData(int64_t bytes) { NowLength = earlierBytes_ + bytes; }
    std::string CompleteContent(); // renames the file; returns the error, or "" if it succeeded

  private:
    const int64_t earlierBytes_; // bytes that earlier transfers have left in the temporary file
};

} // namespace game
