// Where a transfer goes: it grows in a temporary file beside the place, and moves there when it has all.
#pragma once

#include <cstdint>
#include <string>

namespace game {

class DownloadFileHandler {
  public:
    DownloadFileHandler(const std::string& folder, const std::string& name);

    // Of a file in that folder; who asks how much has come already looks there, too.
    static std::string TemporaryFile(const std::string& file) { return file + ".temp"; }

    const std::string savePath; // with "/" at its end
    const std::string fileName, pathName;
    int64_t totalLength = 0; // 0 until the server has told it
    int64_t NowLength = 0;
    bool IsComplete = false;
    float DownloadProgress() const;

    void ReceiveContentLength(int64_t announced) { totalLength = announced + before_; }
    void ReceiveData(int64_t bytes) { NowLength = before_ + bytes; } // all that this transfer brought so far
    std::string CompleteContent();                                   // what went wrong; empty: it is in place

  private:
    const int64_t before_;
};

} // namespace game
