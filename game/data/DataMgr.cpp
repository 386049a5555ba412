#include "game/data/DataMgr.h"

#include <filesystem>

#include <nlohmann/json.hpp>

#include "engine/assets/Assets.h"
#include "engine/base/Files.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/reflect/Json.h"
#include "engine/services/Application.h"
#include "engine/services/Preferences.h"
#include "engine/services/Settings.h"
#include "game/core/ConstKey.h"
#include "game/core/Util.h"
#include "game/data/CloudArchive.h"
#include "game/data/config/ConfigTables.h"
#include "game/data/generated/Tables.h"
#include "game/data/player/PlayerTables.h"

namespace game {

namespace fs = std::filesystem;

namespace {

constexpr const char* kConfigFile = "Config_lock202.db";
constexpr const char* kPlayerFile = "Data_lock146.db";
constexpr const char* kLegacyPlayerFile = "Data_lock.db";        // of the first versions, without a password
constexpr const char* kBesides[] = {"-journal", "-wal", "-shm"}; // what SQLite keeps beside a database

std::string InDataFolder(const std::string& file) {
    return Application::DataFolder() + "/" + file;
}
std::string Password() {
    return Settings::Text("database.password");
}

// Configuration files of other versions.
void RemoveOldConfigurations() {
    for (const auto& entry : fs::directory_iterator(Application::DataFolder()))
        if (std::string name = entry.path().filename();
            name.starts_with("Config") && !name.ends_with(kConfigFile))
            fs::remove(entry.path());
}

// A file that is there already stays, unless the settings ask for the packaged one at every start.
void CopyFromPackage(const std::string& file) {
    bool refresh = Settings::Has("database.refresh") && Settings::Text("database.refresh") == "true";
    if (fs::exists(InDataFolder(file)) && !refresh) return;
    GameDebug::Log("准备拷贝数据库", file, InDataFolder(file));
    std::optional<std::string> bytes = ReadFile(Application::PackagedFolder() + "/" + file);
    if (!bytes || bytes->empty())
        throw std::runtime_error(file + " is missing in " + Application::PackagedFolder());
    if (!WriteFile(InDataFolder(file), *bytes)) throw std::runtime_error(file + " can't be copied");
}

std::unique_ptr<Database> OpenConfiguration() {
    CopyFromPackage(kConfigFile);
    try {
        return std::make_unique<Database>(InDataFolder(kConfigFile), Password(), Database::Mode::Read);
    } catch (const DatabaseError& error) {
        if (!error.unreadable) throw;
        Log::Error(std::string(error.what()) + "; taking the one from the package");
        fs::remove(InDataFolder(kConfigFile));
        CopyFromPackage(kConfigFile);
        return std::make_unique<Database>(InDataFolder(kConfigFile), Password(), Database::Mode::Read);
    }
}

void RemoveDatabase(const std::string& path) {
    fs::remove(path);
    for (const char* beside : kBesides) fs::remove(path + beside);
}

void PutAside(const std::string& path) {
    std::string aside;
    for (int n = 1; aside.empty() || fs::exists(aside); ++n) aside = path + ".unreadable" + std::to_string(n);
    fs::rename(path, aside);
    for (const char* beside : kBesides)
        if (fs::exists(path + beside)) fs::rename(path + beside, aside + beside);
    Log::Error("the player's file " + path + " can't be read; it is kept as " + aside +
               ", and a new one begins");
}

Json ReadGeneratedTable(const std::string& file) {
    auto asset = Assets::Load<TextAsset>("Assets/HotRes/GenerateDatas/json/" + file);
    return Config::ParseTable(file, asset ? asset->text : "");
}

std::unordered_map<std::string, std::string> ReadTaskDescriptions() {
    auto asset = Assets::LoadBuiltIn<TextAsset>("Config/TaskData");
    if (!asset) return {};
    return ParseJson(asset->text).get<std::unordered_map<std::string, std::string>>();
}

} // namespace

DataMgr::DataMgr()
    : playerFile_(fs::exists(InDataFolder(kLegacyPlayerFile)) ? kLegacyPlayerFile : kPlayerFile) {}
DataMgr::~DataMgr() = default;

// ---- Start ----

AsyncLoadProcess DataMgr::Init(AsyncLoadProcess process) {
    process.Reset();
    bool open = Guarded("opening the databases", nullptr, [this] {
        taskDescriptions_ = ReadTaskDescriptions();
        OpenConfigTables();
        try {
            OpenPlayerTables();
        } catch (const DatabaseError& error) {
            if (!error.unreadable) throw;
            Log::Error(error.what());
            player_ = nullptr;
            PutAside(InDataFolder(playerFile_));
            OpenPlayerTables();
        }
        LevelTables = std::make_unique<Config::Tables>(ReadGeneratedTable);
    });
    if (!open) return process;
    process.SetComplete();
    if (GetSqlService<PlayerProgressData>().GetTableLength() <= 1) JudgeTable();
    return process;
}

void DataMgr::OpenConfigTables() {
    RemoveOldConfigurations();
    config_ = OpenConfiguration();
    GameDebug::Log("数据库链接结束1");
    ConfigTables::ForEach([this]<class T>() {
        services_[typeid(T)] =
            std::make_unique<SqlService<T>>(*config_, [this](const std::string&) { return config_.get(); });
    });
}

std::unique_ptr<Database> DataMgr::OpenPlayerFile(const std::string& suffix) const {
    return std::make_unique<Database>(InDataFolder(playerFile_) + suffix,
                                      playerFile_ == kLegacyPlayerFile ? "" : Password(),
                                      Database::Mode::Write);
}

void DataMgr::OpenPlayerTables() {
    if (!player_) player_ = OpenPlayerFile();
    player_->Transaction([this] {
        PlayerTables::ForEach([this]<class T>() {
            services_[typeid(T)] = std::make_unique<SqlService<T>>(
                *player_, [this](const std::string& table) { return PlayerForWriting(table); });
        });
    });
}

// A profile that hasn't got beyond its first mission gets back the default rows of tables that were emptied.
void DataMgr::JudgeTable() {
    PlayerTables::ForEach([this]<class T>() {
        if (auto& service = GetSqlService<T>(); service.GetTableLength() == 0) service.InsertDefaults();
    });
}

Database* DataMgr::PlayerForWriting(const std::string& table) {
    if (!player_) Log::Error("a change of " + table + " is lost: the player's file is closed");
    if (!restored_) return player_.get();
    Log::Info("a change of " + table + " isn't written: a restored profile waits for the next start");
    return nullptr;
}

// ---- Cloud archive ----

std::string DataMgr::PlayerSql2Json() {
    DataMgr& data = Instance();
    if (data.services_.empty() || !data.player_) return {};
    data.GetSqlService<PlayerData>().Update(nullptr, "UserVersion", Util::VersionToInt());
    return CloudArchive::Write(*data.player_);
}

bool DataMgr::HasPlayerFile() {
    return fs::exists(InDataFolder(Instance().playerFile_));
}

bool DataMgr::Json2PlayerSql(const std::string& json, bool) {
    return Instance().Restore(json);
}

bool DataMgr::Restore(const std::string& json) {
    const std::string path = InDataFolder(playerFile_);
    GameDebug::Log("文件存储到本地数据库: " + path);

    const bool wasOpen = player_ != nullptr;
    std::unique_ptr<const CloudArchive> archive;
    bool replaced = Guarded("restoring the player's data from an archive", nullptr, [&] {
        archive = std::make_unique<const CloudArchive>(json);
        RemoveDatabase(path + ".restored"); // of a run that was killed
        archive->Store(*OpenPlayerFile(".restored"));

        // Closing the old file takes in what stands beside it, which must not meet the new one.
        if (!player_ && fs::exists(path)) {
            try {
                player_ = OpenPlayerFile();
            } catch (const DatabaseError&) {
                PutAside(path);
            }
        }
        player_ = nullptr;
        for (const char* beside : kBesides) fs::remove(path + beside);
        fs::rename(path + ".restored", path);
    });
    if (!player_ && (replaced || wasOpen)) player_ = OpenPlayerFile();
    if (!replaced) return false;
    restored_ = !services_.empty();

    if (onRestored && onRestored(json)) return true;
    if (const PlayerData* profile = archive->Profile())
        Preferences().SetText(ConstKey::UpDateDataVersion, profile->UpDateDataVersion);
    return true;
}

// ---- End ----

void DataMgr::DeleteAllData() {
    if (!player_) return;
    player_->Transaction([this] {
        PlayerTables::ForEach([this]<class T>() {
            if constexpr (!std::is_same_v<T, FirstPurchaseStatus> &&
                          !std::is_same_v<T, UnLockHunterGroundRecord>) {
                GetSqlService<T>().DeleteAll();
                if (!restored_) return;
                player_->CreateTable(engine::TypeOf<T>()); // half of them came with the archive
                player_->DeleteAll(engine::TypeOf<T>());
            }
        });
    });
}

void DataMgr::DisposeDB() {
    config_ = nullptr;
    player_ = nullptr;
}

} // namespace game
