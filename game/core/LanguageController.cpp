#include "game/core/LanguageController.h"

#include <nlohmann/json.hpp>

#include "engine/assets/Assets.h"
#include "engine/base/Log.h"

namespace game {

AsyncLoadProcess LanguageController::Init(AsyncLoadProcess process, const std::string& language) {
    process.Reset();
    ChangeLanguage(language);
    if (texts_.empty()) ChangeLanguage("English"); // the stored language doesn't exist
    process.SetComplete();
    return process;
}

void LanguageController::ChangeLanguage(const std::string& language) {
    if (language != currentLanguage_) {
        if (!LoadTexts(language)) return;
        currentLanguage_ = language;
    }
    onLanguageChanged.RaiseOrThrow(currentLanguage_);
}

bool LanguageController::LoadTexts(const std::string& language) {
    auto file = Assets::LoadBuiltIn<TextAsset>("Language/" + language);
    std::unordered_map<std::string, std::string> texts;
    if (file) {
        auto entries = nlohmann::json::parse(file->text, nullptr, false, true);
        if (entries.is_array())
            for (const auto& entry : entries) {
                if (!entry.is_object()) continue;
                auto key = entry.find("ID"), text = entry.find("text");
                if (key == entry.end() || !key->is_string() || key->get_ref<const std::string&>().empty())
                    continue;
                bool hasText = text != entry.end() && text->is_string();
                // If a key occurs twice, the first text counts.
                texts.emplace(*key, hasText ? text->get<std::string>() : std::string());
            }
    }
    if (texts.empty()) {
        Log::Error("the texts of the language \"" + language + "\" can't be read; the old ones stay");
        return false;
    }
    texts_ = std::move(texts);
    return true;
}

std::string LanguageController::GetContent(std::string_view key) const {
    std::string cleanKey;
    for (char c : key)
        if (c != '\n' && c != ' ' && c != '\t' && c != '\r') cleanKey += c;
    const std::string* text = Find(cleanKey);
    return text ? *text : "文本缺失" + cleanKey;
}

const std::string* LanguageController::Find(const std::string& key) const {
    auto found = texts_.find(key);
    return found == texts_.end() ? nullptr : &found->second;
}

std::string Words(std::string_view key) {
    return LanguageController::Instance().GetContent(key);
}

} // namespace game
