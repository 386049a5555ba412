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
        return review.Fault(
            task,
            "TaskArg and TaskAward need one entry each, with a number above 0; awards are gold or diamonds");
    int kind = static_cast<int>(arguments[0][0]);
    if (task.TaskType == kKillPrey && kind != 1)
        review.Refer(task, "TaskArg", kind, review.Keys<HuntingPrey>(), "animal");
    const HuntingGround* ground = review.Find<HuntingGround>(kind);
    if (task.TaskType == kGetScore && (!ground || arguments[0][1] > ground->MaxScore))
        review.Fault(task,
                     "TaskArg asks for a score above the ground's MaxScore, or there is no such ground");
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
        review.Missing<HunterTask>(fmt::format(
            "the first task that ground {} gives must belong to this ground and have no NextTask. "
            "Otherwise, players lose the progress of all tasks every day",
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
            review.Fault(task, "must be given either from the start or by another task");
    }
    for (int ground : grounds) ReviewFirstOf(review, ground);
}

// ---- Tiers ----

void ReviewTiers(TableReview& review) {
    const auto& tiers = review.All<HunterRank>();
    if (tiers.empty() || tiers.front().isAlone != 1 || tiers.back().areaA != 0)
        return review.Missing<HunterRank>("isAlone must be 1 in the first tier, and areaA 0 in the last one");
    const Ids chests = review.Keys<HuntingChest>();
    Ids rivals;
    for (const auto& rival : review.All<HunterAiRank>()) rivals.insert(rival.Rank);
    for (size_t i = 0; i < tiers.size(); ++i) {
        const auto& tier = tiers[i];
        if (tier.ID != kFirstTier + static_cast<int>(i))
            review.Fault(tier, "the IDs of tiers must count up from 101");
        for (int chest : review.List(tier, "award", tier.award, '|'))
            review.Refer(tier, "award", chest, chests, "chest");
        if (!tier.isAlone || i + 1 == tiers.size()) continue;
        for (int id : {tier.ID, tier.ID + 1})
            review.Refer(tier, "isAlone", id, rivals, "rivals in HunterAiRank for tier");
        if (tier.lastAlone == tiers[i + 1].isAlone)
            review.Fault(tier, "lastAlone must be 1 in the last tier with isAlone, and only there");
    }
}

} // namespace game
