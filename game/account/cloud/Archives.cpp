#include "game/account/cloud/Archives.h"

#include <nlohmann/json.hpp>

#include "engine/services/Preferences.h"
#include "game/account/Kept.h"
#include "game/core/Common.h"
#include "game/core/ConstKey.h"
#include "game/core/Kept.h"
#include "game/core/Util.h"
#include "game/data/CloudArchive.h"
#include "game/data/player/ShopTables.h"

namespace game {

namespace {
// Longest text in `kUnconfirmedStamps`, in characters. If it gets longer, the oldest stamps are removed.
constexpr size_t kMaxStampsLength = 400;
} // namespace

Json FirstRow(const std::string& archive, const char* tableName) {
    const Json tables = ParseJson(archive.substr(0, archive.find(CloudArchive::data_split)));
    if (!tables.is_object()) throw std::runtime_error("this isn't a cloud archive");
    if (!tables.contains(tableName)) return {};
    const Json rows = ParseJson(tables[tableName].get<std::string>()).at(tableName);
    return rows.empty() ? Json() : rows.at(0);
}

bool CheckCloudPlayerVersion(const std::string& archive) {
    const Json playerRow = FirstRow(archive, "PlayerData");
    if (!playerRow.is_object() || !playerRow.contains("UserVersion") ||
        !playerRow["UserVersion"].is_number_integer())
        return true;
    const int64_t archiveVersion = playerRow["UserVersion"].get<int64_t>(),
                  gameVersion = Util::VersionToInt();
    return archiveVersion <= gameVersion || std::to_string(archiveVersion) < std::to_string(gameVersion);
}

std::string StampOf(const std::string& archive) {
    const Json playerRow = FirstRow(archive, "PlayerData");
    if (!playerRow.is_object() || !playerRow.contains("UpDateDataVersion")) return {};
    const Json& timeStamp = playerRow["UpDateDataVersion"];
    return timeStamp.is_string() ? timeStamp.get<std::string>() : "";
}

std::set<std::string> OrdersIn(const std::string& archive) {
    std::set<std::string> orders;
    for (const auto& row : CloudArchive(archive).Rows<DeliveredOrder>()) orders.insert(row->OrderID);
    return orders;
}

RoutineHandle OwnStamps::Add(const std::string& timeStamp) {
    std::string stamps = kUnconfirmedStamps.Get() + " " + timeStamp;
    if (stamps.size() > kMaxStampsLength) stamps.erase(0, stamps.find(' ', stamps.size() - kMaxStampsLength));
    kUnconfirmedStamps = stamps;
    return Preferences().FlushInBackground();
}

void OwnStamps::Confirm(const std::string& timeStamp) {
    kCloudSaveTime = timeStamp;
    kUnconfirmedStamps.Forget();
}

void OwnStamps::Forget() {
    kCloudSaveTime.Forget();
    kUnconfirmedStamps.Forget();
    Preferences().Flush();
}

bool OwnStamps::Has(const std::string& timeStamp) {
    return timeStamp == kCloudSaveTime.Get() ||
           (kUnconfirmedStamps.Get() + " ").find(" " + timeStamp + " ") != std::string::npos;
}

} // namespace game
