// The database files in the player's data folder: how they come there, and where unreadable ones go.
#pragma once

#include <string>

namespace game::DataFiles {

constexpr const char* kConfiguration = "Config_lock202.db";
constexpr const char* kPlayer = "Data_lock146.db";
constexpr const char* kLegacyPlayer = "Data_lock.db"; // of the first versions, without a password

std::string PathOf(const std::string& file);
bool Exists(const std::string& file);
// It is there without a byte in it, as a power cut leaves one. SQLite would begin it anew without a word.
bool IsEmpty(const std::string& path);

// Makes this the data folder, for as long as the process lives. When it can't be, the key of the text that
// says why: another game has it, and two would write over each other's changes, or nothing can be written
// there.
std::string TakeFolder(const std::string& folder);

void RemoveOldConfigurations(); // those of other versions, and nothing else that a player may keep there

// A file that is there already stays. Nothing comes of one that isn't packaged.
void CopyFromPackage(const std::string& file);
// Copies the packaged configuration where there is none, and tells from where it is read: without room for a
// copy from the package. Throws when there is none there either. With "database.refresh" in the settings the
// packaged one always wins, so that edited tables are seen at once.
std::string TakeConfiguration();

// These take a path, and mean a database with all that SQLite keeps beside it.
void Remove(const std::string& path);
void RemoveBesides(const std::string& path); // all but the database itself
void PutAside(const std::string& path);      // under a name of its own, for good; says so in the log
void MakeRoomFor(const std::string& path);   // puts aside what has its name and is no file, such as a folder

// What was damaged and is kept for whoever may mend it, the preferences too. For a player who wants all gone.
void RemovePutAside();

} // namespace game::DataFiles
