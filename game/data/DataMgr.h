// The game's memory: the player's database, the configuration and the generated tables. Everybody reads and
// writes rows through `DataMgr::Instance().GetSqlService<PlayerData>()`; the record's own header says what a
// row holds.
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

    // Opens both databases and reads all tables. On a failure the step stays open and the log says why.
    AsyncLoadProcess Init(AsyncLoadProcess process);

    // Throws before `Init` has run, and for types that are no table.
    template <class T>
    SqlService<T>& GetSqlService() {
        return static_cast<SqlService<T>&>(TableOf(typeid(T)));
    }

    // The open database of this file; none for any other name.
    Database* GetSqlConnection(const std::string& dbName) const;
    void Together(const std::function<void()>& work); // Rows.h tells
    bool TakesChanges(); // false on a full disk, and once another game has taken this one's place
    void BringToDisk();  // waits until a power cut takes nothing back; throws when the file can't be written

    // The generated tables; none before `Init` has run.
    std::unique_ptr<const Config::Tables> LevelTables;
    // The language key that describes a task of a level, by the task's name.
    const std::unordered_map<std::string, std::string>& TaskDescritionDic() const {
        return taskDescriptions_;
    }

    // ---- Of the older campaign ----

    std::shared_ptr<const LevelInfo> GetLevelInfo(uint32_t levelID) { return levels_.Get(levelID); }
    void InitLevelData() { levels_.ReadAll(); }

    // Plain lists of records from the built-in texts "Config/…", one for each type.
    template <class T>
    void InitJsonData(const std::string& dataName) {
        auto rows = std::make_shared<std::vector<T>>();
        ReadList("Config/" + dataName, engine::TypeOf<std::vector<T>>(), rows.get());
        lists_[typeid(T)] = rows;
    }
    template <class T>
    std::shared_ptr<const std::vector<T>> GetDataArray(bool autoKill) { // which forgets it here
        auto rows = std::static_pointer_cast<const std::vector<T>>(lists_[typeid(T)]);
        if (autoKill) ClearData<T>();
        return rows;
    }
    template <class T>
    void ClearData() {
        lists_.erase(typeid(T));
    }

    // ---- The cloud archive: the player's tables as one text ----

    static bool HasPlayerFile(); // also before `Init`
    // Told by `Init` before it begins a new player's file: there is none, or it was damaged and is kept under
    // another name. Whoever has an archive restores it now.
    std::function<void(bool wasDamaged)> onMissing;
    // What the player's file holds now; empty when it isn't open.
    static std::string PlayerSql2Json();
    // The same without holding up the game: call what this returns on another thread, while the file stays
    // open here. That archive bears the stamp; the file doesn't.
    static std::function<std::string()> PlayerSql2JsonBeside(const std::string& UpDateDataVersion);
    static const std::string& PlayerSql2JsonResult() { return Instance().lastArchive_; } // the last one made
    // Puts the archive in the place of the player's file. Works before `Init`; afterwards the running game
    // goes on with the rows it knows, writes nothing more, and must be started again. False, with a log line,
    // when the archive is damaged or can't be written: the old file then stays as it was.
    static bool Json2PlayerSql(const std::string& json, bool fromServer);
    // Asked after each restore with the archive's text. Whoever restored it from the phone's own cloud
    // answers true and uploads it to the game server.
    std::function<bool(const std::string& json)> onRestored;

    // ---- Ending ----

    // Empties the player's tables, except the records of what may happen only once.
    void DeleteAllData();
    // Closes both files. Later changes are refused with a log line.
    void DisposeDB();

  private:
    ISqlService& TableOf(const std::type_info& record) const;
    static void ReadList(const std::string& location, const engine::Type& type, void* rows);

    void OpenConfigTables();
    void OpenPlayerTables();
    template <class Tables>
    void OpenTables(Database& database);
    void JudgeTable();
    Database* ForWriting(const ISqlService& table) const;

    std::unique_ptr<Database> OpenPlayerFile() const;
    std::string PlayerPassword() const;
    bool Restore(const std::string& json);
    void RenewPlayerFile();
    bool ReplacePlayerFile(const std::function<void(Database&)>& fill);
    void ClosePlayerFile();

    std::unordered_map<std::type_index, std::unique_ptr<ISqlService>> services_;
    std::unordered_map<std::string, std::string> taskDescriptions_;
    std::unordered_map<std::type_index, std::shared_ptr<void>> lists_;
    LevelFiles levels_;
    std::unique_ptr<Database> config_, player_;
    std::string playerFile_;
    std::string lastArchive_;
    bool restored_ = false; // the file holds another profile than the tables here
};

} // namespace game
