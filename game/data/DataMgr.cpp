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

std::unique_ptr<Database> OpenDatabase(const std::string& path, const std::string& password,
                                       Database::Mode mode) {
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
    playerFileName_ =
        DataFiles::Exists(DataFiles::kLegacyPlayer) ? DataFiles::kLegacyPlayer : DataFiles::kPlayer;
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
    auto openTables = [&] {
        configDatabase_ = OpenDatabase(DataFiles::PrepareConfiguration(), Settings::Text("database.password"),
                                       Database::Mode::Read);
        GameDebug::Log("数据库链接结束1");
        OpenTables<ConfigTables>(*configDatabase_);
    };
    DataFiles::RemoveOldConfigurations();
    try {
        openTables();
    } catch (const DatabaseError& error) {
        Log::Error(std::string(error.what()) + "; using the one from the package");
        configDatabase_ = nullptr;
        DataFiles::Remove(DataFiles::PathOf(DataFiles::kConfiguration));
        openTables();
    }
}

void DataMgr::OpenPlayerTables() {
    auto openTables = [this] {
        if (!playerDatabase_) playerDatabase_ = OpenPlayerFile();
        playerDatabase_->Transaction([this] {
            OpenTables<PlayerTables>(*playerDatabase_);
            OpenTables<TableList<Balance>>(*playerDatabase_);
        });
    };
    auto reportMissingFile = [this](bool wasDamaged) {
        if (onPlayerFileMissing) onPlayerFileMissing(wasDamaged);
        areRowsOutdated_ = false; // the player's tables are read later, from the restored file
    };
    DataFiles::CopyFromPackage(playerFileName_);
    try {
        if (!DataFiles::Exists(playerFileName_)) reportMissingFile(false);
        openTables();
    } catch (const DatabaseError& error) {
        if (!error.isUnreadable) throw;
        Log::Error(error.what());
        playerDatabase_ = nullptr;
        const std::string path = DataFiles::PathOf(playerFileName_);
        // An empty file may come from a first start that was killed, so nothing was lost.
        const bool wasDamaged = kHasPlayed || !DataFiles::IsEmpty(path);
        DataFiles::PutAside(path);
        reportMissingFile(wasDamaged);
        openTables();
    }
    if (!playerDatabase_->IsIntact()) RebuildPlayerFile();
}

template <class Tables>
void DataMgr::OpenTables(Database& database) {
    const SqlWriter findDatabase = [this](const ISqlService& table) { return PrepareWrite(table); };
    Tables::ForEach([&]<class T>() { tables_[typeid(T)].reset(new SqlService<T>(database, findDatabase)); });
}

std::unique_ptr<Database> DataMgr::OpenPlayerFile() const {
    const std::string path = DataFiles::PathOf(playerFileName_);
    if (DataFiles::IsEmpty(path)) throw DatabaseError("database " + path + " is empty", true);
    std::remove((path + "-copy").c_str()); // a copy of the log, made by older versions
    return OpenDatabase(path, PlayerPassword(), Database::Mode::Write);
}

std::string DataMgr::PlayerPassword() const {
    return playerFileName_ == DataFiles::kLegacyPlayer ? "" : Settings::Text("database.password");
}

// Inserts the default rows into empty tables. If the player has got beyond the first mission of the campaign,
// only fills the tables without which the game can't start.
void DataMgr::JudgeTable() {
    const bool isNewPlayer = GetSqlService<PlayerProgressData>().GetTableLength() <= 1;
    PlayerTables::ForEach([&]<class T>() {
        constexpr bool isEssential = std::is_same_v<T, PlayerData> || std::is_same_v<T, PlayerSettingData> ||
                                     std::is_same_v<T, HunterPlayerData>;
        if (ISqlService& table = TableOf(typeid(T));
            (isNewPlayer || isEssential) && table.GetTableLength() == 0)
            table.InsertDefaults();
    });
}

void DataMgr::ReadList(const std::string& assetPath, const Type& type, void* rows) {
    auto asset = Assets::LoadBuiltIn<TextAsset>(assetPath);
    if (!asset) return;
    for (const std::string& error : FromJson(asset->text, type, rows)) Log::Error(assetPath + ":" + error);
}

ISqlService& DataMgr::TableOf(const std::type_info& recordType) const {
    const auto found = tables_.find(recordType);
    if (found == tables_.end())
        throw std::logic_error("no table " + ReadableName(recordType.name()) + " is open");
    return *found->second;
}

// ---- Connections ----

Database* DataMgr::GetSqlConnection(const std::string& dbName) const {
    if (dbName == DataFiles::kConfiguration) return configDatabase_.get();
    return dbName == playerFileName_ ? playerDatabase_.get() : nullptr;
}

