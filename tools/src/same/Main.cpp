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

struct Fact {
    std::string what, value;
};
using Facts = std::vector<Fact>;

std::string Read(const fs::path& file) {
    if (auto bytes = engine::ReadFile(file.string())) return std::move(*bytes);
    throw std::runtime_error(file.string() + " is missing");
}

void AddPictures(const fs::path& run, Facts& facts) {
    std::vector<fs::path> files;
    for (const auto& file : fs::directory_iterator(run / "pictures")) files.push_back(file.path());
    std::ranges::sort(files, {}, [](const fs::path& file) { return fs::last_write_time(file); });
    if (files.empty()) throw std::runtime_error(run.string() + " has no pictures");
    for (const fs::path& file : files) facts.push_back({"picture " + file.stem().string(), Read(file)});
}

void AddSound(const fs::path& run, Facts& facts) {
    const std::string bytes = Read(run / "sound.wav");
    uint32_t second = 0;
    if (bytes.size() > 44) std::memcpy(&second, &bytes[28], sizeof(second));
    if (second == 0) throw std::runtime_error(run.string() + " has no sound");
    for (size_t at = 0, number = 0; at < bytes.size(); at += second, ++number)
        facts.push_back({fmt::format("sound, second {}", number), bytes.substr(at, second)});
}

// Copies an encrypted database into an unencrypted file.
void Decrypt(const std::string& file, const std::string& plain) {
    fs::remove(plain);
    for (const std::string& password : {engine::Settings::Text("database.password"), std::string()}) try {
            game::Database database(file, password, game::Database::Mode::Build);
            database.Run("attach database '" + plain + "' as plain key ''");
            database.Run("select sqlcipher_export('plain')");
            return;
        } catch (const game::DatabaseError&) {
            if (password.empty()) throw;
        }
}

void AddRows(const fs::path& file, const std::string& name, Facts& facts) {
    const std::string plain = file.string() + ".plain";
    Decrypt(file.string(), plain);
    sqlite3* database = nullptr;
    auto each = [&](const std::string& sql, auto&& row) {
        sqlite3_stmt* statement = nullptr;
        if (sqlite3_prepare_v2(database, sql.c_str(), -1, &statement, nullptr) != SQLITE_OK)
            throw std::runtime_error(plain + ": " + sqlite3_errmsg(database));
        while (sqlite3_step(statement) == SQLITE_ROW) row(statement);
        sqlite3_finalize(statement);
    };
    auto text = [](sqlite3_stmt* row, int column) {
        const void* bytes = sqlite3_column_blob(row, column);
        return bytes ? std::string(static_cast<const char*>(bytes),
                                   static_cast<size_t>(sqlite3_column_bytes(row, column)))
                     : "nothing";
    };
    if (sqlite3_open(plain.c_str(), &database) != SQLITE_OK)
        throw std::runtime_error(plain + " can't be read");
    std::vector<std::string> tables;
    each("select name from sqlite_master where type = 'table' order by name",
         [&](sqlite3_stmt* row) { tables.push_back(text(row, 0)); });
    for (const std::string& table : tables) {
        int number = 0;
        facts.push_back({name + ", table " + table, "there"});
        each("select * from \"" + table + "\"", [&](sqlite3_stmt* row) {
            ++number;
            for (int i = 0; i < sqlite3_column_count(row); ++i)
                facts.push_back(
                    {fmt::format("{}, {} row {}: {}", name, table, number, sqlite3_column_name(row, i)),
                     text(row, i)});
        });
    }
    sqlite3_close(database);
    fs::remove(plain);
}

void AddFiles(const fs::path& run, Facts& facts) {
    std::vector<fs::path> files;
    for (const auto& file : fs::recursive_directory_iterator(run / "data"))
        if (file.is_regular_file()) files.push_back(file.path());
    std::ranges::sort(files);
    for (const fs::path& file : files) {
        const std::string name = fs::relative(file, run / "data").string();
        if (name.ends_with("-wal") || name.ends_with("-shm") || name.ends_with(".plain")) continue;
        if (Read(file).empty())
            facts.push_back({name, ""});
        else if (name.ends_with(".db"))
            AddRows(file, name, facts);
        else {
            const std::string text = Read(file);
            int line = 0;
            for (std::string_view each : game::Util::Split(text, '\n'))
                facts.push_back({fmt::format("{}:{}", name, ++line), std::string(each)});
        }
    }
}

Facts FactsOf(const fs::path& run) {
    Facts facts;
    AddPictures(run, facts);
    AddSound(run, facts);
    AddFiles(run, facts);
    return facts;
}

// Ignores rounding differences, which are too small to hear. They come from mixing the same sounds in another
// order.
bool SoundTheSame(const std::string& a, const std::string& b) {
    constexpr float kRounding = 0x1p-24f;
    if (a.size() != b.size()) return false;
    for (size_t at = 0; at + sizeof(float) <= a.size(); at += sizeof(float)) {
        float one, other;
        std::memcpy(&one, &a[at], sizeof(one));
        std::memcpy(&other, &b[at], sizeof(other));
        if (std::memcmp(&one, &other, sizeof(one)) != 0 && !(std::abs(one - other) <= kRounding))
            return false;
    }
    return true;
}

bool Same(const Fact& fact, const std::string& before) {
    return fact.value == before || (fact.what.starts_with("sound") && SoundTheSame(fact.value, before));
}

std::string Shown(const std::string& value) {
    const bool isText = std::ranges::none_of(value, [](unsigned char c) { return c < ' '; });
    return isText && value.size() < 200 ? "\"" + value + "\"" : fmt::format("{} bytes", value.size());
}

// Returns the first difference and how many there are. Empty = none. `there` has the results of the other
// version, `here` those of this one.
std::string Difference(const fs::path& there, const fs::path& here) {
    const Facts old = FactsOf(there), now = FactsOf(here);
    std::map<std::string, const std::string*> values;
    for (const Fact& fact : old) values[fact.what] = &fact.value;
    std::string first;
    int count = 0;
    for (const Fact& fact : now) {
        auto known = values.find(fact.what);
        const bool isKnown = known != values.end();
        const std::string before = isKnown ? Shown(*known->second) : "nothing";
        const bool differs = !isKnown || !Same(fact, *known->second);
        if (isKnown) values.erase(known);
        if (differs && ++count == 1)
            first = fmt::format("{}: {} in the other version, {} in this one", fact.what, before,
                                Shown(fact.value));
    }
    if (first.empty() && !values.empty())
        first = fmt::format("{}: {} in the other version, nothing in this one", values.begin()->first,
                            Shown(*values.begin()->second));
    count += static_cast<int>(values.size());
    return count ? fmt::format("{} ({} differences)", first, count) : "";
}

} // namespace

int main(int count, char** folders) try {
    if (count != 3) throw std::runtime_error("tools/same calls this with two folders");
    int differing = 0, hours = 0;
    for (const auto& hour : fs::directory_iterator(folders[1])) {
        const std::string seed = hour.path().filename().string();
        const std::string difference = Difference(hour.path(), fs::path(folders[2]) / seed);
        ++hours;
        differing += !difference.empty();
        std::printf("seed %s: %s\n", seed.c_str(), difference.empty() ? "the same" : difference.c_str());
    }
    if (hours == 0) throw std::runtime_error("nothing was played");
    return differing ? 1 : 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 2;
}
