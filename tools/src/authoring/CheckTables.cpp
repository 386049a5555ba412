#include "tools/src/authoring/CheckTables.h"

#include <algorithm>

#include "tools/src/authoring/rules/TableReview.h"

namespace game {

void CheckTables(const AuthoredTables& tables, const std::string& contentFolder,
                 std::vector<TableFault>& faults) {
    TableReview review(tables, contentFolder, faults);
    for (auto checkRules :
         {ReviewTexts, ReviewPictures, ReviewRifles, ReviewMissions, ReviewGrounds, ReviewAnimals,
          ReviewRivals, ReviewChests, ReviewItems, ReviewShelves, ReviewTasks, ReviewTiers, ReviewFixedRows})
        checkRules(review);
    std::ranges::sort(faults);
}

} // namespace game
