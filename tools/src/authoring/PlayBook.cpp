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

constexpr int kMinPlayScore = 15; // points; weaker plays are left out
// The average distance between the scores of neighbouring plays, in points, by ground. The rival's play is
// drawn from ten neighbours. With a small distance, matches are close, and chance decides more of them. The
// third ground, the frozen lake, has a larger distance, because the player should win 70 of 100 hunts there
// instead of about half.
constexpr std::array<float, 4> kScoreDistance{4.1f, 4.1f, 6, 4.1f};

template <class T>
T ValueForGround(const std::array<T, 4>& values, int ground) { // later grounds are like the fourth
    return values[static_cast<size_t>(std::clamp(ground, 1, 4) - 1)];
}

// A combination of routes that the animals of a node can take, with the recorded turns for it.
struct NodeRoutes {
    int number = 0; // from 1
    std::vector<int> turnIndices;
};

struct Play {
    int score = 0;
    std::vector<int> turnIndices; // one for each node
    int waitPenalty = 0; // for the player who watches; as bad as a score that is off by so many points
    // The score by which the game finds this play. Plays for newcomers have a made-up one.
    int listedScore = score;
};

// Returns all combinations of one element from each list.
template <class T>
std::vector<std::vector<T>> Combinations(const std::vector<std::vector<T>>& lists) {
    std::vector<std::vector<T>> combinations{{}};
    for (const std::vector<T>& list : lists) {
        std::vector<std::vector<T>> longerCombinations;
        for (const std::vector<T>& combination : combinations)
            for (const T& element : list) {
                longerCombinations.push_back(combination);
                longerCombinations.back().push_back(element);
            }
        combinations = std::move(longerCombinations);
    }
    return combinations;
}

