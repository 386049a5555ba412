// Reads single values of a cloud archive, and remembers which archives this device has uploaded.
#pragma once

#include <set>
#include <string>

#include "engine/frame/Routine.h"
#include "engine/reflect/Json.h"
#include "game/core/Common.h"

namespace game {

// Returns the first row of a table, or null. Throws if the text isn't an archive.
Json FirstRow(const std::string& archive, const char* tableName);
// Returns false if a newer version of the game wrote the archive, because this version can't read it then.
// Versions are stored without their points, so 1100 can mean 1.10.0 or 11.0.0. In doubt, returns true.
bool CheckCloudPlayerVersion(const std::string& archive);
std::string StampOf(const std::string& archive);            // see `OwnStamps`; empty if there is none
std::set<std::string> OrdersIn(const std::string& archive); // IDs of the store purchases in it

// Remembers which archives this device has uploaded or restored, by their time stamp: the second in which the
// upload began. Stamps are stored before the upload, because the server may save the archive although its
// answer is lost.
struct OwnStamps {
    static RoutineHandle Add(const std::string& timeStamp); // ends when the stamp is on the disk
    static void Confirm(const std::string& timeStamp);      // after the server has saved the archive
    static bool Has(const std::string& timeStamp); // whether this device has uploaded or restored the archive
    static void Forget();                          // forgets all stamps, also on the disk
};

} // namespace game
