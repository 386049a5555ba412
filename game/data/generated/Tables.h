// The twenty generated tables, read once while the game starts and never changed.
#pragma once

#include <functional>
#include <string>

#include <nlohmann/json_fwd.hpp>

#include "game/data/generated/Rows.h"
#include "game/data/generated/Table.h"

namespace game::Config {

// The document of a table's file; throws when the text is none.
nlohmann::ordered_json ParseTable(const std::string& text);

class Tables {
  public:
    // Reads the file of this name ("tbchapterdata"); throws when there is none.
    using Loader = std::function<nlohmann::ordered_json(const std::string& file)>;

    // All tables or none: the first bad row ends it with a TableError that names the file.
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
