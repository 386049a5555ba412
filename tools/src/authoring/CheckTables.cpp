#include "tools/src/authoring/CheckTables.h"

#include <algorithm>

#include "tools/src/authoring/rules/TableReview.h"

namespace game {

void CheckTables(const AuthoredTables& tables, const std::string& content, std::vector<TableFault>& faults) {
    TableReview review(tables, content, faults);
    for (auto rules :
         {ReviewTexts, ReviewPictures, ReviewRifles, ReviewMissions, ReviewGrounds, ReviewAnimals,
          ReviewRivals, ReviewChests, ReviewItems, ReviewShelves, ReviewTasks, ReviewTiers, ReviewFixedRows})
        rules(review);
    std::ranges::sort(faults);
}

} // namespace game
