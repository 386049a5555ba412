// Compares the files that two versions of the game wrote while they played the same script: each picture,
// each second of sound, each cell of the databases and each line of the other files. Prints the first
// difference for each seed.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <exception>
#include <filesystem>
#include <map>
#include <stdexcept>
#include <string>
#include <vector>

#include <fmt/format.h>
#define SQLITE_HAS_CODEC
#include <sqlcipher/sqlite3.h>

#include "engine/base/Files.h"
#include "engine/services/Settings.h"
#include "game/core/Util.h"
#include "game/data/Database.h"

namespace fs = std::filesystem;

namespace {

// What is compared: a picture, a second of sound, a cell of a database or a line of a file.
struct Fact {
    std::string name, value;
};
using Facts = std::vector<Fact>;

std::string ReadFileOrThrow(const fs::path& file) {
    if (auto bytes = engine::ReadFile(file.string())) return std::move(*bytes);
    throw std::runtime_error(file.string() + " is missing");
}

void AddPictures(const fs::path& runFolder, Facts& facts) {
    std::vector<fs::path> files;
    for (const auto& file : fs::directory_iterator(runFolder / "pictures")) files.push_back(file.path());
    std::ranges::sort(files, {}, [](const fs::path& file) { return fs::last_write_time(file); });
    if (files.empty()) throw std::runtime_error(runFolder.string() + " has no pictures");
    for (const fs::path& file : files)
        facts.push_back({"picture " + file.stem().string(), ReadFileOrThrow(file)});
}

void AddSound(const fs::path& runFolder, Facts& facts) {
    const std::string wavBytes = ReadFileOrThrow(runFolder / "sound.wav");
    uint32_t bytesPerSecond = 0;
    if (wavBytes.size() > 44) std::memcpy(&bytesPerSecond, &wavBytes[28], sizeof(bytesPerSecond));
    if (bytesPerSecond == 0) throw std::runtime_error(runFolder.string() + " has no sound");
    for (size_t offset = 0, second = 0; offset < wavBytes.size(); offset += bytesPerSecond, ++second)
        facts.push_back({fmt::format("sound, second {}", second), wavBytes.substr(offset, bytesPerSecond)});
}

// Copies an encrypted database into an unencrypted file.
void DecryptDatabase(const std::string& file, const std::string& plainFile) {
    fs::remove(plainFile);
    for (const std::string& password : {engine::Settings::Text("database.password"), std::string()}) try {
            game::Database database(file, password, game::Database::Mode::Build);
            database.Run("attach database '" + plainFile + "' as plain key ''");
            database.Run("select sqlcipher_export('plain')");
            return;
        } catch (const game::DatabaseError&) {
            if (password.empty()) throw;
        }
}

void AddDatabaseRows(const fs::path& file, const std::string& databaseName, Facts& facts) {
    const std::string plainFile = file.string() + ".plain";
    DecryptDatabase(file.string(), plainFile);
    sqlite3* database = nullptr;
    auto forEachRow = [&](const std::string& sql, auto&& onRow) {
        sqlite3_stmt* statement = nullptr;
        if (sqlite3_prepare_v2(database, sql.c_str(), -1, &statement, nullptr) != SQLITE_OK)
            throw std::runtime_error(plainFile + ": " + sqlite3_errmsg(database));
        while (sqlite3_step(statement) == SQLITE_ROW) onRow(statement);
        sqlite3_finalize(statement);
    };
    auto cellText = [](sqlite3_stmt* row, int column) {
        const void* bytes = sqlite3_column_blob(row, column);
        return bytes ? std::string(static_cast<const char*>(bytes),
                                   static_cast<size_t>(sqlite3_column_bytes(row, column)))
                     : "nothing";
    };
    if (sqlite3_open(plainFile.c_str(), &database) != SQLITE_OK)
        throw std::runtime_error(plainFile + " can't be read");
    std::vector<std::string> tableNames;
    forEachRow("select name from sqlite_master where type = 'table' order by name",
               [&](sqlite3_stmt* row) { tableNames.push_back(cellText(row, 0)); });
    for (const std::string& tableName : tableNames) {
        int rowNumber = 0;
        facts.push_back({databaseName + ", table " + tableName, "there"});
        forEachRow("select * from \"" + tableName + "\"", [&](sqlite3_stmt* row) {
            ++rowNumber;
            for (int i = 0; i < sqlite3_column_count(row); ++i)
                facts.push_back({fmt::format("{}, {} row {}: {}", databaseName, tableName, rowNumber,
                                             sqlite3_column_name(row, i)),
                                 cellText(row, i)});
        });
    }
    sqlite3_close(database);
    fs::remove(plainFile);
}

void AddFiles(const fs::path& runFolder, Facts& facts) {
    std::vector<fs::path> files;
    for (const auto& file : fs::recursive_directory_iterator(runFolder / "data"))
        if (file.is_regular_file()) files.push_back(file.path());
    std::ranges::sort(files);
    for (const fs::path& file : files) {
        const std::string relativePath = fs::relative(file, runFolder / "data").string();
        if (relativePath.ends_with("-wal") || relativePath.ends_with("-shm") ||
            relativePath.ends_with(".plain"))
            continue;
        if (ReadFileOrThrow(file).empty())
            facts.push_back({relativePath, ""});
        else if (relativePath.ends_with(".db"))
            AddDatabaseRows(file, relativePath, facts);
        else {
            const std::string text = ReadFileOrThrow(file);
            int lineNumber = 0;
            for (std::string_view lineText : game::Util::Split(text, '\n'))
                facts.push_back({fmt::format("{}:{}", relativePath, ++lineNumber), std::string(lineText)});
        }
    }
}

Facts FactsOf(const fs::path& runFolder) {
    Facts facts;
    AddPictures(runFolder, facts);
    AddSound(runFolder, facts);
    AddFiles(runFolder, facts);
    return facts;
}

// Ignores rounding differences, which are too small to hear. They come from mixing the same sounds in another
// order.
bool IsSameSound(const std::string& a, const std::string& b) {
    constexpr float kMaxRoundingError = 0x1p-24f;
    if (a.size() != b.size()) return false;
    for (size_t offset = 0; offset + sizeof(float) <= a.size(); offset += sizeof(float)) {
        float sampleA, sampleB;
        std::memcpy(&sampleA, &a[offset], sizeof(sampleA));
        std::memcpy(&sampleB, &b[offset], sizeof(sampleB));
        if (std::memcmp(&sampleA, &sampleB, sizeof(sampleA)) != 0 &&
            !(std::abs(sampleA - sampleB) <= kMaxRoundingError))
            return false;
    }
    return true;
}

bool HasSameValue(const Fact& fact, const std::string& otherValue) {
    return fact.value == otherValue ||
           (fact.name.starts_with("sound") && IsSameSound(fact.value, otherValue));
}

std::string DescribeValue(const std::string& value) {
    const bool isText = std::ranges::none_of(value, [](unsigned char c) { return c < ' '; });
    return isText && value.size() < 200 ? "\"" + value + "\"" : fmt::format("{} bytes", value.size());
}

// Returns the first difference and how many there are. Empty = none. `otherRun` has the results of the other
// version, `thisRun` those of this one.
std::string FirstDifference(const fs::path& otherRun, const fs::path& thisRun) {
    const Facts otherFacts = FactsOf(otherRun), thisFacts = FactsOf(thisRun);
    std::map<std::string, const std::string*> otherValues;
    for (const Fact& fact : otherFacts) otherValues[fact.name] = &fact.value;
    std::string firstDifference;
    int differenceCount = 0;
    for (const Fact& fact : thisFacts) {
        auto otherValue = otherValues.find(fact.name);
        const bool isInBoth = otherValue != otherValues.end();
        const std::string otherText = isInBoth ? DescribeValue(*otherValue->second) : "nothing";
        const bool isDifferent = !isInBoth || !HasSameValue(fact, *otherValue->second);
        if (isInBoth) otherValues.erase(otherValue);
        if (isDifferent && ++differenceCount == 1)
            firstDifference = fmt::format("{}: {} in the other version, {} in this one", fact.name, otherText,
                                          DescribeValue(fact.value));
    }
    if (firstDifference.empty() && !otherValues.empty())
        firstDifference =
            fmt::format("{}: {} in the other version, nothing in this one", otherValues.begin()->first,
                        DescribeValue(*otherValues.begin()->second));
    differenceCount += static_cast<int>(otherValues.size());
    return differenceCount ? fmt::format("{} ({} differences)", firstDifference, differenceCount) : "";
}

} // namespace

int main(int count, char** arguments) try {
    if (count != 3) throw std::runtime_error("tools/same calls this with two folders");
    int differentRunCount = 0, runCount = 0;
    for (const auto& runFolder : fs::directory_iterator(arguments[1])) {
        const std::string seed = runFolder.path().filename().string();
        const std::string difference = FirstDifference(runFolder.path(), fs::path(arguments[2]) / seed);
        ++runCount;
        differentRunCount += !difference.empty();
        std::printf("seed %s: %s\n", seed.c_str(), difference.empty() ? "the same" : difference.c_str());
    }
    if (runCount == 0) throw std::runtime_error("nothing was played");
    return differentRunCount ? 1 : 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 2;
}
