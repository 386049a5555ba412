#include "game/data/DataMgr.h"

#include <cstdio>
#include <filesystem>
#include <future>
#include <optional>
#include <stdexcept>

#include <nlohmann/json.hpp>

#include "engine/assets/Assets.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/reflect/Json.h"
#include "engine/services/Settings.h"
#include "game/core/ConstKey.h"
#include "game/core/EventCenter.h"
#include "game/core/Kept.h"
#include "game/core/Util.h"
#include "game/data/CloudArchive.h"
#include "game/data/DataEvents.h"
#include "game/data/DataFiles.h"
#include "game/data/Rows.h"
#include "game/data/config/ConfigTables.h"
#include "game/data/generated/Tables.h"
#include "game/data/player/BalanceTable.h"
#include "game/data/player/PlayerTables.h"
#include "game/resources/updates/ResHotUpdate.h"

namespace game {

namespace {

constexpr const char* kIncompleteSuffix = ".restored"; // suffix of a player's file that isn't complete yet

std::unique_ptr<Database> Open(const std::string& path, const std::string& password, Database::Mode mode) {
    GameDebug::Log("准备链接数据库");
    auto database = std::make_unique<Database>(path, password, mode);
    GameDebug::Log("链接数据库完成");
    return database;
}

Json ReadGeneratedTable(const std::string& file) {
    auto asset = Assets::Load<TextAsset>("Assets/HotRes/GenerateDatas/json/" + file);
    return Config::ParseTable(asset ? asset->text : "");
}

// {"KillAllEnemy": "the language key that describes it", …}
std::unordered_map<std::string, std::string> ReadTaskDescriptions() {
    std::unordered_map<std::string, std::string> descriptions;
    if (auto asset = Assets::LoadBuiltIn<TextAsset>("Config/TaskData"))
        Guarded("reading Config/TaskData", nullptr, [&] { ParseJson(asset->text).get_to(descriptions); });
    return descriptions;
}

} // namespace

DataMgr::DataMgr() {
    for (const char* file : {DataFiles::kConfiguration, DataFiles::kPlayer, DataFiles::kLegacyPlayer})
        DataFiles::MakeRoomFor(DataFiles::PathOf(file));
    playerFile_ = DataFiles::Exists(DataFiles::kLegacyPlayer) ? DataFiles::kLegacyPlayer : DataFiles::kPlayer;
}
DataMgr::~DataMgr() = default;

// ---- Start ----

AsyncLoadProcess DataMgr::Init(AsyncLoadProcess process) {
    process.Reset();
    const bool hasTables = Guarded("reading the game's tables", nullptr, [this] {
        taskDescriptions_ = ReadTaskDescriptions();
        OpenConfigTables();
        LevelTables = std::make_unique<Config::Tables>(ReadGeneratedTable);
    });
    if (!hasTables) ResHotUpdate::RejectLastUpdate(); // the last update may have broken the tables
    if (!hasTables || !Guarded("opening the player's file", nullptr, [this] { OpenPlayerTables(); }))
        return process;
    process.SetComplete();
    JudgeTable();
    return process;
}

void DataMgr::OpenConfigTables() {
    auto open = [&] {
        config_ = Open(DataFiles::PrepareConfiguration(), Settings::Text("database.password"),
                       Database::Mode::Read);
        GameDebug::Log("数据库链接结束1");
        OpenTables<ConfigTables>(*config_);
    };
    DataFiles::RemoveOldConfigurations();
    try {
        open();
    } catch (const DatabaseError& error) {
        Log::Error(std::string(error.what()) + "; using the one from the package");
        config_ = nullptr;
        DataFiles::Remove(DataFiles::PathOf(DataFiles::kConfiguration));
        open();
    }
}

void DataMgr::OpenPlayerTables() {
    auto open = [this] {
        if (!player_) player_ = OpenPlayerFile();
        player_->Transaction([this] {
            OpenTables<PlayerTables>(*player_);
            OpenTables<TableList<Balance>>(*player_);
        });
    };
    auto beginNewFile = [this](bool wasDamaged) {
        if (onPlayerFileMissing) onPlayerFileMissing(wasDamaged);
        restored_ = false; // the player's tables are read later, from the restored file
    };
    DataFiles::CopyFromPackage(playerFile_);
    try {
        if (!DataFiles::Exists(playerFile_)) beginNewFile(false);
        open();
    } catch (const DatabaseError& error) {
        if (!error.unreadable) throw;
        Log::Error(error.what());
        player_ = nullptr;
        const std::string path = DataFiles::PathOf(playerFile_);
        // An empty file may come from a first start that was killed, so nothing was lost.
        const bool wasDamaged = kHasPlayed || !DataFiles::IsEmpty(path);
        DataFiles::PutAside(path);
        beginNewFile(wasDamaged);
        open();
    }
    if (!player_->IsIntact()) RebuildPlayerFile();
}

template <class Tables>
void DataMgr::OpenTables(Database& database) {
    const SqlWriter writer = [this](const ISqlService& table) { return DatabaseFor(table); };
    Tables::ForEach([&]<class T>() { services_[typeid(T)].reset(new SqlService<T>(database, writer)); });
}

std::unique_ptr<Database> DataMgr::OpenPlayerFile() const {
    const std::string path = DataFiles::PathOf(playerFile_);
    if (DataFiles::IsEmpty(path)) throw DatabaseError("database " + path + " is empty", true);
    std::remove((path + "-copy").c_str()); // a copy of the log, made by older versions
    return Open(path, PlayerPassword(), Database::Mode::Write);
}

std::string DataMgr::PlayerPassword() const {
    return playerFile_ == DataFiles::kLegacyPlayer ? "" : Settings::Text("database.password");
}

// Inserts the default rows into empty tables. If the player has got beyond the first mission of the campaign,
// only fills the tables without which the game can't start.
void DataMgr::JudgeTable() {
    const bool isNew = GetSqlService<PlayerProgressData>().GetTableLength() <= 1;
    PlayerTables::ForEach([&]<class T>() {
        constexpr bool needed = std::is_same_v<T, PlayerData> || std::is_same_v<T, PlayerSettingData> ||
                                std::is_same_v<T, HunterPlayerData>;
        if (ISqlService& table = TableOf(typeid(T)); (isNew || needed) && table.GetTableLength() == 0)
            table.InsertDefaults();
    });
}

void DataMgr::ReadList(const std::string& location, const Type& type, void* rows) {
    auto asset = Assets::LoadBuiltIn<TextAsset>(location);
    if (!asset) return;
    for (const std::string& fault : FromJson(asset->text, type, rows)) Log::Error(location + ":" + fault);
}

ISqlService& DataMgr::TableOf(const std::type_info& record) const {
    const auto found = services_.find(record);
    if (found == services_.end())
        throw std::logic_error("no table " + ReadableName(record.name()) + " is open");
    return *found->second;
}

// ---- Connections ----

Database* DataMgr::GetSqlConnection(const std::string& dbName) const {
    if (dbName == DataFiles::kConfiguration) return config_.get();
    return dbName == playerFile_ ? player_.get() : nullptr;
}

void DataMgr::InTransaction(const std::function<void()>& work) {
    if (!player_) return work(); // each change logs that it is lost
    player_->Transaction(work);
}

bool DataMgr::CanSave() {
    return player_ && !restored_ && player_->CanSave();
}

void DataMgr::FlushToDisk() {
    if (!player_ || restored_) throw std::runtime_error("the player's file no longer accepts changes");
    player_->FlushToDisk();
}

Database* DataMgr::DatabaseFor(const ISqlService& table) const {
    Database* database = GetSqlConnection(table.DbName());
    EventCenter::Dispatch(ConstKey::Event_RowsChanged);
    if (!database) {
        Log::Error("a change of " + table.tableName() + " is lost: " + table.DbName() + " is closed");
    } else if (restored_ && database == player_.get()) {
        Log::Info("a change of " + table.tableName() +
                  " isn't written: the restored profile is loaded at the next start");
        return nullptr;
    }
    return database;
}

// ---- Cloud archive ----

bool DataMgr::HasPlayerFile() {
    return DataFiles::Exists(Instance().playerFile_);
}

std::string DataMgr::PlayerSql2Json() {
    DataMgr& data = Instance();
    if (data.services_.empty() || !data.player_) return {};
    data.GetSqlService<PlayerData>().Update(nullptr, "UserVersion", Util::VersionToInt());
    data.lastArchive_ = CloudArchive::Write(*data.player_);
    GameDebug::Log(data.lastArchive_);
    return data.lastArchive_;
}

std::function<std::string()> DataMgr::PlayerSql2JsonTask(const std::string& UpDateDataVersion) {
    const DataMgr& data = Instance();
    auto write = [UpDateDataVersion](Database& player) {
        // Keeps the file's `UserVersion`: after an update on a full disk, the file still has the older
        // version's rows, which have to be converted when the archive is restored.
        return CloudArchive::Write(player,
                                   [&](PlayerData& row) { row.UpDateDataVersion = UpDateDataVersion; });
    };
    // Another thread couldn't open a locked file, so the archive is created now. If that fails, the returned
    // function throws.
    if (data.player_ && data.player_->IsExclusive()) {
        std::packaged_task<std::string()> now([&] { return write(*data.player_); });
        now();
        return [text = now.get_future().share()] { return text.get(); };
    }
    return [path = DataFiles::PathOf(data.playerFile_), password = data.PlayerPassword(), write] {
        Database player(path, password, Database::Mode::Read);
        player.Run("begin"); // reads all tables in the same state
        return write(player);
    };
}

bool DataMgr::Json2PlayerSql(const std::string& json, bool) {
    return Instance().Restore(json);
}

// Returns the purchases of the current profile that are missing in `next`, the profile that replaces it.
// Skips those that are in the cloud save of another account, where they aren't lost.
static std::vector<Database::KeptRow> PurchasesMissingIn(const CloudArchive& next) {
    const auto known = next.Rows<DeliveredOrder>();
    std::vector<Database::KeptRow> due;
    for (const auto& row : Table<DeliveredOrder>().tableList()) {
        const bool isKnown = std::ranges::find(known, row->OrderID, &DeliveredOrder::OrderID) != known.end();
        const bool isInOtherSave = !row->Account.empty() && row->Account != kServerUser.Get();
        if (isKnown || isInOtherSave || row->Product.empty()) continue;
        auto copy = std::make_shared<DeliveredOrder>(*row);
        copy->Account = {};
        copy->isDue = true;
        due.push_back(copy);
    }
    return due;
}

bool DataMgr::Restore(const std::string& json) {
    GameDebug::Log("文件存储到本地数据库: " + DataFiles::PathOf(playerFile_));
    std::optional<CloudArchive> archive;
    const bool isReplaced = ReplacePlayerFile([&](Database& file) {
        archive.emplace(json);
        archive->Store(file);
        if (!player_) return;
        file.CreateTable(TypeOf<DeliveredOrder>());
        file.Insert(TypeOf<DeliveredOrder>(), PurchasesMissingIn(*archive));
        // Saves the latest changes to the old file, in case it can't be replaced. Not if it is damaged: an
        // error here would keep it from being replaced.
        if (player_->IsIntact()) player_->FlushToDisk();
    });
    if (!isReplaced) return false;
    restored_ = !services_.empty();

    if (onRestored && onRestored(json)) return true;
    if (auto players = archive->Rows<PlayerData>(); !players.empty())
        kSavedStamp = players.front()->UpDateDataVersion;
    return true;
}

// Copies all rows to a new file. Needed when a page is damaged that reading doesn't touch: later writes could
// fail.
void DataMgr::RebuildPlayerFile() {
    const std::string path = DataFiles::PathOf(playerFile_);
    std::error_code none; // ignored: some file systems have no hard links
    std::filesystem::create_hard_link(path, path + ".damaged", none);
    const bool isRenewed = ReplacePlayerFile([this](Database& file) {
        auto copy = [&]<class T>() {
            file.CreateTable(TypeOf<T>());
            file.Insert(TypeOf<T>(), player_->ReadAll(TypeOf<T>()), true);
        };
        file.Transaction([&] {
            PlayerTables::ForEach(copy);
            if (HasTable(*player_, TypeOf<Balance>())) copy.template operator()<Balance>();
        });
    });
    Log::Error(path + " is damaged" + (isRenewed ? "; its rows were copied to a new file" : ""));
    if (!player_) player_ = OpenPlayerFile(); // throws if it still can't be opened
}

// Calls `fill` to write a new file for the player, then replaces the old file with it. If that fails, logs
// it, returns false and leaves the old file as it was.
bool DataMgr::ReplacePlayerFile(const std::function<void(Database&)>& fill) {
    const bool wasOpen = player_ != nullptr;
    const std::string path = DataFiles::PathOf(playerFile_), next = path + kIncompleteSuffix;
    const bool isReplaced = Guarded("replacing the player's file", nullptr, [&] {
        DataFiles::Remove(next); // left by a run that was killed
        fill(*Open(next, PlayerPassword(), Database::Mode::Build));
        ClosePlayerFile();
        DataFiles::RemoveLogs(path); // the old log must not be applied to the new file
        std::filesystem::rename(next, path);
    });
    if (!player_ && (isReplaced || wasOpen))
        Guarded("opening the player's file again", nullptr, [this] { player_ = OpenPlayerFile(); });
    if (!isReplaced) DataFiles::Remove(next);
    return isReplaced;
}

// Merges the write-ahead log into the file, including one left by an earlier run.
void DataMgr::ClosePlayerFile() {
    player_ = nullptr;
    if (!DataFiles::Exists(playerFile_)) return;
    const std::string path = DataFiles::PathOf(playerFile_);
    try {
        Open(path, PlayerPassword(), Database::Mode::Build)->Run("pragma journal_mode = delete");
    } catch (const DatabaseError& error) {
        if (!error.unreadable) throw;
        DataFiles::PutAside(path);
    }
}

// ---- End ----

void DataMgr::DeleteAllData() {
    if (!player_) return;
    auto clear = [this] {
        PlayerTables::ForEach([this]<class T>() {
            if (std::is_same_v<T, FirstPurchaseStatus> || std::is_same_v<T, UnLockHunterGroundRecord>) return;
            TableOf(typeid(T)).DeleteAll();
            if (!restored_) return;
            player_->CreateTable(TypeOf<T>()); // the restored file doesn't have all tables
            player_->DeleteAll(TypeOf<T>());
        });
        GetSqlService<Balance>().DeleteAll();
        if (restored_ && HasTable(*player_, TypeOf<Balance>())) player_->DeleteAll(TypeOf<Balance>());
    };
    try {
        player_->Transaction(clear);
        player_->FlushToDisk(); // throws if the disk is full
    } catch (const DatabaseError& error) {
        Log::Error(error.what());
        player_ = nullptr;
        DataFiles::Remove(DataFiles::PathOf(playerFile_)); // files can be deleted even from a full disk
    }
}

void DataMgr::DisposeDB() {
    config_ = nullptr;
    player_ = nullptr;
}

} // namespace game
