#include "tools/src/authoring/PlayBook.h"

#include <algorithm>
#include <array>
#include <cmath>

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include "engine/reflect/Json.h"
#include "game/duel/robot/PlayFiles.h"
#include "game/gun/hit/ShotScore.h"

namespace game {

namespace {

constexpr int kLowestScore = 15; // points; weaker plays are left out
// The average distance between the scores of neighbouring plays, in points, by ground. The rival's play is
// drawn from ten neighbours. With a small distance, matches are close, and chance decides more of them. The
// third ground, the frozen lake, has a larger distance, because the player should win 70 of 100 hunts there
// instead of about half.
constexpr std::array<float, 4> kScoreDistance{4.1f, 4.1f, 6, 4.1f};

template <class T>
T Of(const std::array<T, 4>& grounds, int ground) { // later grounds are like the fourth
    return grounds[static_cast<size_t>(std::clamp(ground, 1, 4) - 1)];
}

// A combination of routes that the animals of a node can take, with the recorded turns for it.
struct Way {
    int number = 0; // from 1
    std::vector<int> turns;
};

struct Play {
    int score = 0;
    std::vector<int> turns; // one for each node
    int wait = 0;           // for the player who watches; as bad as a score that is off by so many points
    // The score by which the game finds this play. Plays for newcomers have a made-up one.
    int place = score;
};

// Returns all combinations of one element from each list.
template <class T>
std::vector<std::vector<T>> Combine(const std::vector<std::vector<T>>& lists) {
    std::vector<std::vector<T>> all{{}};
    for (const std::vector<T>& list : lists) {
        std::vector<std::vector<T>> longer;
        for (const std::vector<T>& begun : all)
            for (const T& next : list) {
                longer.push_back(begun);
                longer.back().push_back(next);
            }
        all = std::move(longer);
    }
    return all;
}

// Returns what is wrong with the turn. Empty = it can be played.
std::string FaultOf(const BattleRecoderInfo& turn, const LevelInfo& level) {
    if (turn.LevelID != static_cast<int>(level.ID)) return "is of another level";
    if (turn.NodeID < 0 || turn.NodeID >= static_cast<int>(level.nodeInfos.size())) return "has no such node";
    if (turn.ScreenWidth <= 0 || turn.ScreenHeight <= 0) return "has no screen size";
    if (turn.ShootInfos.empty() || turn.ShootInfos.size() != turn.CalcInfos.size())
        return "needs at least one shot, and a result for each";
    for (const BRShootInfo& shot : turn.ShootInfos) {
        double before = -1;
        for (const std::vector<double>& sample : shot.Operate) {
            if (sample.size() != 3 || sample[0] < before)
                return "has touches that aren't in the order of their times";
            before = sample[0];
        }
        if (shot.Operate.size() < 2) return "has a shot without a press and a release";
        if (std::ranges::none_of(turn.AIPathInfos, [&](const AIPathInfo& animal) {
                return animal.ID == shot.AIID && animal.Path == shot.PathName;
            }))
            return fmt::format("aims at {} on route {}, which isn't there", shot.AIID, shot.PathName);
    }
    if (int score = ScoreOf(turn); score != turn.Score)
        return fmt::format("claims {} points, but its shots make {}", turn.Score, score);
    return "";
}

// Chooses plays that cover the range of possible scores and use all turns about equally often. High scores
// are closer together, because the scores of good players vary less between matches.
std::vector<Play> Choose(const std::vector<std::vector<int>>& turnsOfNodes,
                         const std::vector<BattleRecoderInfo>& turns, float distance) {
    std::vector<Play> all;
    for (std::vector<int>& match : Combine(turnsOfNodes)) {
        // All turns of a match need the same rifle, because how long the scope stays open depends on it.
        auto rifle = [&](int turn) { return turns[static_cast<size_t>(turn)].WeaponID; };
        if (std::ranges::any_of(match, [&](int turn) { return rifle(turn) != rifle(match[0]); })) continue;
        int score = 0, wait = 0;
        for (int turn : match) {
            score += turns[static_cast<size_t>(turn)].Score;
            const auto shots = static_cast<int>(turns[static_cast<size_t>(turn)].ShootInfos.size());
            wait += shots * shots; // a long turn is worse than two short ones
        }
        all.push_back({score, std::move(match), wait});
    }
    std::ranges::stable_sort(all, {}, &Play::score);
    // Even the weakest rival should hit something.
    const auto worthwhile = std::ranges::lower_bound(all, kLowestScore, {}, &Play::score);
    if (static_cast<size_t>(all.end() - worthwhile) >= kFewestPlays) all.erase(all.begin(), worthwhile);
    if (all.size() <= kFewestPlays) return all;

    std::vector<Play> chosen;
    std::vector<int> uses(turns.size());
    const float first = static_cast<float>(all.front().score), last = static_cast<float>(all.back().score);
    const size_t plays = std::clamp(static_cast<size_t>((last - first) / distance), kFewestPlays, all.size());
    for (size_t i = 0; i < plays; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(plays - 1);
        const float wished = first + (last - first) * std::pow(share, 0.7f);
        auto worth = [&](const Play& play) {
            float use = 0;
            for (int turn : play.turns) use += static_cast<float>(uses[static_cast<size_t>(turn)]);
            // Players would recognise a turn that is used too often.
            return std::abs(static_cast<float>(play.score) - wished) + static_cast<float>(play.wait) +
                   0.3f * use;
        };
        auto best = std::ranges::min_element(all, {}, worth);
        for (int turn : best->turns) ++uses[static_cast<size_t>(turn)];
        chosen.push_back(std::move(*best));
        all.erase(best);
    }
    std::ranges::stable_sort(chosen, {}, &Play::score);
    return chosen;
}

// Adds plays for players who are new to a mission. They have no average score yet, so the game looks for
// plays near 0 points. Without the added plays, it would find the weakest ones, even for a rival that is to
// win. The game finds the added plays by made-up scores: -1 if the rival is to lose, 1 if it is to win. Their
// real scores are about those of a beginner if the rival is to lose, and higher if it is to win.
std::vector<Play> WithNewcomerPlays(std::vector<Play> plays, int ground) {
    if (plays.size() <= kFewestPlays) return plays;
    constexpr int kChoice = 10;
    const auto best = static_cast<float>(plays.back().score);
    // Shares of the best play's score, by ground. They rise, because players of later grounds have more
    // practice and a better rifle. Higher shares would make a good hunter's first hunts closer, but then a
    // beginner would win fewer than four of five.
    struct Newcomers {
        float beginner, hardest;
    };
    constexpr std::array<Newcomers, 4> kNewcomers{
        {{0.53f, 0.63f}, {0.63f, 0.73f}, {0.65f, 0.99f}, {0.72f, 1}}};
    const auto [beginner, hardest] = Of(kNewcomers, ground);
    std::vector<Play> added;
    auto add = [&](float least, float most, int place) {
        for (int i = 0; i < kChoice; ++i) {
            const float wished = best * std::lerp(least, most, static_cast<float>(i) / (kChoice - 1));
            added.push_back(*std::ranges::min_element(plays, {}, [&](const Play& each) {
                return std::abs(static_cast<float>(each.score) - wished);
            }));
            added.back().place = place;
        }
    };
    add(beginner - 0.02f, beginner + 0.02f, -1);
    add(beginner + 0.02f, hardest, 1);
    // Lists the weakest play again, with a made-up score of 2, for players with a low average score. They
    // would otherwise get the plays for newcomers.
    add(0, 0, 2);
    plays.insert(plays.begin(), added.begin(), added.end());
    std::ranges::stable_sort(plays, {}, &Play::place);
    return plays;
}

Json Shorten(const Json& json) {
    if (json.is_number_float())
        if (double value = json.get<double>(); value == std::round(value)) return static_cast<int64_t>(value);
    if (!json.is_structured()) return json;
    Json shorter = json.is_array() ? Json::array() : Json::object();
    for (const auto& [key, value] : json.items()) {
        Json brief = Shorten(value);
        if (json.is_array())
            shorter.push_back(std::move(brief));
        else if (brief != 0 && brief != false)
            shorter[key] = std::move(brief);
    }
    return shorter;
}

} // namespace

std::string PlayText(const BattleRecoderInfo& turn) {
    return Shorten(ToJson(TypeOf<BattleRecoderInfo>(), &turn, EnumsAs::Numbers)).dump();
}

int32_t VersionOf(const BattleRecoderInfo& turn, const std::vector<HuntingPrey>& animals) {
    std::vector<HuntingPrey> prey;
    for (const AIPathInfo& animal : turn.AIPathInfos)
        if (auto row = std::ranges::find(animals, animal.ID, &HuntingPrey::ID); row != animals.end())
            prey.push_back(*row);
    return ScoreVersion(prey);
}

int ScoreOf(const BattleRecoderInfo& turn) {
    struct Animal {
        int kill = 0, precision = 0, shots = 0;
    };
    std::map<std::pair<int, std::string>, Animal> animals;
    for (size_t i = 0; i < turn.CalcInfos.size() && i < turn.ShootInfos.size(); ++i) {
        const BRCalcInfo& result = turn.CalcInfos[i];
        if (result.AIID <= 0) continue; // missed or cancelled
        Animal& animal = animals[{result.AIID, turn.ShootInfos[i].PathName}];
        animal.kill = result.ScoreKill;
        animal.precision += result.ScoreP;
        ++animal.shots;
    }
    int score = 0;
    for (const auto& [key, animal] : animals) score += animal.kill + animal.precision / animal.shots;
    return score;
}

PlayBook BindPlays(const LevelInfo& level, const std::vector<BattleRecoderInfo>& turns, int ground) {
    PlayBook book;
    const std::string number = std::to_string(level.ID);
    std::map<std::string, Way> ways; // by node key
    std::vector<std::vector<std::string>> keysOfNodes;
    for (const NodeInfo& node : level.nodeInfos) {
        std::vector<std::vector<AIPathInfo>> routes;
        for (const GameData::AIItem& animal : node.aiInfo.aiItems) {
            routes.emplace_back();
            for (const std::string& path : animal.PathName) routes.back().push_back({animal.ID, path});
        }
        keysOfNodes.emplace_back();
        for (const std::vector<AIPathInfo>& animals : Combine(routes)) {
            keysOfNodes.back().push_back(GetMappingKey(animals));
            ways[keysOfNodes.back().back()];
        }
    }

    Json names = Json::object(), lists = Json::object(), numbers = Json::object(), byRoutes = Json::object();
    for (size_t i = 0; i < turns.size(); ++i) {
        const BattleRecoderInfo& turn = turns[i];
        if (std::string wrong = FaultOf(turn, level); !wrong.empty()) {
            book.faults.push_back(fmt::format("turn {} {}", i + 1, wrong));
            continue;
        }
        if (auto way = ways.find(GetMappingKey(turn.AIPathInfos)); way != ways.end())
            way->second.turns.push_back(static_cast<int>(i));
        const std::string name = fmt::format("{}.json", i + 1), key = std::to_string(i + 1);
        names[key] = name;
        lists[key] = {i + 1};
        book.files["Operate/" + number + "/" + name] = PlayText(turn);
    }
    for (auto& [key, way] : ways) numbers[key] = way.number = static_cast<int>(numbers.size()) + 1;

    for (const std::vector<std::string>& keys : Combine(keysOfNodes)) {
        std::vector<std::vector<int>> turnsOfNodes;
        std::string route;
        for (size_t node = 0; node < keys.size(); ++node) {
            const Way& way = ways[keys[node]];
            route += (node ? "#" : "") + std::to_string(way.number);
            turnsOfNodes.emplace_back();
            for (int turn : way.turns) // leaves out turns of another node with the same animals and routes
                if (turns[static_cast<size_t>(turn)].NodeID == static_cast<int>(node))
                    turnsOfNodes.back().push_back(turn);
            if (const std::string fault = fmt::format("there is no turn for node {} on {}", node, keys[node]);
                turnsOfNodes.back().empty() && std::ranges::find(book.faults, fault) == book.faults.end())
                book.faults.push_back(fault);
        }
        std::vector<Play> plays = Choose(turnsOfNodes, turns, Of(kScoreDistance, ground));
        if (!plays.empty() && plays.size() < kFewestPlays)
            book.faults.push_back(fmt::format("routes {} have only {} plays", route, plays.size()));
        Json& candidates = byRoutes[route] = Json::array();
        for (const Play& play : WithNewcomerPlays(std::move(plays), ground)) {
            const BattleRecoderInfo& first = turns[static_cast<size_t>(play.turns[0])];
            ScoreFileInfo candidate{.W = first.WeaponID, .B = first.BulletID, .S = play.place};
            for (int turn : play.turns) candidate.FM.push_back(turn + 1);
            candidates.push_back(ToJson(TypeOf<ScoreFileInfo>(), &candidate));
        }
    }
    const std::string mapping = "Mapping/" + number + "/";
    book.files[mapping + "score.json"] = Json{{number, byRoutes}}.dump();
    book.files[mapping + "ai_path_mapping.json"] = numbers.dump();
    book.files[mapping + "file_mapping_to_name.json"] = names.dump();
    book.files[mapping + "ai_score_list_mapping.json"] = lists.dump();
    return book;
}

} // namespace game