// Returns what is wrong with the turn. Empty = it can be played.
std::string FaultOf(const BattleRecoderInfo& turn, const LevelInfo& level) {
    if (turn.LevelID != static_cast<int>(level.ID)) return "is of another level";
    if (turn.NodeID < 0 || turn.NodeID >= static_cast<int>(level.nodeInfos.size())) return "has no such node";
    if (turn.ScreenWidth <= 0 || turn.ScreenHeight <= 0) return "has no screen size";
    if (turn.ShootInfos.empty() || turn.ShootInfos.size() != turn.CalcInfos.size())
        return "needs at least one shot, and a result for each";
    for (const BRShootInfo& shot : turn.ShootInfos) {
        double previousTime = -1;
        for (const std::vector<double>& touch : shot.Operate) {
            if (touch.size() != 3 || touch[0] < previousTime)
                return "has touches that aren't in the order of their times";
            previousTime = touch[0];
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
std::vector<Play> ChoosePlays(const std::vector<std::vector<int>>& turnIndicesByNode,
                              const std::vector<BattleRecoderInfo>& turns, float scoreDistance) {
    std::vector<Play> candidates;
    for (std::vector<int>& matchTurnIndices : Combinations(turnIndicesByNode)) {
        // All turns of a match need the same rifle, because how long the scope stays open depends on it.
        auto rifleOf = [&](int turnIndex) { return turns[static_cast<size_t>(turnIndex)].WeaponID; };
        if (std::ranges::any_of(matchTurnIndices, [&](int turnIndex) {
                return rifleOf(turnIndex) != rifleOf(matchTurnIndices[0]);
            }))
            continue;
        int score = 0, waitPenalty = 0;
        for (int turnIndex : matchTurnIndices) {
            score += turns[static_cast<size_t>(turnIndex)].Score;
            const auto shotCount = static_cast<int>(turns[static_cast<size_t>(turnIndex)].ShootInfos.size());
            waitPenalty += shotCount * shotCount; // a long turn is worse than two short ones
        }
        candidates.push_back({score, std::move(matchTurnIndices), waitPenalty});
    }
    std::ranges::stable_sort(candidates, {}, &Play::score);
    // Even the weakest rival should hit something.
    const auto firstKeptPlay = std::ranges::lower_bound(candidates, kMinPlayScore, {}, &Play::score);
    if (static_cast<size_t>(candidates.end() - firstKeptPlay) >= kFewestPlays)
        candidates.erase(candidates.begin(), firstKeptPlay);
    if (candidates.size() <= kFewestPlays) return candidates;

    std::vector<Play> chosenPlays;
    std::vector<int> turnUseCounts(turns.size());
    const float minScore = static_cast<float>(candidates.front().score),
                maxScore = static_cast<float>(candidates.back().score);
    const size_t playCount = std::clamp(static_cast<size_t>((maxScore - minScore) / scoreDistance),
                                        kFewestPlays, candidates.size());
    for (size_t i = 0; i < playCount; ++i) {
        const float fraction = static_cast<float>(i) / static_cast<float>(playCount - 1);
        const float targetScore = minScore + (maxScore - minScore) * std::pow(fraction, 0.7f);
        auto cost = [&](const Play& play) {
            float totalUses = 0;
            for (int turnIndex : play.turnIndices)
                totalUses += static_cast<float>(turnUseCounts[static_cast<size_t>(turnIndex)]);
            // Players would recognise a turn that is used too often.
            return std::abs(static_cast<float>(play.score) - targetScore) +
                   static_cast<float>(play.waitPenalty) + 0.3f * totalUses;
        };
        auto bestPlay = std::ranges::min_element(candidates, {}, cost);
        for (int turnIndex : bestPlay->turnIndices) ++turnUseCounts[static_cast<size_t>(turnIndex)];
        chosenPlays.push_back(std::move(*bestPlay));
        candidates.erase(bestPlay);
    }
    std::ranges::stable_sort(chosenPlays, {}, &Play::score);
    return chosenPlays;
}

// Adds plays for players who are new to a mission. They have no average score yet, so the game looks for
// plays near 0 points. Without the added plays, it would find the weakest ones, even for a rival that is to
// win. The game finds the added plays by made-up scores: -1 if the rival is to lose, 1 if it is to win. Their
// real scores are about those of a beginner if the rival is to lose, and higher if it is to win.
std::vector<Play> WithNewcomerPlays(std::vector<Play> plays, int ground) {
    if (plays.size() <= kFewestPlays) return plays;
    constexpr int kPlaysPerMadeUpScore = 10;
    const auto bestScore = static_cast<float>(plays.back().score);
    // Shares of the best play's score, by ground. They rise, because players of later grounds have more
    // practice and a better rifle. Higher shares would make a good hunter's first hunts closer, but then a
    // beginner would win fewer than four of five.
    struct Newcomers {
        float beginnerFraction, hardestFraction;
    };
    constexpr std::array<Newcomers, 4> kScoreFractions{
        {{0.53f, 0.63f}, {0.63f, 0.73f}, {0.65f, 0.99f}, {0.72f, 1}}};
    const auto [beginnerFraction, hardestFraction] = ValueForGround(kScoreFractions, ground);
    std::vector<Play> newcomerPlays;
    auto addPlays = [&](float minFraction, float maxFraction, int listedScore) {
        for (int i = 0; i < kPlaysPerMadeUpScore; ++i) {
            const float targetScore =
                bestScore *
                std::lerp(minFraction, maxFraction, static_cast<float>(i) / (kPlaysPerMadeUpScore - 1));
            newcomerPlays.push_back(*std::ranges::min_element(plays, {}, [&](const Play& play) {
                return std::abs(static_cast<float>(play.score) - targetScore);
            }));
            newcomerPlays.back().listedScore = listedScore;
        }
    };
    addPlays(beginnerFraction - 0.02f, beginnerFraction + 0.02f, -1);
    addPlays(beginnerFraction + 0.02f, hardestFraction, 1);
    // Lists the weakest play again, with a made-up score of 2, for players with a low average score. They
    // would otherwise get the plays for newcomers.
    addPlays(0, 0, 2);
    plays.insert(plays.begin(), newcomerPlays.begin(), newcomerPlays.end());
    std::ranges::stable_sort(plays, {}, &Play::listedScore);
    return plays;
}

Json CompactJson(const Json& json) {
    if (json.is_number_float())
        if (double number = json.get<double>(); number == std::round(number))
            return static_cast<int64_t>(number);
    if (!json.is_structured()) return json;
    Json compactJson = json.is_array() ? Json::array() : Json::object();
    for (const auto& [key, value] : json.items()) {
        Json compactValue = CompactJson(value);
        if (json.is_array())
            compactJson.push_back(std::move(compactValue));
        else if (compactValue != 0 && compactValue != false)
            compactJson[key] = std::move(compactValue);
    }
    return compactJson;
}

} // namespace

std::string TurnText(const BattleRecoderInfo& turn) {
    return CompactJson(ToJson(TypeOf<BattleRecoderInfo>(), &turn, EnumsAs::Numbers)).dump();
}

int32_t VersionOf(const BattleRecoderInfo& turn, const std::vector<HuntingPrey>& preyRows) {
    std::vector<HuntingPrey> turnPrey;
    for (const AIPathInfo& animal : turn.AIPathInfos)
        if (auto row = std::ranges::find(preyRows, animal.ID, &HuntingPrey::ID); row != preyRows.end())
            turnPrey.push_back(*row);
    return ScoreVersion(turnPrey);
}

int ScoreOf(const BattleRecoderInfo& turn) {
    struct Animal {
        int killScore = 0, precisionSum = 0, hitCount = 0;
    };
    std::map<std::pair<int, std::string>, Animal> animals;
    for (size_t i = 0; i < turn.CalcInfos.size() && i < turn.ShootInfos.size(); ++i) {
        const BRCalcInfo& shotResult = turn.CalcInfos[i];
        if (shotResult.AIID <= 0) continue; // missed or cancelled
        Animal& animal = animals[{shotResult.AIID, turn.ShootInfos[i].PathName}];
        animal.killScore = shotResult.ScoreKill;
        animal.precisionSum += shotResult.ScoreP;
        ++animal.hitCount;
    }
    int score = 0;
    for (const auto& [key, animal] : animals)
        score += animal.killScore + animal.precisionSum / animal.hitCount;
    return score;
}

PlayBook BindPlays(const LevelInfo& level, const std::vector<BattleRecoderInfo>& turns, int ground) {
    PlayBook book;
    const std::string levelID = std::to_string(level.ID);
    std::map<std::string, NodeRoutes> routesByKey;
    std::vector<std::vector<std::string>> routeKeysByNode;
    for (const NodeInfo& node : level.nodeInfos) {
        std::vector<std::vector<AIPathInfo>> routesByAnimal;
        for (const GameData::AIItem& animal : node.aiInfo.aiItems) {
            routesByAnimal.emplace_back();
            for (const std::string& route : animal.PathName)
                routesByAnimal.back().push_back({animal.ID, route});
        }
        routeKeysByNode.emplace_back();
        for (const std::vector<AIPathInfo>& routeCombination : Combinations(routesByAnimal)) {
            routeKeysByNode.back().push_back(GetMappingKey(routeCombination));
            routesByKey[routeKeysByNode.back().back()];
        }
    }

    Json fileNames = Json::object(), turnLists = Json::object(), routeNumbers = Json::object(),
         playsByRoutes = Json::object();
    for (size_t i = 0; i < turns.size(); ++i) {
        const BattleRecoderInfo& turn = turns[i];
        if (std::string fault = FaultOf(turn, level); !fault.empty()) {
            book.faults.push_back(fmt::format("turn {} {}", i + 1, fault));
            continue;
        }
        if (auto nodeRoutes = routesByKey.find(GetMappingKey(turn.AIPathInfos));
            nodeRoutes != routesByKey.end())
            nodeRoutes->second.turnIndices.push_back(static_cast<int>(i));
        const std::string fileName = fmt::format("{}.json", i + 1), turnNumber = std::to_string(i + 1);
        fileNames[turnNumber] = fileName;
        turnLists[turnNumber] = {i + 1};
        book.files["Operate/" + levelID + "/" + fileName] = TurnText(turn);
    }
    for (auto& [key, nodeRoutes] : routesByKey)
        routeNumbers[key] = nodeRoutes.number = static_cast<int>(routeNumbers.size()) + 1;

    for (const std::vector<std::string>& matchRouteKeys : Combinations(routeKeysByNode)) {
        std::vector<std::vector<int>> turnIndicesByNode;
        std::string matchKey;
        for (size_t levelNodeIndex = 0; levelNodeIndex < matchRouteKeys.size(); ++levelNodeIndex) {
            const NodeRoutes& nodeRoutes = routesByKey[matchRouteKeys[levelNodeIndex]];
            matchKey += (levelNodeIndex ? "#" : "") + std::to_string(nodeRoutes.number);
            turnIndicesByNode.emplace_back();
            // Leaves out turns of another node with the same animals and routes.
            for (int turnIndex : nodeRoutes.turnIndices)
                if (turns[static_cast<size_t>(turnIndex)].NodeID == static_cast<int>(levelNodeIndex))
                    turnIndicesByNode.back().push_back(turnIndex);
            if (const std::string fault = fmt::format("there is no turn for node {} on {}", levelNodeIndex,
                                                      matchRouteKeys[levelNodeIndex]);
                turnIndicesByNode.back().empty() &&
                std::ranges::find(book.faults, fault) == book.faults.end())
                book.faults.push_back(fault);
        }
        std::vector<Play> plays =
            ChoosePlays(turnIndicesByNode, turns, ValueForGround(kScoreDistance, ground));
        if (!plays.empty() && plays.size() < kFewestPlays)
            book.faults.push_back(fmt::format("routes {} have only {} plays", matchKey, plays.size()));
        Json& listedPlays = playsByRoutes[matchKey] = Json::array();
        for (const Play& play : WithNewcomerPlays(std::move(plays), ground)) {
            const BattleRecoderInfo& firstTurn = turns[static_cast<size_t>(play.turnIndices[0])];
            ScoreFileInfo listedPlay{.W = firstTurn.WeaponID, .B = firstTurn.BulletID, .S = play.listedScore};
            for (int turnIndex : play.turnIndices) listedPlay.FM.push_back(turnIndex + 1);
            listedPlays.push_back(ToJson(TypeOf<ScoreFileInfo>(), &listedPlay));
        }
    }
    const std::string mappingFolder = "Mapping/" + levelID + "/";
    book.files[mappingFolder + "score.json"] = Json{{levelID, playsByRoutes}}.dump();
    book.files[mappingFolder + "ai_path_mapping.json"] = routeNumbers.dump();
    book.files[mappingFolder + "file_mapping_to_name.json"] = fileNames.dump();
    book.files[mappingFolder + "ai_score_list_mapping.json"] = turnLists.dump();
    return book;
}

} // namespace game
