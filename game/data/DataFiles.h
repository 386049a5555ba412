// The database files in the player's data folder: copies them from the package and sets unreadable ones
// aside.
#pragma once

#include <string>

namespace game::DataFiles {

constexpr const char* kConfiguration = "Config_lock202.db";
constexpr const char* kPlayer = "Data_lock146.db";
constexpr const char* kLegacyPlayer = "Data_lock.db"; // of the first versions; not encrypted

std::string PathOf(const std::string& fileName);
bool Exists(const std::string& fileName);
// Returns whether the file exists but is empty, which can happen in a power cut. SQLite would take it for a
// new database without an error.
bool IsEmpty(const std::string& path);

// Makes this the data folder and locks it until the process ends. Returns an empty string, or the key of an
// error text if the folder can't be written to or another instance of the game uses it. Two instances would
// overwrite each other's changes.
std::string ClaimFolder(const std::string& folder);

void RemoveOldConfigurations(); // of other versions; leaves all other files alone

// Does nothing if the file already exists or the package doesn't contain it.
void CopyFromPackage(const std::string& fileName);
// Copies the configuration database from the package if there is no copy yet or an update has brought a new
// one. Returns the path to read it from: the copy or, if the disk is full, the package. Throws if a copy is
// needed, but the package doesn't contain the database.
// If the setting "database.refresh" is "true", replaces the copy whenever the packaged database differs, so
// that edited tables take effect at once.
std::string PrepareConfiguration();

// These take the path of a database and include the files that SQLite keeps next to it, such as its log.
void Remove(const std::string& path);
void RemoveLogs(const std::string& path);  // only the files next to the database
void PutAside(const std::string& path);    // renames it and logs its new name
void MakeRoomFor(const std::string& path); // puts aside anything there that isn't a regular file

// Deletes the damaged databases and preferences that were put aside. For a player who deletes their account.
void RemoveDamagedFiles();

} // namespace game::DataFiles
