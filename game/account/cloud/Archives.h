// What the cloud save looks up in an archive, and by which stamp it knows its own.
#pragma once

#include <set>
#include <string>

#include "engine/frame/Routine.h"
#include "engine/reflect/Json.h"

namespace game {

// The first row of a table; null without one. Throws for a text that is no archive.
engine::Json FirstRow(const std::string& archive, const char* table);
// Whether this game can take it: not what a newer one has written. Versions are joined digits, which leave it
// open whether 1100 (1.10.0) is newer than 200 (2.0.0): what is in doubt is taken.
bool CheckCloudPlayerVersion(const std::string& archive);
std::string StampOf(const std::string& archive);            // empty when it has none
std::set<std::string> OrdersIn(const std::string& archive); // of the phone's store, whose goods it has

// An archive is known by the second in which its upload began. The answer to an upload may be lost though the
// server has it, so each stamp is noted before it is sent.
struct OwnStamps {
    static engine::RoutineHandle Note(const std::string& stamp); // it ends when no power cut undoes it
    static void Confirm(const std::string& stamp);               // the server has this one
    static bool Has(const std::string& stamp);                   // what the server has came from here
    static void Forget(); // nothing did; the disk knows it, too, when this returns
};

} // namespace game