void DataMgr::InTransaction(const std::function<void()>& work) {
    if (!playerDatabase_) return work(); // each change logs that it is lost
    playerDatabase_->Transaction(work);
}

bool DataMgr::CanSave() {
    return playerDatabase_ && !areRowsOutdated_ && playerDatabase_->CanSave();
}

void DataMgr::FlushToDisk() {
    if (!playerDatabase_ || areRowsOutdated_)
        throw std::runtime_error("the player's file no longer accepts changes");
    playerDatabase_->FlushToDisk();
}

Database* DataMgr::PrepareWrite(const ISqlService& table) const {
    Database* database = GetSqlConnection(table.DbName());
    EventCenter::Dispatch(ConstKey::Event_RowsChanged);
    if (!database) {
        Log::Error("a change of " + table.tableName() + " is lost: " + table.DbName() + " is closed");
    } else if (areRowsOutdated_ && database == playerDatabase_.get()) {
        Log::Info("a change of " + table.tableName() +
                  " isn't written: the restored profile is loaded at the next start");
        return nullptr;
    }
    return database;
}

// ---- Cloud archive ----

bool DataMgr::HasPlayerFile() {
    return DataFiles::Exists(Instance().playerFileName_);
}

std::string DataMgr::PlayerSql2Json() {
    DataMgr& manager = Instance();
    if (manager.tables_.empty() || !manager.playerDatabase_) return {};
    manager.GetSqlService<PlayerData>().Update(nullptr, "UserVersion", Util::VersionToInt());
    manager.lastArchive_ = CloudArchive::Write(*manager.playerDatabase_);
    GameDebug::Log(manager.lastArchive_);
    return manager.lastArchive_;
}

std::function<std::string()> DataMgr::PlayerSql2JsonTask(const std::string& UpDateDataVersion) {
    const DataMgr& manager = Instance();
    auto writeArchive = [UpDateDataVersion](Database& database) {
        // Keeps the file's `UserVersion`: after an update on a full disk, the file still has the older
        // version's rows, which have to be converted when the archive is restored.
        return CloudArchive::Write(database,
                                   [&](PlayerData& player) { player.UpDateDataVersion = UpDateDataVersion; });
    };
    // Another thread couldn't open a locked file, so the archive is created now. If that fails, the returned
    // function throws.
    if (manager.playerDatabase_ && manager.playerDatabase_->IsExclusive()) {
        std::packaged_task<std::string()> archiveTask([&] { return writeArchive(*manager.playerDatabase_); });
        archiveTask();
        return [futureArchive = archiveTask.get_future().share()] { return futureArchive.get(); };
    }
    return [path = DataFiles::PathOf(manager.playerFileName_), password = manager.PlayerPassword(),
            writeArchive] {
        Database database(path, password, Database::Mode::Read);
        database.Run("begin"); // reads all tables in the same state
        return writeArchive(database);
    };
}

bool DataMgr::Json2PlayerSql(const std::string& json, bool) {
    return Instance().RestoreProfile(json);
}

// Returns the purchases of the current profile that are missing in `newProfile`, the profile that replaces
// it. Skips those that are in the cloud save of another account, where they aren't lost.
static std::vector<Database::KeptRow> PurchasesMissingIn(const CloudArchive& newProfile) {
    const auto newProfileOrders = newProfile.Rows<DeliveredOrder>();
    std::vector<Database::KeptRow> dueOrders;
    for (const auto& order : Table<DeliveredOrder>().tableList()) {
        const bool isInNewProfile = std::ranges::find(newProfileOrders, order->OrderID,
                                                      &DeliveredOrder::OrderID) != newProfileOrders.end();
        const bool isInOtherSave = !order->Account.empty() && order->Account != kServerUser.Get();
        if (isInNewProfile || isInOtherSave || order->Product.empty()) continue;
        auto dueOrder = std::make_shared<DeliveredOrder>(*order);
        dueOrder->Account = {};
        dueOrder->isDue = true;
        dueOrders.push_back(dueOrder);
    }
    return dueOrders;
}

