// A folder that changes as a whole: the new one grows beside it and takes its place in one step. A full disk
// or a killed process leaves the old one as it was; what has grown is there for the next time.
#pragma once

#include <string>

namespace game {

class StagedFolder {
  public:
    explicit StagedFolder(const std::string& folder); // with "/" at its end or without

    const std::string& Stage() const { return stage_; } // with "/" at its end
    void Empty();                                       // begins anew
    // Takes a file over from the old one, or all that the new one doesn't have. False when it can't.
    bool Keep(const std::string& file) const;
    bool KeepAll() const;
    bool Swap(); // the old one goes

  private:
    std::string folder_, stage_;
};

} // namespace game
