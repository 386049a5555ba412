// Checks the rows that the game looks up by a fixed ID, and the constants that it reads from them.
#include <cmath>

#include <fmt/format.h>

#include "game/core/Util.h"
#include "tools/src/authoring/rules/TableReview.h"

namespace game {

namespace {

template <class T>
void RequireRows(TableReview& review, int firstID, int lastID) {
    for (int id = firstID; id <= lastID; ++id)
        if (!review.Find<T>(id)) review.AddTableFault<T>(fmt::format("no row {}", id));
}

// A cell of the table `Constant` that the game reads. Several numbers are joined by "_".
struct RequiredConstant {
    int rowID;
    const char* column;
    size_t numberCount = 1;
    bool isWholeNumber = false;
};
constexpr RequiredConstant kRequiredConstants[] = {
    {1, "value1"},          {1, "value2", 1, true},  {1, "value5"},           {1, "value6", 1, true},
    {1, "value7"},          {1, "value8", 1, true},  {1, "value10", 1, true}, {1, "value11", 1, true},
    {3, "value1"},          {3, "value2", 1, true},  {4, "value2"},           {4, "value3"},
    {7, "value1", 1, true}, {8, "value1"},           {8, "value2"},           {8, "value3"},
    {9, "value2", 1, true}, {9, "value3", 1, true},  {11, "value5"},          {12, "value1"},
    {12, "value2"},         {13, "value1", 3},       {13, "value2", 4},       {13, "value3", 4},
    {13, "value4"},         {19, "value1", 1, true}, {22, "value1", 1, true}};

bool IsValidConstant(const RequiredConstant& constant, const std::string& text) {
    const auto numberTexts = Util::Split(text, '_');
    for (std::string_view numberText : numberTexts) {
        auto number = ToNumber(numberText);
        if (!number || (constant.isWholeNumber && *number != std::floor(*number))) return false;
    }
    return numberTexts.size() == constant.numberCount;
}

void ReviewConstants(TableReview& review) {
    for (const RequiredConstant& constant : kRequiredConstants) {
        const Constant* row = review.Find<Constant>(constant.rowID);
        if (!row) continue;
        const Field* column = RecordOf<Constant>().FindField(constant.column);
        if (!IsValidConstant(constant, *static_cast<const SqlText*>(column->In(row))))
            review.AddFault(*row, fmt::format("{} must be {}{}", constant.column,
                                              constant.isWholeNumber ? "whole " : "",
                                              constant.numberCount == 1
                                                  ? "a number"
                                                  : fmt::format("{} numbers", constant.numberCount)));
    }
    std::set<std::string> goodsIDs;
    for (const auto& item : review.Rows<GoodsData>()) goodsIDs.insert(item.goodsID);
    if (const Constant* prices = review.Find<Constant>(1);
        prices && (!goodsIDs.contains(prices->value3) || !goodsIDs.contains(prices->value4)))
        review.AddFault(*prices, "value3 and value4 name rows of GoodsData");
}

} // namespace

void ReviewFixedRows(TableReview& review) {
    RequireRows<Constant>(review, 1, 22);
    RequireRows<KillWayData>(review, 1, 9);
    RequireRows<skill>(review, 1, 1);
    RequireRows<RoleData>(review, 1, 1);
    ReviewConstants(review);

    Ids roleLevels;
    for (const auto& level : review.Rows<RoleLevelData>()) roleLevels.insert(level.level);
    for (int level = 1; level <= 30; ++level)
        if (!roleLevels.contains(level))
            review.AddTableFault<RoleLevelData>(fmt::format("no level {}", level));

    std::set<std::string> freePortraits;
    for (const auto& portrait : review.Rows<PortraitData>())
        if (portrait.isFree) freePortraits.insert(portrait.icon);
    for (const char* icon : {"touxiang_001", "touxiang_5"})
        if (!freePortraits.contains(icon))
            review.AddTableFault<PortraitData>(fmt::format("{} must be free", icon));
}

} // namespace game