bool DataMgr::RestoreProfile(const std::string& json) {
    GameDebug::Log("文件存储到本地数据库: " + DataFiles::PathOf(playerFileName_));
    std::optional<CloudArchive> archive;
    const bool isReplaced = ReplacePlayerFile([&](Database& newDatabase) {
        archive.emplace(json);
        archive->Store(newDatabase);
        if (!playerDatabase_) return;
        newDatabase.CreateTable(TypeOf<DeliveredOrder>());
        newDatabase.Insert(TypeOf<DeliveredOrder>(), PurchasesMissingIn(*archive));
        // Saves the latest changes to the old file, in case it can't be replaced. Not if it is damaged: an
        // error here would keep it from being replaced.
        if (playerDatabase_->IsIntact()) playerDatabase_->FlushToDisk();
    });
    if (!isReplaced) return false;
    areRowsOutdated_ = !tables_.empty();

    if (onRestored && onRestored(json)) return true;
    if (auto playerRows = archive->Rows<PlayerData>(); !playerRows.empty())
        kCloudSaveTime = playerRows.front()->UpDateDataVersion;
    return true;
}

// Copies all rows to a new file. Needed when a page is damaged that reading doesn't touch: later writes could
// fail.
void DataMgr::RebuildPlayerFile() {
    const std::string path = DataFiles::PathOf(playerFileName_);
    std::error_code ignored; // some file systems have no hard links
    std::filesystem::create_hard_link(path, path + ".damaged", ignored);
    const bool isReplaced = ReplacePlayerFile([this](Database& newDatabase) {
        auto copyTable = [&]<class T>() {
            newDatabase.CreateTable(TypeOf<T>());
            newDatabase.Insert(TypeOf<T>(), playerDatabase_->ReadAll(TypeOf<T>()), true);
        };
        newDatabase.Transaction([&] {
            PlayerTables::ForEach(copyTable);
            if (HasTable(*playerDatabase_, TypeOf<Balance>())) copyTable.template operator()<Balance>();
        });
    });
    Log::Error(path + " is damaged" + (isReplaced ? "; its rows were copied to a new file" : ""));
    if (!playerDatabase_) playerDatabase_ = OpenPlayerFile(); // throws if it still can't be opened
}

// Creates a new file for the player, lets `writeRows` fill it, then replaces the old file with it. If that
// fails, logs it, returns false and leaves the old file as it was.
bool DataMgr::ReplacePlayerFile(const std::function<void(Database&)>& writeRows) {
    const bool wasOpen = playerDatabase_ != nullptr;
    const std::string path = DataFiles::PathOf(playerFileName_), newPath = path + kIncompleteSuffix;
    const bool isReplaced = Guarded("replacing the player's file", nullptr, [&] {
        DataFiles::Remove(newPath); // left by a run that was killed
        writeRows(*OpenDatabase(newPath, PlayerPassword(), Database::Mode::Build));
        ClosePlayerFile();
        DataFiles::RemoveLogs(path); // the old log must not be applied to the new file
        std::filesystem::rename(newPath, path);
    });
    if (!playerDatabase_ && (isReplaced || wasOpen))
        Guarded("opening the player's file again", nullptr, [this] { playerDatabase_ = OpenPlayerFile(); });
    if (!isReplaced) DataFiles::Remove(newPath);
    return isReplaced;
}

// Merges the write-ahead log into the file, including one left by an earlier run.
void DataMgr::ClosePlayerFile() {
    playerDatabase_ = nullptr;
    if (!DataFiles::Exists(playerFileName_)) return;
    const std::string path = DataFiles::PathOf(playerFileName_);
    try {
        OpenDatabase(path, PlayerPassword(), Database::Mode::Build)->Run("pragma journal_mode = delete");
    } catch (const DatabaseError& error) {
        if (!error.isUnreadable) throw;
        DataFiles::PutAside(path);
    }
}

// ---- End ----

void DataMgr::DeleteAllData() {
    if (!playerDatabase_) return;
    auto clearTables = [this] {
        PlayerTables::ForEach([this]<class T>() {
            if (std::is_same_v<T, FirstPurchaseStatus> || std::is_same_v<T, UnLockHunterGroundRecord>) return;
            TableOf(typeid(T)).DeleteAll();
            if (!areRowsOutdated_) return;
            playerDatabase_->CreateTable(TypeOf<T>()); // the restored file doesn't have all tables
            playerDatabase_->DeleteAll(TypeOf<T>());
        });
        GetSqlService<Balance>().DeleteAll();
        if (areRowsOutdated_ && HasTable(*playerDatabase_, TypeOf<Balance>()))
            playerDatabase_->DeleteAll(TypeOf<Balance>());
    };
    try {
        playerDatabase_->Transaction(clearTables);
        playerDatabase_->FlushToDisk(); // throws if the disk is full
    } catch (const DatabaseError& error) {
        Log::Error(error.what());
        playerDatabase_ = nullptr;
        DataFiles::Remove(DataFiles::PathOf(playerFileName_)); // files can be deleted even from a full disk
    }
}

void DataMgr::DisposeDB() {
    configDatabase_ = nullptr;
    playerDatabase_ = nullptr;
}

} // namespace game
