// All generated tables. They are read once, while the game starts, and never change.
#pragma once

#include <functional>
#include <string>

#include <nlohmann/json_fwd.hpp>

#include "game/data/generated/Rows.h"
#include "game/data/generated/Table.h"

namespace game::Config {

// Parses the text of a table's file. Throws if it is empty or invalid.
nlohmann::ordered_json ParseTable(const std::string& text);

class Tables {
  public:
    // Reads the file with this name, such as "tbchapterdata". Throws if there is none.
    using Loader = std::function<nlohmann::ordered_json(const std::string& file)>;

    // Reads all tables. Throws a TableError that names the file at the first invalid row.
    explicit Tables(const Loader& loader);

    const Table<ChapterData> TbChapterData;
    const Table<ConditionsData> TbConditionsData;
    const Table<BehaviorTreeData> TbBehaviorTreeData;
    const Table<AIModelData> TbAIModelData;
    const Table<AIGoodsData> TbAIGoodsData;
    const Table<AnimationData> TbAnimationData;
    const Table<ChapterGoodsData> TbChapterGoodsData;
    const Table<ChapterListData> TbChapterListData;
    const Table<IdleAnimationData> TbIdleAnimationData;
    const Table<BehaviorTreeTypeData> TbBehaviorTreeTypeData;
    const Table<AIGoodsListData> TbAIGoodsListData;
    const Table<AnimationBelongData> TbAnimationBelongData;
    const Table<CombinationData> TbCombinationData;
    const Table<HeadSkinData> TbHeadSkinData;
    const Table<ClothesData> TbClothesData;
    const Table<PantsData> TbPantsData;
    const Table<HairData> TbHairData;
    const Table<CarAndSpecialData> TbCarAndSpecialData;
    const Table<CarData> TbCarData;
    const Table<QTEAnimationData> TbQTEAnimationData;
};

} // namespace game::Config
