// Replaces a folder as a whole. The new content is collected in a staging folder beside it, and both are then
// swapped in one step. If the disk is full or the process is killed, the old folder is unchanged, and the
// next attempt reuses the staged files.
#pragma once

#include <string>

namespace game {

class StagedFolder {
  public:
    explicit StagedFolder(const std::string& folder); // with or without a final "/"

    const std::string& StagingFolder() const { return stagingFolder_; } // with a final "/"
    void Clear();                                                       // deletes all staged files
    // Copies one file from the old folder to the staging folder, or all that are missing there. Returns false
    // on failure.
    bool Keep(const std::string& file) const;
    bool KeepAll() const;
    bool Swap(); // then deletes the old content; returns false on failure

  private:
    std::string replacedFolder_, stagingFolder_;
};

} // namespace game
