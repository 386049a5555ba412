#include "game/data/authoring/CheckTables.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <map>
#include <optional>
#include <set>

#include <fmt/format.h>

#include "game/core/Util.h"
#include "game/data/authoring/Csv.h"
#include "game/data/generated/Tables.h"

namespace game {

namespace {

using Ids = std::set<int>;
using Entry = std::vector<double>; // "120101_0.62"

constexpr int kFirstRifle = 619901, kSecondRifle = 629901, kFirstBullet = 220101, kFirstChest = 120101;
constexpr int kFirstHunt = 10001, kFirstRoute = 1280001;

std::optional<double> Number(std::string_view text) {
    double number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (text.empty() || error != std::errc() || end != text.data() + text.size()) return {};
    return number;
}

// A chance as the game draws it: a whole number out of 100.
int Percent(float chance) {
    return static_cast<int>(chance * 100.0f);
}

// An animal of a hunt, as content/levels plans it.
struct Planned {
    int line, mission, node, prey, model, route, metres;
};

class Check {
  public:
    Check(const AuthoredTables& tables, const Config::Tables& generated, const std::string& content,
          std::vector<TableFault>& faults)
        : tables_(tables), generated_(generated), content_(content), faults_(faults) {
        for (const auto& row : Csv::Read(content + "/texts/texts.csv").rows) texts_.insert(row[0]);
        Csv levels = Csv::Read(content + "/levels/levels.csv");
        auto cell = [&](const std::vector<std::string>& row, const char* column) {
            auto found = std::find(levels.columns.begin(), levels.columns.end(), column);
            if (found == levels.columns.end())
                throw std::runtime_error(fmt::format("levels.csv has no column {}", column));
            return Util::ToInt(row[static_cast<size_t>(found - levels.columns.begin())]);
        };
        for (const auto& row : levels.rows)
            plan_.push_back({static_cast<int>(plan_.size()) + 2, cell(row, "mission"), cell(row, "node"),
                             cell(row, "prey"), cell(row, "model"), cell(row, "route"), cell(row, "metres")});
        for (const auto& level : All<HunterWeaponUpgrade>()) levels_[{level.weaponId, level.level}] = &level;
    }

    void Texts();
    void Rifles();
    void Missions();
    void Grounds();
    void Animals();
    void Chests();
    void Goods();
    void Shelves();
    void Tasks();
    void Tiers();
    void FixedRows();

  private:
    template <class T>
    const std::vector<T>& All() const {
        return tables_.Of<T>();
    }
    template <class T>
    Ids Keys() const {
        Ids keys;
        for (const T& row : All<T>()) keys.insert(row.ID);
        return keys;
    }
    template <class T>
    const T* Find(int id) const {
        for (const T& row : All<T>())
            if (row.ID == id) return &row;
        return nullptr;
    }

    template <class T>
    void Fault(const T& row, std::string what) {
        faults_.push_back(
            {tables_.FileOf<T>(), static_cast<int>(&row - All<T>().data()) + 2, std::move(what)});
    }
    void Fault(const Planned& row, std::string what) {
        faults_.push_back({content_ + "/levels/levels.csv", row.line, std::move(what)});
    }
    template <class T>
    void Missing(std::string what) {
        faults_.push_back({tables_.FileOf<T>(), 0, std::move(what)});
    }

    template <class Row, class Known>
    void Refer(const Row& row, const char* column, double id, const Known& known, const char* what) {
        if (!known.contains(static_cast<int>(id))) Fault(row, fmt::format("{}: no {} {}", column, what, id));
    }
    template <class Row>
    void Text(const Row& row, const char* column, const SqlText& key) {
        if (!texts_.contains(key)) Fault(row, fmt::format("{}: no text \"{}\"", column, key));
    }
    // The entries of "120101_0.62|120102_0.38". "0" and an empty text have none.
    template <class Row>
    std::vector<Entry> Entries(const Row& row, const char* column, const SqlText& text, size_t fields) {
        std::vector<Entry> entries;
        if (text.empty() || text == "0") return entries;
        for (std::string_view part : Util::Split(text, '|')) {
            Entry entry;
            for (std::string_view field : Util::Split(part, '_'))
                if (auto number = Number(field)) entry.push_back(*number);
            if (entry.size() != fields ||
                std::count(part.begin(), part.end(), '_') + 1 != static_cast<long>(fields))
                Fault(row, fmt::format("{}: \"{}\" is not {} numbers", column, part, fields));
            else
                entries.push_back(entry);
        }
        return entries;
    }
    // "6101_6102"
    template <class Row>
    std::vector<int> List(const Row& row, const char* column, const SqlText& text, char separator = '_') {
        std::vector<int> ids;
        if (text.empty()) return ids;
        for (std::string_view part : Util::Split(text, separator))
            if (auto number = Number(part))
                ids.push_back(static_cast<int>(*number));
            else
                Fault(row, fmt::format("{}: \"{}\" is no number", column, part));
        return ids;
    }

