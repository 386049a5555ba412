// Reads single values of a cloud archive, and remembers which archives this device has uploaded.
#pragma once

#include <set>
#include <string>

#include "engine/frame/Routine.h"
#include "engine/reflect/Json.h"
#include "game/core/Common.h"

namespace game {

// Returns the first row of a table, or null. Throws if the text isn't an archive.
Json FirstRow(const std::string& archive, const char* table);
// Returns whether this version of the game can read the archive. Returns false if a newer version wrote it.
// Versions are stored as joined digits, so 1100 (1.10.0) may or may not be newer than 200 (2.0.0). In doubt,
// returns true.
bool CheckCloudPlayerVersion(const std::string& archive);
std::string StampOf(const std::string& archive);            // empty if the archive has none
std::set<std::string> OrdersIn(const std::string& archive); // IDs of the store purchases in it

// Remembers the archives that this device has uploaded, by their stamp: the second in which the upload began.
// Stamps are stored before the upload, because the server may save the archive although its answer is lost.
struct OwnStamps {
    static RoutineHandle Note(const std::string& stamp); // ends when it is on the disk
    static void Confirm(const std::string& stamp);       // when the server has saved it
    static bool Has(const std::string& stamp);           // whether this device uploaded the archive
    static void Forget(); // forgets all stamps; waits until that is on the disk
};

} // namespace game
