#include "game/resources/updates/DownloadFileHandler.h"

#include <filesystem>

#include "game/core/FileTools.h"
#include "game/core/GameDebug.h"
#include "game/resources/updates/DownloadBase.h"

namespace game {

DownloadFileHandler::DownloadFileHandler(const std::string& folder, const std::string& name)
    : savePath(folder + "/"), fileName(name), pathName(TemporaryFile(savePath + name)),
      NowLength(GameUtil::GetFileLength(pathName)), earlierBytes_(NowLength) {}

float DownloadFileHandler::DownloadProgress() const {
    return DownloadBase::Fraction(NowLength, totalLength);
}

std::string DownloadFileHandler::CompleteContent() {
    IsComplete = true;
    std::error_code error;
    std::filesystem::rename(pathName, savePath + fileName, error); // replaces an older file
    if (!error) return "";
    GameDebug::LogError("move file exception: " + error.message());
    return error.message();
}

} // namespace game