    const AuthoredTables& tables_;
    const Config::Tables& generated_;
    const std::string content_;
    std::vector<TableFault>& faults_;
    std::set<std::string, std::less<>> texts_;
    std::vector<Planned> plan_;
    std::map<std::pair<int, int>, const HunterWeaponUpgrade*> levels_;
};

void Check::Texts() {
    for (const auto& row : All<WeaponData>()) {
        Text(row, "name", row.name);
        if (!row.des.empty()) Text(row, "des", row.des);
    }
    for (const auto& row : All<HuntingPrey>()) Text(row, "Name", row.Name);
    for (const auto& row : All<MissionData>()) Text(row, "missionName", row.missionName);
    for (const auto& row : All<HuntingGround>()) {
        Text(row, "Name", row.Name);
        Text(row, "GroundName", row.GroundName);
    }
    for (const auto& row : All<ChapterData>()) Text(row, "name", row.name);
    for (const auto& row : All<HunterBullet>()) Text(row, "BulletName", row.BulletName);
    for (const auto& row : All<HuntingChest>()) Text(row, "name", row.name);
    for (const auto& row : All<HunterRank>()) Text(row, "name", row.name);
    for (const auto& row : All<HunterTask>()) {
        Text(row, "TaskName", row.TaskName);
        Text(row, "TaskDes", row.TaskDes);
    }
    for (const auto& row : All<PurchaseItemData>()) Text(row, "nameIndex", row.nameIndex);
    for (const auto& row : All<HunterShop>()) Text(row, "nameIndex", row.nameIndex);
    for (const auto& row : All<KillWayData>()) Text(row, "name", row.name);
}

void Check::Rifles() {
    Ids rifles = Keys<HunterWeaponData>();
    for (int id : {kFirstRifle, kSecondRifle})
        if (!rifles.contains(id)) Missing<HunterWeaponData>(fmt::format("no starting rifle {}", id));
    for (const auto& level : All<HunterWeaponUpgrade>())
        Refer(level, "weaponId", level.weaponId, rifles, "rifle");

    for (const auto& rifle : All<HunterWeaponData>()) {
        const WeaponData* weapon = Find<WeaponData>(rifle.ID);
        if (!weapon || weapon->type != 6) {
            Fault(rifle, fmt::format("no WeaponData row {} of type 6", rifle.ID));
            continue;
        }
        if (weapon->icon != weapon->name)
            Fault(*weapon, "icon and name differ: the chest summary looks for the picture under the name");
        if (weapon->unlock_chapter != rifle.unlock_chapter)
            Fault(rifle, "unlock_chapter differs from WeaponData");

        std::vector<const HunterWeaponUpgrade*> levels;
        for (int n = 0; levels_.contains({rifle.ID, n}); ++n) levels.push_back(levels_[{rifle.ID, n}]);
        if (static_cast<int>(levels.size()) != rifle.maxLevel + 1 || rifle.maxLevel < 1) {
            Fault(rifle, fmt::format("levels are not 0 to {}", rifle.maxLevel));
            continue;
        }
        if (levels[0]->debris != levels[1]->debris || levels[0]->debris < 1)
            Fault(*levels[0], "debris of level 0 is not what unlocks level 1");
        for (size_t n = 0; n < levels.size(); ++n) {
            const auto& level = *levels[n];
            const HunterWeaponUpgrade* next = n + 1 < levels.size() ? levels[n + 1] : nullptr;
            if (level.nextDebris != (next ? next->debris : 0))
                Fault(level, "nextDebris is not the debris of the next level");
            if (next && n > 0 && (next->power <= level.power || next->damage < level.damage))
                Fault(*next, "weaker than the level before");
            if (level.weaponFOV <= 0 || level.speed <= 0) Fault(level, "weaponFOV and speed must be above 0");
            if (static_cast<float>(level.openTime) != rifle.openTime ||
                static_cast<float>(level.bulletTime) != rifle.bulletTime)
                Fault(level, "shows another openTime or bulletTime than the rifle has");
            if (static_cast<float>(level.damage) > weapon->max_damage ||
                static_cast<float>(level.zoom) > weapon->max_zoom ||
                static_cast<float>(level.speed) > rifle.max_speed || level.scoreAdd > rifle.max_scoreAdd ||
                static_cast<float>(level.bulletTime) > rifle.max_bulletTime ||
                static_cast<float>(level.openTime) > rifle.max_openTime)
                Fault(level, "a value is above its full bar");
        }
    }
    // The older model's first bow, which every profile owns.
    std::set<int> parts;
    for (const auto& part : All<WeaponPartData>())
        if (part.weaponID == 130101 && part.level == 1) parts.insert(part.partID);
    if (!Keys<WeaponData>().contains(130101) || parts.size() < 7)
        Missing<WeaponPartData>("weapon 130101 lacks a part of level 1");
}

void Check::Missions() {
    Ids missions, chapters = Keys<ChapterData>(), prey = Keys<HuntingPrey>(), routes = Keys<HuntingPath>(),
                  models;
    for (const auto& model : generated_.TbCarAndSpecialData.DataList()) models.insert(model->ID);
    for (const auto& mission : All<MissionData>()) {
        missions.insert(mission.missionID);
        Refer(mission, "chapterID", mission.chapterID, chapters, "chapter");
        if ((mission.playMode != 1 && mission.playMode != 15) || mission.previousMission != "0")
            Fault(mission, "would never be found, or starts locked");
    }
    if (!missions.contains(100101))
        Missing<MissionData>("no mission 100101, which every profile begins with");
    for (int i = 0; i < 7; ++i)
        if (All<ChapterData>().size() < 7 || All<ChapterData>()[static_cast<size_t>(i)].ID != 101 + i)
            return Missing<ChapterData>("must begin with chapters 101 to 107");

    std::set<std::tuple<int, int, int>> taken;
    for (const Planned& animal : plan_) {
        Refer(animal, "mission", animal.mission, missions, "mission");
        Refer(animal, "prey", animal.prey, prey, "animal");
        Refer(animal, "route", animal.route, routes, "path");
        Refer(animal, "model", animal.model, models, "model in tbcarandspecialdata");
        if (!taken.emplace(animal.mission, animal.node, animal.route).second ||
            animal.route / 10000 != animal.prey || animal.metres > 300)
            Fault(animal, "route taken twice in one node, made for another animal, or out of reach");
    }
    auto first =
        std::find_if(plan_.begin(), plan_.end(), [](const Planned& a) { return a.mission == kFirstHunt; });
    if (first == plan_.end() || first->route != kFirstRoute)
        faults_.push_back({content_ + "/levels/levels.csv", 0,
                           fmt::format("the first hunt {} starts on route {}", kFirstHunt, kFirstRoute)});
    for (const auto& path : All<HuntingPath>()) {
        if (path.fovMin <= 0 || path.fovMin > path.fovDefault || path.fovDefault > path.fovMax ||
            path.PathTime < 1)
            Fault(path, "fovMin, fovDefault, fovMax must rise, PathTime be above 0");
        if (std::none_of(plan_.begin(), plan_.end(), [&](const Planned& a) { return a.route == path.ID; }))
            Fault(path, "no level uses this route");
    }
}

void Check::Grounds() {
    int reachable = 0, before = -1, weakest = INT_MAX;
    for (const auto& [key, level] : levels_) weakest = std::min(weakest, level->damage);
    Ids planned, chests = Keys<HuntingChest>();
    for (const Planned& animal : plan_) planned.insert(animal.mission);
    const auto& grounds = All<HuntingGround>();
    if (!grounds.empty() && grounds[0].EntranceCost != 0)
        Fault(grounds[0], "the first ground must be free, or a hunter without gold is locked out");

    for (const auto& ground : grounds) {
        std::vector<int> missions = List(ground, "ConnectLevel", ground.ConnectLevel, '|');
        Ids animals;
        for (int mission : missions) {
            Refer(ground, "ConnectLevel", mission, planned, "level in levels.csv for mission");
            for (const Planned& animal : plan_)
                if (animal.mission == mission) animals.insert(animal.prey);
        }
        std::vector<int> named = List(ground, "HuntingPrey", ground.HuntingPrey, '|');
        if (Ids(named.begin(), named.end()) != animals)
            Fault(ground,
                  fmt::format("HuntingPrey is not what its levels hold: {}", fmt::join(animals, "|")));
        int chance = 0;
        for (const Entry& drop : Entries(ground, "chestDrop", ground.chestDrop, 2)) {
            Refer(ground, "chestDrop", drop[0], chests, "chest");
            chance += Percent(static_cast<float>(drop[1]));
        }
        if (chance != 100) Fault(ground, "chestDrop does not add up to 100 %");
        if (ground.ID != static_cast<int>(&ground - grounds.data()) + 1 || ground.UnlockScore > reachable ||
            ground.UnlockScore <= before)
            Fault(ground, "IDs count from 1; UnlockScore rises and can be reached on the grounds before");
        reachable += ground.MaxScore;
        before = ground.UnlockScore;
        if (ground.LoseScore > 0 || ground.Award < ground.EntranceCost ||
            std::min({ground.MaxScore, ground.GetScore, ground.winRateN, ground.groundFOV}) <= 0)
            Fault(ground, "LoseScore above 0, Award below the fee, or a 0 where none may be");
        if (ground.power - weakest >= 1000)
            Fault(ground, "power is 1000 above the weakest rifle: its owner could never win");

        const engine::Field* column =
            engine::RecordOf<HuntingAi>().FindField(fmt::format("Ground{}", ground.ID));
        if (!column ||
            std::none_of(All<HuntingAi>().begin(), All<HuntingAi>().end(), [&](const HuntingAi& ai) {
                return *static_cast<const int32_t*>(column->In(&ai)) == 1;
            }))
            Fault(ground, "no robot hunts here");
    }
}

void Check::Animals() {
    std::vector<std::string> states{"Run", "Trot", "Walk", "WalkSlow"};
    const char* poses[] = {"Stand", "Sitting", "Lying"};
    for (const char* from : poses) {
        states.push_back(fmt::format("{}_Breathing", from));
        states.push_back(fmt::format("{}_Idle", from));
        for (const char* to : poses)
            if (from != to) states.push_back(fmt::format("Trans_{}_to_{}", from, to));
    }
    std::set<std::pair<int, std::string>> reactions;
    for (const auto& reaction : All<HunterAnimation>())
        reactions.emplace(reaction.prey, reaction.currentAnim);

    Ids bodies = Keys<BotProperty>(), tempers = Keys<AIData>();
    for (const auto& prey : All<HuntingPrey>()) {
        if (prey.HP <= 0 || prey.UnitScore <= 0 || prey.UnitScoreBrain <= 0 ||
            std::min({prey.BrainScore, prey.HeartScore, prey.k1, prey.k2, prey.k3, prey.KillProp}) <= 0)
            Fault(prey, "a 0 here breaks the scoring");
        Refer(prey, "ID", prey.ID, bodies, "BotProperty row");
        for (const std::string& state : states)
            if (!reactions.contains({prey.ID, state})) Fault(prey, "no HunterAnimation row for " + state);
    }
    for (const auto& body : All<BotProperty>()) Refer(body, "DataID", body.DataID, tempers, "AIData row");

    std::set<std::string> heads;
    for (const auto& portrait : All<PortraitData>()) heads.insert(portrait.icon);
    Ids skills = Keys<HuntingAiLevel>(), rifles = Keys<HunterWeaponData>();
    for (const auto& robot : All<HuntingAi>()) {
        if (!heads.contains(robot.AiPic)) Fault(robot, "AiPic: no portrait " + robot.AiPic);
        Refer(robot, "AiLevel", robot.AiLevel, skills, "HuntingAiLevel row");
        Refer(robot, "WeaponId", robot.WeaponId, rifles, "rifle");
    }
}

void Check::Chests() {
    const HuntingChest* first = Find<HuntingChest>(kFirstChest);
    if (!first || first->openTime > 333 || first->cardProp1 < 1 || !levels_.contains({kSecondRifle, 1}) ||
        first->pondCards1 + 1 < levels_[{kSecondRifle, 1}]->debris)
        Missing<HuntingChest>(fmt::format("the first chest {} must open at once and unlock rifle {}",
                                          kFirstChest, kSecondRifle));

    std::set<std::tuple<int, int, int>> kinds;
    for (const auto& chest : All<HuntingChest>()) kinds.emplace(chest.type, chest.grade, chest.tour);
    for (const auto& ground : All<HuntingGround>())
        for (int type : {1, 2})
            for (int grade = 1; grade <= 5; ++grade)
                if (!kinds.contains({type, grade, ground.ID}))
                    Fault(ground, fmt::format("no chest of type {}, grade {} for this ground", type, grade));

    Ids bulletClasses;
    for (const auto& bullet : All<HunterBullet>()) bulletClasses.insert(bullet.bulletClass);
    for (const auto& chest : All<HuntingChest>()) {
        Ids classes;
        for (const auto& rifle : All<HunterWeaponData>())
            if (rifle.chestWeight > 0 && chest.tourMin <= rifle.unlock_chapter &&
                rifle.unlock_chapter <= chest.tourMax)
                classes.insert(rifle.weaponClass);
        if (!classes.contains(2) || !classes.contains(3) || classes.size() < 3)
            Fault(chest, "needs a rifle of class 2, one of class 3 and another to draw from");
        const float bullets[] = {chest.bulletProp1, chest.bulletProp2, chest.bulletProp3};
        if (Percent(chest.cardProp1) + Percent(chest.cardProp2) + Percent(chest.cardProp3) != 100 ||
            std::abs(bullets[0] + bullets[1] + bullets[2] - 1) > 1e-6f)
            Fault(chest, "chances do not add up to 1");
        for (int n = 0; n < 3; ++n)
            if (chest.pondBullets > 0 && bullets[n] > 0)
                Refer(chest, "bulletProp", n + 2, bulletClasses, "bullet of class");
    }
}

void Check::Goods() {
    std::set<std::string> products, storeNames;
    for (const auto& product : All<IapData>())
        if (!products.insert(product.iapID).second || !storeNames.insert(product.googlePlay).second)
            Fault(product, "iapID or googlePlay used twice");

    Ids rifles = Keys<HunterWeaponData>(), bullets = Keys<HunterBullet>();
    std::set<std::pair<int, int>> chests;
    for (const auto& chest : All<HuntingChest>()) chests.emplace(chest.type, chest.grade);
    std::map<int, int> places;
    for (const auto& good : All<PurchaseItemData>()) {
        auto guns = good.weapon == "0" ? std::vector<int>() : List(good, "weapon", good.weapon);
        auto rounds = Entries(good, "bullet", good.bullet, 2), boxes = Entries(good, "chest", good.chest, 3);
        for (int gun : guns) Refer(good, "weapon", gun, rifles, "rifle");
        for (const Entry& round : rounds) Refer(good, "bullet", round[0], bullets, "bullet");
        for (const Entry& box : boxes)
            if (!chests.contains({static_cast<int>(box[0]), static_cast<int>(box[1])}))
                Fault(good, fmt::format("chest: none of type {} and grade {}", box[0], box[1]));
        size_t inside = guns.size() + rounds.size() + boxes.size() + (good.gold > 0) + (good.diamond > 0);
        if (inside < 1 || inside > 4)
            Fault(good, fmt::format("{} things inside, the card shows 1 to 4", inside));

        auto way = static_cast<HunterShopGetWayType>(good.Stype);
        auto type = static_cast<PurchaseItemType>(good.type);
        if ((way == HunterShopGetWayType::cash) != products.contains(good.iapID))
            Fault(good, "goods for money, and only they, need a product in IapData");
        if (way == HunterShopGetWayType::free || way == HunterShopGetWayType::video) {
            if (Entries(good, "RefreshType", good.RefreshType, 2).empty())
                Fault(good, "RefreshType is missing");
            if (good.isDouble) Fault(good, "a free offer that is doubled shows twice what it gives");
        }
        if (way == HunterShopGetWayType::diamond && type != PurchaseItemType::Chest && good.diamond_price < 1)
            Fault(good, "no price");
        if (good.isFree || good.holidayName != "0" ||
            (type == PurchaseItemType::Chest && (boxes.size() != 1 || boxes[0][0] != 2)))
            Fault(good, "would not be shown, or takes diamonds and gives nothing");
        if (type == PurchaseItemType::GiftPackage) {
            if (good.ShelfTime < 1 || (good.GoodsTour != 0) == guns.empty() ||
                (guns.empty() && rounds.empty()))
                Fault(good, "a package needs ShelfTime, and a rifle with a ground or a bullet without");
            auto weights = Entries(good, "PushWeight", good.PushWeight, 2);
            for (int event = 1; event <= 4; ++event)
                if (weights.size() != 4 || weights[static_cast<size_t>(event - 1)][0] != event) {
                    Fault(good, "PushWeight needs the events 1 to 4");
                    break;
                }
        }
        if (good.type <= 3 && ++places[good.type] == 7)
            Fault(good,
                  fmt::format("the seventh of type {}: the shop has six places with a countdown", good.type));
    }
}

void Check::Shelves() {
    for (const auto& bullet : All<HunterBullet>()) {
        for (int id : List(bullet, "QuickBuy", bullet.QuickBuy)) {
            const PurchaseItemData* good = Find<PurchaseItemData>(id);
            if (!good || good->type != static_cast<int>(PurchaseItemType::Bullet) ||
                !good->bullet.starts_with(std::to_string(bullet.ID) + "_"))
                Fault(bullet, fmt::format("QuickBuy: good {} does not sell this bullet", id));
        }
        if ((bullet.GainType == 2) == bullet.QuickBuy.empty())
            Fault(bullet, "GainType 2, and only it, has QuickBuy");
    }
    const HunterBullet* first = Find<HunterBullet>(kFirstBullet);
    if (!first || first->GainType != 1 || first->NumType != 1)
        Missing<HunterBullet>(fmt::format("no unlimited bullet {}", kFirstBullet));

    Ids packages, goods = Keys<PurchaseItemData>(), chests;
    for (const auto& good : All<PurchaseItemData>())
        if (good.type == static_cast<int>(PurchaseItemType::GiftPackage)) packages.insert(good.ID);
    for (const auto& group : All<HuntGiftGroup>())
        for (int id : List(group, "InPack", group.InPack)) Refer(group, "InPack", id, packages, "package");
    for (const auto& chest : All<HuntingChest>())
        if (chest.tour == 1) chests.insert(chest.ID);
    for (const auto& item : All<HunterShop>()) {
        Refer(item, "ID", item.ID, goods, "good in PurchaseItemData with ID");
        if (item.Type == static_cast<int>(HunterShopType::Chest))
            Refer(item, "chestID", item.chestID, chests, "chest of ground 1");
    }
}

void Check::Tasks() {
    Ids grounds = Keys<HuntingGround>(), prey = Keys<HuntingPrey>(), following;
    for (const auto& task : All<HunterTask>())
        if (task.NextTask > 0) following.insert(task.NextTask);

    for (const auto& task : All<HunterTask>()) {
        auto arguments = Entries(task, "TaskArg", task.TaskArg, 2),
             award = Entries(task, "TaskAward", task.TaskAward, 2);
        if (arguments.size() != 1 || award.size() != 1 || arguments[0][1] < 1 || award[0][1] < 1 ||
            (award[0][0] != 888888 && award[0][0] != 999999)) {
            Fault(task, "TaskAward or TaskArg gives or asks nothing");
            continue;
        }
        int kind = static_cast<int>(arguments[0][0]);
        if (task.TaskType == 3 && kind != 1) Refer(task, "TaskArg", kind, prey, "animal");
        if (const HuntingGround* ground = Find<HuntingGround>(kind);
            task.TaskType == 4 && (!ground || arguments[0][1] > ground->MaxScore))
            Fault(task, "this score cannot be reached");
        bool given = task.DefaultShow == 1 || grounds.contains(task.TaskTour);
        if (given == following.contains(task.ID))
            Fault(task, "given from the start and by another task, or never");
        if (task.NextTask <= 0) continue;
        const HunterTask* next = Find<HunterTask>(task.NextTask);
        if (!next)
            Fault(task, fmt::format("no next task {}", task.NextTask));
        else if (next->TaskTab != task.TaskTab || next->TaskType != task.TaskType || task.TaskType == 5 ||
                 Util::Split(next->TaskArg, '_')[0] != Util::Split(task.TaskArg, '_')[0])
            Fault(task, "the next task must count the same thing");
    }
    for (int ground : grounds) {
        auto first =
            std::find_if(All<HunterTask>().begin(), All<HunterTask>().end(), [&](const HunterTask& task) {
                return task.DefaultShow == 1 || task.TaskTour == ground;
            });
        if (first == All<HunterTask>().end() || first->TaskTour != ground || first->NextTask != 0)
            Missing<HunterTask>(
                fmt::format("the first task given on ground {} must be its own and have no successor, or all "
                            "progress is wiped daily",
                            ground));
    }
}

void Check::Tiers() {
    const auto& tiers = All<HunterRank>();
    if (tiers.empty() || tiers.front().isAlone != 1 || tiers.back().areaA != 0)
        return Missing<HunterRank>("the first tier is played alone, nobody leaves the last one upwards");
    Ids rivals, chests = Keys<HuntingChest>();
    for (const auto& rival : All<HunterAiRank>()) rivals.insert(rival.Rank);
    for (size_t i = 0; i < tiers.size(); ++i) {
        const auto& tier = tiers[i];
        if (tier.ID != 101 + static_cast<int>(i)) Fault(tier, "tiers count from 101");
        for (int chest : List(tier, "award", tier.award, '|')) Refer(tier, "award", chest, chests, "chest");
        if (!tier.isAlone || i + 1 == tiers.size()) continue;
        for (int id : {tier.ID, tier.ID + 1})
            Refer(tier, "isAlone", id, rivals, "rivals in HunterAiRank for tier");
        if (tier.lastAlone == tiers[i + 1].isAlone)
            Fault(tier, "lastAlone belongs to the last tier played alone");
    }
}

void Check::FixedRows() {
    auto need = [this]<class T>(std::type_identity<T>, int from, int to) {
        for (int id = from; id <= to; ++id)
            if (!Find<T>(id)) Missing<T>(fmt::format("no row {}", id));
    };
    need(std::type_identity<Constant>(), 1, 22);
    need(std::type_identity<RoleLevelData>(), 1, 30);
    need(std::type_identity<KillWayData>(), 1, 9);
    need(std::type_identity<skill>(), 1, 1);
    need(std::type_identity<RoleData>(), 1, 1);

    auto number = [this](int id, const char* column, bool whole) {
        const Constant* row = Find<Constant>(id);
        if (!row) return;
        const auto& text =
            *static_cast<const SqlText*>(engine::RecordOf<Constant>().FindField(column)->In(row));
        auto value = Number(text);
        if (!value || (whole && *value != std::floor(*value)))
            Fault(*row, fmt::format("{} must be a number", column));
    };
    for (const char* column : {"value10", "value11"}) number(1, column, true);
    for (const char* column : {"value1", "value2", "value3"}) number(8, column, false);
    for (const char* column : {"value1", "value2"}) number(12, column, false);

    std::set<std::string> energy, free;
    for (const auto& good : All<GoodsData>()) energy.insert(good.goodsID);
    if (const Constant* prices = Find<Constant>(1);
        prices && (!energy.contains(prices->value3) || !energy.contains(prices->value4)))
        Fault(*prices, "value3 and value4 name rows of GoodsData");
    for (const auto& portrait : All<PortraitData>())
        if (portrait.isFree) free.insert(portrait.icon);
    if (!free.contains("touxiang_001") || !free.contains("touxiang_5"))
        Missing<PortraitData>("touxiang_001 and touxiang_5 must be free");
}

} // namespace

void CheckTables(const AuthoredTables& tables, const Config::Tables& generated, const std::string& content,
                 std::vector<TableFault>& faults) {
    Check check(tables, generated, content, faults);
    check.Texts();
    check.Rifles();
    check.Missions();
    check.Grounds();
    check.Animals();
    check.Chests();
    check.Goods();
    check.Shelves();
    check.Tasks();
    check.Tiers();
    check.FixedRows();
    std::sort(faults.begin(), faults.end());
}

} // namespace game
