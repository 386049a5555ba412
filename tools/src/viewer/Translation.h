// Translates the sample texts of a window, to see whether other languages fit into it.
#pragma once

#include <map>
#include <string>

namespace viewer {

class Translation {
  public:
    // `language`: "English" or "Chinese". Reads its texts from the open package.
    explicit Translation(const std::string& language);

    // Returns the translation, or the sample itself if there is none. `key`: the text's language key; may be
    // empty.
    std::string Of(const std::string& sample, const std::string& key) const;

  private:
    std::map<std::string, std::string> englishTexts_, translatedTexts_; // by key
    std::map<std::string, std::string> keysByEnglishText_;
};

} // namespace viewer
