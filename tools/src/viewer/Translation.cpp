#include "Translation.h"

#include <regex>
#include <stdexcept>

#include "engine/assets/Assets.h"
#include "engine/reflect/Json.h"

#include <nlohmann/json.hpp>

namespace viewer {

namespace {

std::map<std::string, std::string> ReadTexts(const std::string& language) {
    auto file = engine::Assets::LoadBuiltIn<engine::TextAsset>("Language/" + language);
    if (!file) throw std::runtime_error("there is no language " + language);
    std::map<std::string, std::string> texts;
    const engine::Json textRows = engine::ParseJson(file->text);
    for (const engine::Json& textRow : textRows) texts[textRow.at("ID")] = textRow.at("text");
    return texts;
}

// Finds what the sample has in place of the text's placeholders: the 2 of "Round 2" for "Round {0}". Returns
// false if they don't fit.
bool FindPlaceholderValues(const std::string& sample, const std::string& text,
                           std::smatch& placeholderValues) {
    static const std::regex specialCharacters(R"([.*+?^$()|\[\]\\])"), placeholders(R"(\{\d\})");
    std::string pattern =
        std::regex_replace(std::regex_replace(text, specialCharacters, R"(\$&)"), placeholders, "(.*)");
    return std::regex_match(sample, placeholderValues, std::regex(pattern));
}

} // namespace

Translation::Translation(const std::string& language)
    : englishTexts_(ReadTexts("English")), translatedTexts_(ReadTexts(language)) {
    for (const auto& [key, text] : englishTexts_) keysByEnglishText_.emplace(text, key);
}

std::string Translation::Of(const std::string& sample, const std::string& key) const {
    auto englishText = englishTexts_.find(key);
    if (englishText == englishTexts_.end()) {
        auto keyOfSample = keysByEnglishText_.find(sample);
        return keyOfSample == keysByEnglishText_.end() ? sample : translatedTexts_.at(keyOfSample->second);
    }
    std::string translatedText = translatedTexts_.at(key);
    // The sample may be longer than the text: "Prize 600" for "Prize".
    if (size_t position = sample.find(englishText->second); position != std::string::npos)
        return sample.substr(0, position) + translatedText +
               sample.substr(position + englishText->second.size());
    std::smatch placeholderValues;
    if (!FindPlaceholderValues(sample, englishText->second, placeholderValues))
        return translatedText.find('{') != std::string::npos ? sample : translatedText;
    for (size_t i = 1; i < placeholderValues.size(); ++i)
        if (size_t position = translatedText.find("{" + std::to_string(i - 1) + "}");
            position != std::string::npos)
            translatedText.replace(position, 3, placeholderValues[i].str());
    return translatedText;
}

} // namespace viewer
