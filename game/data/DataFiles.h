// The database files in the player's data folder: how they come there, and where unreadable ones go.
#pragma once

#include <string>

namespace game::DataFiles {

constexpr const char* kConfiguration = "Config_lock202.db";
constexpr const char* kPlayer = "Data_lock146.db";
constexpr const char* kLegacyPlayer = "Data_lock.db"; // of the first versions, without a password

std::string PathOf(const std::string& file);
bool Exists(const std::string& file);

void RemoveOldConfigurations(); // those of other versions

// A file that is there already stays. Nothing comes of one that isn't packaged.
void CopyFromPackage(const std::string& file);
// The same; throws when there is no configuration afterwards. With "database.refresh" in the settings the
// packaged one always wins, so that edited tables are seen at once.
void CopyConfiguration();

// These take a path, and mean a database with all that SQLite keeps beside it.
void Remove(const std::string& path);
void RemoveBesides(const std::string& path); // all but the database itself
void PutAside(const std::string& path);      // under a name of its own, for good; says so in the log

} // namespace game::DataFiles
