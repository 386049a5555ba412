// Owns the player's database, the configuration and the generated tables. All code reads and writes rows
// through `DataMgr::Instance().GetSqlService<PlayerData>()`, or `Table<PlayerData>()` for short (Rows.h). The
// header of a record says what its rows hold.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"
#include "game/data/SqlService.h"
#include "game/data/levels/LevelFiles.h"

namespace game {

namespace Config {
class Tables; // generated/Tables.h
}

class DataMgr : public Singleton<DataMgr> {
  public:
    DataMgr();
    ~DataMgr();

    // Opens both databases and reads all tables. On failure, logs the reason and never completes `process`.
    AsyncLoadProcess Init(AsyncLoadProcess process);

    // Throws before `Init` has run, and for types that aren't tables.
    template <class T>
    SqlService<T>& GetSqlService() {
        return static_cast<SqlService<T>&>(TableOf(typeid(T)));
    }

    // Returns the open database with this file name, or null.
    Database* GetSqlConnection(const std::string& dbName) const;
    void InTransaction(const std::function<void()>& work); // see Rows.h
    bool CanSave();                                        // false if the disk is full, or after a restore
    void FlushToDisk(); // flushes all changes and waits for the disk; throws if it can't

    // The generated tables; null before `Init` has run.
    std::unique_ptr<const Config::Tables> LevelTables;
    // Maps the name of a level's task to the language key of its description.
    const std::unordered_map<std::string, std::string>& TaskDescritionDic() const {
        return taskDescriptions_;
    }

    // ---- Not used by the game ----

    // Reads level files from their former folders (LevelFiles.h).
    std::shared_ptr<const LevelInfo> GetLevelInfo(uint32_t levelID) { return levelFiles_.Get(levelID); }
    void InitLevelData() { levelFiles_.ReadAll(); }

    // Lists of records, read from the built-in texts "Config/…". There is one list for each type.
    template <class T>
    void InitJsonData(const std::string& dataName) {
        auto rows = std::make_shared<std::vector<T>>();
        ReadList("Config/" + dataName, TypeOf<std::vector<T>>(), rows.get());
        jsonRowsByType_[typeid(T)] = rows;
    }
    template <class T>
    std::shared_ptr<const std::vector<T>> GetDataArray(bool autoKill) { // `autoKill` also calls `ClearData`
        auto rows = std::static_pointer_cast<const std::vector<T>>(jsonRowsByType_[typeid(T)]);
        if (autoKill) ClearData<T>();
        return rows;
    }
    template <class T>
    void ClearData() {
        jsonRowsByType_.erase(typeid(T));
    }

    // ---- The cloud archive: the player's tables as one text ----

    static bool HasPlayerFile(); // works before `Init`, too
    // Called by `Init` before it creates a new file for the player, because there was none, or because the
    // old one was damaged and has been put aside. The callback may restore an archive with `Json2PlayerSql`.
    std::function<void(bool wasDamaged)> onPlayerFileMissing;
    // Returns the archive of the player's file; empty if the file isn't open.
    static std::string PlayerSql2Json();
    // Returns a function that creates the archive without blocking the game: call it on another thread, while
    // the file is open here. Writes the upload time `UpDateDataVersion` to the archive, but not to the file.
    static std::function<std::string()> PlayerSql2JsonTask(const std::string& UpDateDataVersion);
    // Returns the archive that `PlayerSql2Json` created last.
    static const std::string& PlayerSql2JsonResult() { return Instance().lastArchive_; }
    // Replaces the player's file with the archive. Works before `Init`. If it is called later, the running
    // game keeps its old rows, saves nothing more and must be restarted. If the archive is damaged or can't
    // be written, logs that, returns false and leaves the old file as it was. `fromServer` has no effect.
    static bool Json2PlayerSql(const std::string& json, bool fromServer);
    // Called after each restore with the archive's text. Returns true if the archive came from the phone's
    // own cloud; the callback then uploads it to the game server.
    std::function<bool(const std::string& json)> onRestored;

    // ---- Ending ----

    // Empties the player's tables, except those that record what may happen only once.
    void DeleteAllData();
    // Closes both databases. Later changes are lost, which is logged.
    void DisposeDB();

  private:
    ISqlService& TableOf(const std::type_info& recordType) const;
    static void ReadList(const std::string& assetPath, const Type& type, void* rows);

    void OpenConfigTables();
    void OpenPlayerTables();
    template <class Tables>
    void OpenTables(Database& database);
    void JudgeTable(); // inserts missing default rows
    // Announces a change of the table. Returns the database to write it to, or null if it can't be written.
    Database* PrepareWrite(const ISqlService& table) const;

    std::unique_ptr<Database> OpenPlayerFile() const;
    std::string PlayerPassword() const;
    bool RestoreProfile(const std::string& json);
    void RebuildPlayerFile();
    bool ReplacePlayerFile(const std::function<void(Database&)>& writeRows);
    void ClosePlayerFile();

    std::unordered_map<std::type_index, std::unique_ptr<ISqlService>> tables_;
    std::unordered_map<std::string, std::string> taskDescriptions_;
    std::unordered_map<std::type_index, std::shared_ptr<void>> jsonRowsByType_;
    LevelFiles levelFiles_;
    std::unique_ptr<Database> configDatabase_, playerDatabase_;
    std::string playerFileName_;
    std::string lastArchive_;
    // The file holds a restored profile, but the rows in memory are still the old ones.
    bool areRowsOutdated_ = false;
};

} // namespace game
