// Layouts fill the fields of a window by the names in its REFLECT list. A field that is missing there stays
// null, without a compiler error.
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <regex>
#include <set>
#include <string>

#include <gtest/gtest.h>

namespace {

using Names = std::set<std::string>;

const Names kFieldsSetByCode = {"RootCanvas::CurrentCanvas", "UIBtnBase::window"};

Names WordsIn(const std::string& text) {
    static const std::regex kWordPattern(R"(\w+)");
    return {std::sregex_token_iterator(text.begin(), text.end(), kWordPattern), {}};
}

// Reads the next statement, or the beginning of a block, as one line without comments. Returns false at the
// end of the file.
bool ReadStatement(std::ifstream& file, std::string& statement) {
    statement.clear();
    for (std::string line; std::getline(file, line);) {
        line.erase(std::min(line.find("//"), line.size()));
        line.erase(line.find_last_not_of(' ') + 1);
        const size_t textStart = line.find_first_not_of(' ');
        if (textStart == line.npos) continue;
        statement += statement.empty() ? line : " " + line.substr(textStart);
        if (std::string(";:{})").find(line.back()) != std::string::npos) return true;
    }
    return false;
}

void CheckClasses(const std::string& path) {
    static const std::regex kClassPattern(R"((?:class|struct) (\w+)[^;]*\{)"),
        kFieldPattern(R"( {4}(?:std::vector<)?(?:Maybe)?Ref<.*> (\w[\w, ]*);)");
    std::ifstream file(path);
    std::string className;
    Names fields;
    bool isPublic = true;
    std::smatch match;
    for (std::string statement; ReadStatement(file, statement);) {
        if (std::regex_match(statement, match, kClassPattern)) {
            className = match[1];
            fields.clear();
            isPublic = true;
        } else if (statement == "  private:" || statement == "  protected:") {
            isPublic = false;
        } else if (statement == "  public:") {
            isPublic = true;
        } else if (isPublic && std::regex_match(statement, match, kFieldPattern)) {
            fields.merge(WordsIn(match[1]));
        } else if (statement.starts_with("    REFLECT(")) {
            const Names reflectedNames = WordsIn(statement);
            for (const std::string& field : fields)
                EXPECT_TRUE(reflectedNames.contains(field) ||
                            kFieldsSetByCode.contains(className + "::" + field))
                    << path << ": REFLECT of " << className << " lacks " << field;
        }
    }
}

TEST(Reflect, NamesEveryFieldThatLayoutsFill) {
    for (const char* module : {"game/screens", "game/hud", "game/ui"})
        for (const auto& entry : std::filesystem::recursive_directory_iterator(module))
            if (entry.is_regular_file()) CheckClasses(entry.path());
}

} // namespace
