// Checks the tasks and their order, and the tiers of the ranked season.
#include <algorithm>

#include <fmt/format.h>

#include "game/core/Util.h"
#include "tools/src/authoring/rules/TableReview.h"

namespace game {

// ---- Tasks ----

namespace {

constexpr int kKillPrey = 3, kGetScore = 4, kWinningStreak = 5; // in TaskType
constexpr int kGoldAward = 888888, kDiamondAward = 999999;      // in TaskAward

void ReviewArgumentAndAward(TableReview& review, const HunterTask& task) {
    const auto arguments = review.ParseEntries(task, "TaskArg", task.TaskArg, 2),
               awards = review.ParseEntries(task, "TaskAward", task.TaskAward, 2);
    if (arguments.size() != 1 || awards.size() != 1 || arguments[0][1] < 1 || awards[0][1] < 1 ||
        (awards[0][0] != kGoldAward && awards[0][0] != kDiamondAward))
        return review.AddFault(
            task,
            "TaskArg and TaskAward need one entry each, with a number above 0; awards are gold or diamonds");
    int subjectID = static_cast<int>(arguments[0][0]);
    if (task.TaskType == kKillPrey && subjectID != 1)
        review.CheckReference(task, "TaskArg", subjectID, review.IDs<HuntingPrey>(), "animal");
    const HuntingGround* ground = review.Find<HuntingGround>(subjectID);
    if (task.TaskType == kGetScore && (!ground || arguments[0][1] > ground->MaxScore))
        review.AddFault(task,
                        "TaskArg asks for a score above the ground's MaxScore, or there is no such ground");
}

void ReviewNextTask(TableReview& review, const HunterTask& task) {
    if (task.NextTask <= 0) return;
    const HunterTask* nextTask = review.Find<HunterTask>(task.NextTask);
    if (!nextTask) return review.AddFault(task, fmt::format("no next task {}", task.NextTask));
    if (nextTask->TaskTab != task.TaskTab || nextTask->TaskType != task.TaskType ||
        task.TaskType == kWinningStreak ||
        Util::Split(nextTask->TaskArg, '_')[0] != Util::Split(task.TaskArg, '_')[0])
        return review.AddFault(task, "the next task must count the same thing");
    if (Util::ToInt(Util::Split(nextTask->TaskArg, '_').back()) <=
        Util::ToInt(Util::Split(task.TaskArg, '_').back()))
        review.AddFault(task, "the next task must ask for more");
}

// The game replaces all tasks when the first one in the player's list belongs to an earlier ground. So the
// first task that a ground gives has to be its own.
void ReviewFirstTaskOf(TableReview& review, int groundID) {
    const auto& tasks = review.Rows<HunterTask>();
    auto firstTask = std::ranges::find_if(tasks, [groundID](const HunterTask& task) {
        return task.DefaultShow == 1 || task.TaskTour == groundID;
    });
    if (firstTask == tasks.end() || firstTask->TaskTour != groundID || firstTask->NextTask != 0)
        review.AddTableFault<HunterTask>(fmt::format(
            "the first task that ground {} gives must belong to this ground and have no NextTask. "
            "Otherwise, players lose the progress of all tasks every day",
            groundID));
}

} // namespace

void ReviewTasks(TableReview& review) {
    const Ids groundIDs = review.IDs<HuntingGround>();
    Ids followUpTaskIDs;
    for (const auto& task : review.Rows<HunterTask>())
        if (task.NextTask > 0) followUpTaskIDs.insert(task.NextTask);
    for (const auto& task : review.Rows<HunterTask>()) {
        ReviewArgumentAndAward(review, task);
        ReviewNextTask(review, task);
        bool isGivenFromStart = task.DefaultShow == 1 || groundIDs.contains(task.TaskTour);
        if (isGivenFromStart == followUpTaskIDs.contains(task.ID))
            review.AddFault(task, "must be given either from the start or by another task");
    }
    for (int groundID : groundIDs) ReviewFirstTaskOf(review, groundID);
}

// ---- Tiers ----

void ReviewTiers(TableReview& review) {
    const auto& tiers = review.Rows<HunterRank>();
    if (tiers.empty() || tiers.front().isAlone != 1 || tiers.back().areaA != 0)
        return review.AddTableFault<HunterRank>(
            "isAlone must be 1 in the first tier, and areaA 0 in the last one");
    const Ids chestIDs = review.IDs<HuntingChest>();
    Ids tiersWithRivals;
    for (const auto& rival : review.Rows<HunterAiRank>()) tiersWithRivals.insert(rival.Rank);
    for (size_t i = 0; i < tiers.size(); ++i) {
        const auto& tier = tiers[i];
        if (tier.ID != kFirstTier + static_cast<int>(i))
            review.AddFault(tier, "the IDs of tiers must count up from 101");
        for (int chestID : review.ParseIDs(tier, "award", tier.award, '|'))
            review.CheckReference(tier, "award", chestID, chestIDs, "chest");
        if (!tier.isAlone || i + 1 == tiers.size()) continue;
        for (int tierID : {tier.ID, tier.ID + 1})
            review.CheckReference(tier, "isAlone", tierID, tiersWithRivals,
                                  "rivals in HunterAiRank for tier");
        if (tier.lastAlone == tiers[i + 1].isAlone)
            review.AddFault(tier, "lastAlone must be 1 in the last tier with isAlone, and only there");
    }
}

} // namespace game
