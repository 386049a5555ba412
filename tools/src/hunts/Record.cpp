#include "tools/src/hunts/Record.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <filesystem>
#include <iterator>
#include <map>
#include <stdexcept>
#include <tuple>
#include <vector>

#include "engine/base/Files.h"
#include "game/battle/RecordedPlays.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/config/ArsenalTables.h"
#include "game/data/config/WorldTables.h"
#include "game/duel/robot/PlayFiles.h"
#include "tools/src/authoring/PlayBook.h"
#include "tools/src/hunts/Career.h"
#include "tools/src/hunts/Trips.h"

using namespace game;

namespace {

// From the first one to what beats a master at the end of his career.
constexpr OwnedRifle kRecorded[] = {{619901, 1}, {629901, 3}, {639901, 6},
                                    {649901, 9}, {659902, 9}, {649902, 16}};

// The rifles of the clumsy, the middling and the good. A match is played with one rifle, so each of them
// needs turns enough to go together.
using Carried = std::array<OwnedRifle, 3>;
constexpr size_t kGrades = 3;
constexpr size_t kFewest = 3; // of each kind of turns, even if some are blind ones

// Of each kind. In a long match fewer go together in as many ways.
size_t KeptOf(const std::vector<BattleRecoderInfo>& turns) {
    const bool isLong =
        std::ranges::any_of(turns, [](const BattleRecoderInfo& turn) { return turn.NodeID >= 2; });
    return isLong ? 5 : 8;
}

// Nobody carries what the player himself can't have by then: a rifle of a later ground, or in his first hunts
// one that was improved for hours.
Carried CarriedOn(const HuntingGround& ground) {
    std::vector<OwnedRifle> found;
    for (OwnedRifle rifle : kRecorded) {
        if (Row<HunterWeaponData>(rifle.id)->unlock_chapter > ground.ID) continue;
        if (ground.ID == 1) rifle.level = 1;
        found.push_back(rifle);
    }
    const size_t outgrowing = Outgrowing(ground, found, 2, 1);
    return {found[outgrowing - 2], found[outgrowing], found[outgrowing + 1]};
}

constexpr float kLiftsWithin = 0.3f; // seconds: the player looks on, and an empty valley soon bores him

Plan PlanOf(int ground, const Carried& rifles, int mission, int hunt, int hunts) {
    // More of the clumsy: they differ most from one hunt to the next, and who hardly ever hits must win, too.
    const float best = static_cast<float>(hunt) / static_cast<float>(std::max(1, hunts - 1));
    const int skill = static_cast<int>(100 * best * best);
    const int grade = (skill + 30 * (hunt % 2)) * 3 / 131; // some have a better one than their hand deserves
    return {.ground = ground,
            .mission = mission,
            .hunter = static_cast<HunterKind>(hunt % 5),
            .skill = skill,
            .liftsWithin = kLiftsWithin,
            .rifle = rifles[static_cast<size_t>(grade)].id};
}

constexpr int kSimilar = 5; // points apart

// On the time of his animals.
double LengthOf(const BattleRecoderInfo& turn) {
    return turn.ShootInfos.back().Operate.back()[0];
}

// The scores stay spread, and of similar turns the shortest is seen.
void KeepTheMostUnlike(std::vector<BattleRecoderInfo>& turns, size_t kept) {
    std::ranges::stable_sort(turns, {}, &BattleRecoderInfo::Score);
    // Even the clumsiest rival hits with every third bullet: who fires into the grass again and again looks
    // blind.
    auto sees = [](const BattleRecoderInfo& turn) {
        auto hits = std::ranges::count_if(turn.CalcInfos, [](const auto& shot) { return shot.AIID > 0; });
        return hits > 0 && 3 * hits >= std::ssize(turn.CalcInfos);
    };
    auto erase = [&](size_t i) { turns.erase(turns.begin() + static_cast<std::ptrdiff_t>(i)); };
    for (size_t i = 0; i < turns.size() && turns.size() > kFewest;)
        if (sees(turns[i]))
            ++i;
        else
            erase(i);
    while (turns.size() > kept) {
        size_t closest = 0; // and the one after it
        auto room = [&](size_t i) { return turns[i + 1].Score - turns[i].Score; };
        for (size_t i = 1; i + 1 < turns.size(); ++i)
            if (room(i) < room(closest)) closest = i;
        if (room(closest) <= kSimilar)
            erase(closest + (LengthOf(turns[closest]) < LengthOf(turns[closest + 1])));
        else // neither the worst nor the best one
            erase(closest == 0 ? 1 : closest);
    }
}

// Of each node, each way that its animals can run there, and each rifle.
std::vector<BattleRecoderInfo> Sift(std::vector<BattleRecoderInfo> turns, const Carried& rifles) {
    const size_t kept = KeptOf(turns);
    std::map<std::tuple<int, std::string, size_t>, std::vector<BattleRecoderInfo>> alike;
    for (BattleRecoderInfo& turn : turns)
        for (size_t grade = 0; grade < kGrades; ++grade)
            if (rifles[grade].id == turn.WeaponID) {
                alike[{turn.NodeID, GetMappingKey(turn.AIPathInfos), grade}].push_back(std::move(turn));
                break;
            }
    turns.clear();
    for (auto& [key, own] : alike) {
        KeepTheMostUnlike(own, kept);
        std::ranges::move(own, std::back_inserter(turns));
    }
    return turns;
}

std::string OneALine(const std::vector<BattleRecoderInfo>& turns) {
    std::string text = "[";
    for (const BattleRecoderInfo& turn : turns) text += (text.size() > 1 ? ",\n" : "\n") + PlayText(turn);
    return text + "\n]\n";
}

} // namespace

void RecordPlays(int only, int hunts, uint64_t seed) {
    Trips trips(seed);
    bool isThere = false;
    for (const auto& ground : std::vector(Table<HuntingGround>().tableList())) {
        const Carried rifles = CarriedOn(*ground);
        for (const OwnedRifle& rifle : rifles) trips.GrantRifle(rifle.id, rifle.level);
        for (std::string_view level : Util::Split(ground->ConnectLevel, '|')) {
            const int mission = Util::ToInt(level);
            if (only && only != mission) continue;
            isThere = true;
            std::vector<BattleRecoderInfo> turns;
            for (int hunt = 0; hunt < hunts; ++hunt) {
                Plan plan = PlanOf(ground->ID, rifles, mission, hunt, hunts);
                plan.record = [&](const BattleRecoderInfo& turn) { turns.push_back(turn); };
                trips.Hunt(plan);
            }
            turns = Sift(std::move(turns), rifles);
            const std::string file = "content/plays/" + std::to_string(mission) + ".json";
            std::filesystem::create_directories("content/plays");
            if (!engine::WriteFile(file, OneALine(turns)))
                throw std::runtime_error(file + " can't be written");
            std::printf("%s: %zu turns\n", file.c_str(), turns.size());
        }
    }
    if (!isThere) throw std::runtime_error("no ground has mission " + std::to_string(only));
}
