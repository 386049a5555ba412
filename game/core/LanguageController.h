// All texts that the player reads, by key, in the player's language.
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
    // `language`: what the player chose last.
    AsyncLoadProcess Init(AsyncLoadProcess process, const std::string& language);

    // Returns the text of a key, or "文本缺失" and the key if it is missing. If the text has placeholders,
    // fill them with FormatText.
    std::string GetContent(std::string_view key) const;
    // Returns the text of exactly this key, or null.
    const std::string* Find(const std::string& key) const;

    // Keeps the old texts if the new language can't be read.
    void ChangeLanguage(const std::string& language);
    const std::string& currentLanguage() const { return currentLanguage_; }
    Event<const std::string&> onLanguageChanged;

  private:
    bool LoadTexts(const std::string& language);

    std::unordered_map<std::string, std::string> texts_;
    std::string currentLanguage_;
};

// Returns the text of a key: Words("hunt_133").
std::string Words(std::string_view key);

} // namespace game
