// What the samples of a window say in another language: shows whether it has room for that, too.
#pragma once

#include <map>
#include <string>

namespace viewer {

class Translation {
  public:
    // "English", "Chinese", from the open package.
    explicit Translation(const std::string& language);

    std::string Of(const std::string& sample, const std::string& key) const;

  private:
    std::map<std::string, std::string> english_, other_; // by key
    std::map<std::string, std::string> keys_;            // by English text
};

} // namespace viewer
