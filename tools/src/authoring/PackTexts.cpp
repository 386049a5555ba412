#include "tools/src/authoring/PackTexts.h"

#include <algorithm>
#include <filesystem>
#include <regex>
#include <set>

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include "engine/base/Utf8.h"
#include "game/core/Util.h"
#include "tools/src/authoring/Csv.h"

namespace game {

namespace {

constexpr const char* kLanguages[] = {"English", "Chinese"};
constexpr double kChineseLetterWidth = 2.3; // in average Latin letters of the game's condensed font

struct Row {
    std::map<std::string, std::string> cells;
    const std::string& operator[](const std::string& column) const { return cells.at(column); }
};

bool IsChinese(char32_t letter) {
    return letter >= U'一' && letter <= U'鿿';
}

// Returns a text's width in Latin letters. If a word depends on a number ("{0:piece|pieces}"), the longer one
// counts.
double WidthOf(const std::string& text) {
    static const std::regex pluralPattern(R"(\{\d:(.*?)\|(.*?)\})");
    std::string longestText;
    auto uncopiedStart = text.begin();
    for (std::sregex_iterator match(text.begin(), text.end(), pluralPattern), end; match != end; ++match) {
        longestText.append(uncopiedStart, (*match)[0].first);
        longestText += match->length(1) > match->length(2) ? match->str(1) : match->str(2);
        uncopiedStart = (*match)[0].second;
    }
    longestText.append(uncopiedStart, text.end());
    double width = 0;
    for (char32_t letter : FromUtf8(longestText)) width += letter >= 0x2E80 ? kChineseLetterWidth : 1;
    return width;
}

std::multiset<std::string> PlaceholdersOf(const std::string& text) {
    static const std::regex pluralPattern(R"(\{\d:(.*?)\|(.*?)\})"), placeholderPattern(R"(\{.*?\})");
    const std::string textWithoutPlurals = std::regex_replace(text, pluralPattern, "");
    std::multiset<std::string> placeholders;
    for (std::sregex_iterator match(textWithoutPlurals.begin(), textWithoutPlurals.end(), placeholderPattern),
         end;
         match != end; ++match)
        placeholders.insert(match->str());
    return placeholders;
}

// Whether a Chinese text has an English word, or half-width punctuation after a Chinese character.
bool LooksEnglish(std::string text) {
    static const std::regex englishWord("[a-z]{3,}");
    for (const std::string brand : {"Facebook", "Google"})
        if (size_t position = text.find(brand); position != std::string::npos)
            text.erase(position, brand.size());
    const std::u32string letters = FromUtf8(text);
    for (size_t i = 1; i < letters.size(); ++i)
        if (IsChinese(letters[i - 1]) &&
            std::u32string_view(U",.!?:;").find(letters[i]) != std::u32string_view::npos)
            return true;
    return std::regex_search(text, englishWord);
}

std::vector<std::string> FaultsOf(const Row& row, const std::string& language) {
    const std::string& text = row[language];
    std::vector<std::string> faults;
    if (text.find_first_not_of(' ') == std::string::npos) return {"empty"};
    if ((text.front() == ' ' || text.back() == ' ') &&
        row["note"].find("keep the blank") == std::string::npos)
        faults.push_back("begins or ends with a space; if it has to, note \"keep the blank\"");
    if (double width = WidthOf(text); width > Util::ToInt(row["longest"]))
        faults.push_back(fmt::format("as wide as {:.0f} letters; the column \"longest\" allows {}", width,
                                     row["longest"]));
    for (const std::string& placeholder : PlaceholdersOf(text))
        if (row["arguments"].find(placeholder) == std::string::npos)
            faults.push_back("the column \"arguments\" doesn't say what fills " + placeholder);
    if (PlaceholdersOf(text) != PlaceholdersOf(row["English"]))
        faults.push_back("has other placeholders than the English text");
    if (language == "Chinese" && LooksEnglish(text))
        faults.push_back("has an English word or half-width punctuation");
    return faults;
}

} // namespace

std::map<std::string, std::string> PackTexts(const std::vector<std::string>& contentFolders,
                                             std::vector<TableFault>& faults) {
    std::map<std::string, std::string> textsByLanguage;
    std::set<std::string> usedKeys;
    for (const std::string& contentFolder : contentFolders) {
        const std::string file = contentFolder + "/texts/texts.csv";
        if (contentFolder != contentFolders[0] && !std::filesystem::exists(file)) continue;
        try {
            const Csv csv = Csv::Read(file);
            for (size_t i = 0; i < csv.rows.size(); ++i) {
                Row row;
                for (size_t column = 0; column < csv.columns.size(); ++column)
                    row.cells[csv.columns[column]] = csv.rows[i][column];
                const int lineNumber = static_cast<int>(i) + 2;
                if (!usedKeys.insert(row["key"]).second)
                    faults.push_back({file, lineNumber, row["key"] + " is there twice"});
                else if (i > 0 && row["key"] < csv.rows[i - 1][0])
                    faults.push_back(
                        {file, lineNumber,
                         row["key"] + " belongs before " + csv.rows[i - 1][0] + ": tools/format sorts them"});
                for (const char* language : kLanguages) {
                    for (const std::string& fault : FaultsOf(row, language))
                        faults.push_back({file, lineNumber, row["key"] + " " + language + ": " + fault});
                    std::string& languageJson = textsByLanguage[language];
                    languageJson += languageJson.empty() ? "[\n" : ",\n";
                    languageJson +=
                        fmt::format(R"({{"ID": {}, "text": {}}})", nlohmann::json(row["key"]).dump(),
                                    nlohmann::json(row[language]).dump());
                }
            }
        } catch (const CsvError& error) {
            faults.push_back({file, error.line, error.fault});
        } catch (const std::out_of_range&) {
            faults.push_back({file, 1, "a column is missing"});
        }
    }
    for (auto& [language, languageJson] : textsByLanguage) languageJson += "\n]\n";
    return textsByLanguage;
}

} // namespace game
