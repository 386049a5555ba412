// Helps the rules for the tables: finds rows, checks the references in cells, and adds faults.
#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "tools/src/authoring/AuthoredTables.h"
#include "tools/src/authoring/Levels.h"

namespace game {

using Ids = std::set<int>;

class TableReview {
  public:
    // `contentFolder` is the path of content/, which has the texts and levels that rows refer to.
    TableReview(const AuthoredTables& tables, const std::string& contentFolder,
                std::vector<TableFault>& faults);

    // ---- Rows ----

    template <class T>
    const std::vector<T>& Rows() const {
        return tables_.Of<T>();
    }
    template <class T>
    Ids IDs() const {
        Ids ids;
        for (const T& row : Rows<T>()) ids.insert(row.ID);
        return ids;
    }
    template <class T>
    const T* Find(int id) const {
        for (const T& row : Rows<T>())
            if (row.ID == id) return &row;
        return nullptr;
    }
    const HunterWeaponUpgrade* UpgradeLevel(int rifleID, int level) const;
    const std::vector<PlannedAnimal>& PlannedAnimals() const { return plannedAnimals_; }

    // ---- Faults ----

    template <class T>
    void AddFault(const T& row, const std::string& message) {
        faults_.push_back({tables_.FileOf<T>(), static_cast<int>(&row - Rows<T>().data()) + 2, message});
    }
    void AddFault(const PlannedAnimal& animal, const std::string& message) {
        faults_.push_back({levelsFile_, animal.line, message});
    }
    template <class T>
    void AddTableFault(const std::string& message) { // a fault of the table as a whole
        faults_.push_back({tables_.FileOf<T>(), 0, message});
    }

    // ---- Cells ----

    // Adds a fault if `id` isn't one of `validIds`. `noun` names these in the message: "rifle".
    template <class Row>
    void CheckReference(const Row& row, const char* column, int id, const Ids& validIds, const char* noun) {
        if (!validIds.contains(id))
            AddFault(row, std::string(column) + ": no " + noun + " " + std::to_string(id));
    }
    template <class Row>
    void CheckText(const Row& row, const char* column, const SqlText& key) {
        if (!textKeys_.contains(key)) AddFault(row, std::string(column) + ": no text \"" + key + "\"");
    }
    // Adds a fault if there is no such picture. `folder` is relative to content/package/.
    template <class Row>
    void CheckPicture(const Row& row, const char* column, const std::string& folder, const SqlText& name) {
        if (!HasPicture(folder + "/" + name))
            AddFault(row, std::string(column) + ": no picture " + folder + "/" + name);
    }

    // Adds a fault if the file is missing. `file` is relative to content/package/; `instructions` say how to
    // make it.
    template <class Row>
    void CheckFile(const Row& row, const std::string& file, const char* instructions) {
        if (!std::filesystem::exists(packageFolder_ + file))
            AddFault(row, "there is no " + packageFolder_ + file + " yet: " + instructions);
    }

    using Entry = std::vector<double>;
    // Returns the entries of a cell such as "120101_0.62|120102_0.38", each with `fieldCount` numbers. "0"
    // and an empty cell have no entries.
    template <class Row>
    std::vector<Entry> ParseEntries(const Row& row, const char* column, const SqlText& text,
                                    size_t fieldCount) {
        std::string fault;
        std::vector<Entry> entries = SplitEntries(text, fieldCount, fault);
        if (!fault.empty()) AddFault(row, std::string(column) + ": " + fault);
        return entries;
    }
    // Returns the numbers of a cell such as "6101_6102".
    template <class Row>
    Ids ParseIDs(const Row& row, const char* column, const SqlText& text, char separator = '_') {
        std::string fault;
        Ids ids = SplitIds(text, separator, fault);
        if (!fault.empty()) AddFault(row, std::string(column) + ": " + fault);
        return ids;
    }

  private:
    static std::vector<Entry> SplitEntries(const std::string& text, size_t fieldCount, std::string& fault);
    static Ids SplitIds(const std::string& text, char separator, std::string& fault);
    bool HasPicture(const std::string& location) const;

    const AuthoredTables& tables_;
    std::vector<TableFault>& faults_;
    const std::string packageFolder_, levelsFile_;
    std::set<std::string, std::less<>> textKeys_;
    const std::vector<PlannedAnimal> plannedAnimals_;
    std::map<std::pair<int, int>, const HunterWeaponUpgrade*> rifleLevels_;
};

std::optional<double> ToNumber(std::string_view text); // nullopt if the text isn't a number
int Percent(float chance);                             // rounded down, as when the game draws from chests

// IDs that the game's code contains: the first rows of every profile, and those of the tutorial's hunt.
constexpr int kFirstRifle = 619901, kSecondRifle = 629901, kFirstBullet = 220101, kFirstChest = 120101;
constexpr int kFirstBow = 130101, kFirstHunt = 10001, kFirstRoute = 1280001;
constexpr int kFirstChapter = 101, kFirstMission = 100101, kFirstTier = 101;

// ---- The rules, each for the tables it names ----

void ReviewTexts(TableReview& review);
void ReviewPictures(TableReview& review);
void ReviewRifles(TableReview& review);
void ReviewMissions(TableReview& review);
void ReviewGrounds(TableReview& review);
void ReviewAnimals(TableReview& review);
void ReviewRivals(TableReview& review);
void ReviewChests(TableReview& review);
void ReviewItems(TableReview& review);
void ReviewShelves(TableReview& review);
void ReviewTasks(TableReview& review);
void ReviewTiers(TableReview& review);
void ReviewFixedRows(TableReview& review);

} // namespace game
