#include "game/resources/updates/DownloadFileHandler.h"

#include <filesystem>

#include "game/core/GameDebug.h"
#include "game/resources/updates/DownloadBase.h"

namespace game {

static int64_t LengthOf(const std::string& file) {
    std::error_code error;
    const auto size = std::filesystem::file_size(file, error);
    return error ? 0 : static_cast<int64_t>(size);
}

DownloadFileHandler::DownloadFileHandler(const std::string& folder, const std::string& name)
    : savePath(folder + "/"), fileName(name), pathName(TemporaryFile(savePath + name)),
      NowLength(LengthOf(pathName)), before_(NowLength) {}

float DownloadFileHandler::DownloadProgress() const {
    return DownloadBase::Fraction(NowLength, totalLength);
}

std::string DownloadFileHandler::CompleteContent() {
    IsComplete = true;
    std::error_code error;
    std::filesystem::rename(pathName, savePath + fileName, error); // in place of an older one
    if (!error) return "";
    GameDebug::LogError("move file exception: " + error.message());
    return error.message();
}

} // namespace game
