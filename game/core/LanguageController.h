// Every text that the player reads, by its key, in the player's language.
#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/base/Event.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace game {

class LanguageController : public Singleton<LanguageController> {
  public:
    // `language` is the one that was chosen last.
    AsyncLoadProcess Init(AsyncLoadProcess process, const std::string& language);

    // A text may have numbered places: fill them with FormatText. A missing key gives "文本缺失" and the key.
    std::string GetContent(std::string_view key) const;
    // The text of exactly this key, or null.
    const std::string* Find(const std::string& key) const;

    // The old texts stay when the new language can't be read.
    void ChangeLanguage(const std::string& language);
    const std::string& currentLanguage() const { return currentLanguage_; }
    engine::Event<const std::string&> onLanguageChanged;

  private:
    bool Load(const std::string& language);

    std::unordered_map<std::string, std::string> texts_;
    std::string currentLanguage_;
};

// The text of a key: Words("hunt_133").
std::string Words(std::string_view key);

} // namespace game
