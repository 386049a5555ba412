#include "Translation.h"

#include <regex>
#include <stdexcept>

#include "engine/assets/Assets.h"
#include "engine/reflect/Json.h"

#include <nlohmann/json.hpp>

namespace viewer {

namespace {

std::map<std::string, std::string> Read(const std::string& language) {
    auto file = engine::Assets::LoadBuiltIn<engine::TextAsset>("Language/" + language);
    if (!file) throw std::runtime_error("there is no language " + language);
    std::map<std::string, std::string> texts;
    const engine::Json entries = engine::ParseJson(file->text);
    for (const engine::Json& entry : entries) texts[entry.at("ID")] = entry.at("text");
    return texts;
}

// Whether the sample is the text with its placeholders filled: "Round 2" fits "Round {0}".
bool Fits(const std::string& sample, const std::string& text, std::smatch& arguments) {
    static const std::regex signs(R"([.*+?^$()|\[\]\\])"), places(R"(\{\d\})");
    std::string pattern = std::regex_replace(std::regex_replace(text, signs, R"(\$&)"), places, "(.*)");
    return std::regex_match(sample, arguments, std::regex(pattern));
}

} // namespace

Translation::Translation(const std::string& language) : english_(Read("English")), other_(Read(language)) {
    for (const auto& [key, text] : english_) keys_.emplace(text, key);
}

std::string Translation::Of(const std::string& sample, const std::string& key) const {
    auto english = english_.find(key);
    if (english == english_.end()) {
        auto same = keys_.find(sample);
        return same == keys_.end() ? sample : other_.at(same->second);
    }
    std::string text = other_.at(key);
    // The sample may be longer than the text: "Prize 600" for "Prize".
    if (size_t at = sample.find(english->second); at != std::string::npos)
        return sample.substr(0, at) + text + sample.substr(at + english->second.size());
    std::smatch arguments;
    if (!Fits(sample, english->second, arguments)) return text.find('{') != std::string::npos ? sample : text;
    for (size_t i = 1; i < arguments.size(); ++i)
        if (size_t at = text.find("{" + std::to_string(i - 1) + "}"); at != std::string::npos)
            text.replace(at, 3, arguments[i].str());
    return text;
}

} // namespace viewer
