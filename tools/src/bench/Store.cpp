#include "engine/assets/Assets.h"
#include "engine/frame/Runtime.h"
#include "game/data/DataMgr.h"
#include "game/data/player/PlayerTables.h"
#include "tools/src/bench/DataFolder.h"
#include "tools/src/bench/Figure.h"

using namespace game;

namespace {

// A player with 500 rows, on the disk of this machine.
class FullProfile {
  public:
    FullProfile() {
        OpenDatabases();
        if (auto& taskTable = DataManager().GetSqlService<HunterPlayerTaskData>();
            taskTable.GetTableLength() == 0) {
            taskTable.InsertAll(CreateRows<HunterPlayerTaskData>(100));
            DataManager().GetSqlService<HunterPlayerCurrentSeasonData>().InsertAll(
                CreateRows<HunterPlayerCurrentSeasonData>(200));
            DataManager().GetSqlService<HunterPlayerLevelScoreData>().InsertAll(
                CreateRows<HunterPlayerLevelScoreData>(100));
            DataManager().GetSqlService<PlayerUsedCDKeyData>().InsertAll(
                CreateRows<PlayerUsedCDKeyData>(100));
        }
    }
    static DataMgr& DataManager() { return DataMgr::Instance(); }

    void OpenDatabases() {
        runtime_ = nullptr;
        runtime_ = std::make_unique<Runtime>();
        Assets::Open("build/package");
        DataManager().Init({});
    }

  private:
    template <class T>
    static std::vector<std::shared_ptr<T>> CreateRows(int count) {
        std::vector<std::shared_ptr<T>> rows;
        for (int i = 0; i < count; ++i) rows.push_back(std::make_shared<T>());
        return rows;
    }
    const DataFolder folder_;
    std::unique_ptr<Runtime> runtime_;
};

} // namespace

FIGURE("opening both databases and reading all tables", 200) {
    FullProfile profile;
    for (auto _ : state) profile.OpenDatabases();
}

FIGURE("writing one change of the player's data", 1) {
    FullProfile profile;
    auto& hunterTable = FullProfile::DataManager().GetSqlService<HunterPlayerData>();
    for (auto _ : state)
        hunterTable.Update(nullptr, "HunterCurrency", hunterTable.Where()->HunterCurrency + 1);
}

FIGURE("writing the archive of a player with 500 rows", 20) {
    FullProfile profile;
    for (auto _ : state) DataMgr::PlayerSql2Json();
}

FIGURE("restoring the archive of a player with 500 rows", 60) {
    FullProfile profile;
    std::string archive = DataMgr::PlayerSql2Json();
    for (auto _ : state) DataMgr::Json2PlayerSql(archive, true);
}
