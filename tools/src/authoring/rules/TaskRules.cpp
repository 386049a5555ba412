// Checks the tasks and their order, and the tiers of the ranked season.
#include <algorithm>

#include <fmt/format.h>

#include "game/core/Util.h"
#include "tools/src/authoring/rules/TableReview.h"

namespace game {

// ---- Tasks ----

namespace {

constexpr int kKillPrey = 3, kGetScore = 4, kWinningStreak = 5; // in TaskType
constexpr int kGold = 888888, kDiamonds = 999999;               // in TaskAward

void ReviewArguments(TableReview& review, const HunterTask& task) {
    const auto arguments = review.Entries(task, "TaskArg", task.TaskArg, 2),
               award = review.Entries(task, "TaskAward", task.TaskAward, 2);
    if (arguments.size() != 1 || award.size() != 1 || arguments[0][1] < 1 || award[0][1] < 1 ||
        (award[0][0] != kGold && award[0][0] != kDiamonds))
        return review.Fault(task, "TaskAward or TaskArg gives or asks nothing");
    int kind = static_cast<int>(arguments[0][0]);
    if (task.TaskType == kKillPrey && kind != 1)
        review.Refer(task, "TaskArg", kind, review.Keys<HuntingPrey>(), "animal");
    const HuntingGround* ground = review.Find<HuntingGround>(kind);
    if (task.TaskType == kGetScore && (!ground || arguments[0][1] > ground->MaxScore))
        review.Fault(task, "this score cannot be reached");
}

void ReviewSuccessor(TableReview& review, const HunterTask& task) {
    if (task.NextTask <= 0) return;
    const HunterTask* next = review.Find<HunterTask>(task.NextTask);
    if (!next) return review.Fault(task, fmt::format("no next task {}", task.NextTask));
    if (next->TaskTab != task.TaskTab || next->TaskType != task.TaskType || task.TaskType == kWinningStreak ||
        Util::Split(next->TaskArg, '_')[0] != Util::Split(task.TaskArg, '_')[0])
        return review.Fault(task, "the next task must count the same thing");
    if (Util::ToInt(Util::Split(next->TaskArg, '_').back()) <=
        Util::ToInt(Util::Split(task.TaskArg, '_').back()))
        review.Fault(task, "the next task must ask for more");
}

// The game replaces all tasks when the first one in the player's list belongs to an earlier ground. So the
// first task that a ground gives has to be its own.
void ReviewFirstOf(TableReview& review, int ground) {
    const auto& tasks = review.All<HunterTask>();
    auto first = std::ranges::find_if(
        tasks, [ground](const HunterTask& task) { return task.DefaultShow == 1 || task.TaskTour == ground; });
    if (first == tasks.end() || first->TaskTour != ground || first->NextTask != 0)
        review.Missing<HunterTask>(
            fmt::format("the first task given on ground {} must be its own and have no successor, or all "
                        "progress is wiped daily",
                        ground));
}

} // namespace

void ReviewTasks(TableReview& review) {
    const Ids grounds = review.Keys<HuntingGround>();
    Ids following;
    for (const auto& task : review.All<HunterTask>())
        if (task.NextTask > 0) following.insert(task.NextTask);
    for (const auto& task : review.All<HunterTask>()) {
        ReviewArguments(review, task);
        ReviewSuccessor(review, task);
        bool given = task.DefaultShow == 1 || grounds.contains(task.TaskTour);
        if (given == following.contains(task.ID))
            review.Fault(task, "given from the start and by another task, or never");
    }
    for (int ground : grounds) ReviewFirstOf(review, ground);
}

// ---- Tiers ----

void ReviewTiers(TableReview& review) {
    const auto& tiers = review.All<HunterRank>();
    if (tiers.empty() || tiers.front().isAlone != 1 || tiers.back().areaA != 0)
        return review.Missing<HunterRank>(
            "the first tier must be played alone, and the last one can't be left upwards");
    const Ids chests = review.Keys<HuntingChest>();
    Ids rivals;
    for (const auto& rival : review.All<HunterAiRank>()) rivals.insert(rival.Rank);
    for (size_t i = 0; i < tiers.size(); ++i) {
        const auto& tier = tiers[i];
        if (tier.ID != kFirstTier + static_cast<int>(i)) review.Fault(tier, "tiers count from 101");
        for (int chest : review.List(tier, "award", tier.award, '|'))
            review.Refer(tier, "award", chest, chests, "chest");
        if (!tier.isAlone || i + 1 == tiers.size()) continue;
        for (int id : {tier.ID, tier.ID + 1})
            review.Refer(tier, "isAlone", id, rivals, "rivals in HunterAiRank for tier");
        if (tier.lastAlone == tiers[i + 1].isAlone)
            review.Fault(tier, "lastAlone belongs to the last tier played alone");
    }
}

} // namespace game
