#include "game/data/generated/Tables.h"

#include <nlohmann/json.hpp>

#include "engine/reflect/Json.h"
#include "game/core/Common.h"

namespace game::Config {

nlohmann::ordered_json ParseTable(const std::string& text) {
    if (text.empty()) throw TableError("the file is missing or empty");
    return ParseJson(text);
}

template <class Row>
static Table<Row> ReadTable(const Tables::Loader& loader, const std::string& file) {
    try {
        return Table<Row>(loader(file));
    } catch (const std::runtime_error& error) {
        throw TableError(file + ".json: " + error.what());
    }
}

Tables::Tables(const Loader& loader)
    : TbChapterData(ReadTable<ChapterData>(loader, "tbchapterdata")),
      TbConditionsData(ReadTable<ConditionsData>(loader, "tbconditionsdata")),
      TbBehaviorTreeData(ReadTable<BehaviorTreeData>(loader, "tbbehaviortreedata")),
      TbAIModelData(ReadTable<AIModelData>(loader, "tbaimodeldata")),
      TbAIGoodsData(ReadTable<AIGoodsData>(loader, "tbaigoodsdata")),
      TbAnimationData(ReadTable<AnimationData>(loader, "tbanimationdata")),
      TbChapterGoodsData(ReadTable<ChapterGoodsData>(loader, "tbchaptergoodsdata")),
      TbChapterListData(ReadTable<ChapterListData>(loader, "tbchapterlistdata")),
      TbIdleAnimationData(ReadTable<IdleAnimationData>(loader, "tbidleanimationdata")),
      TbBehaviorTreeTypeData(ReadTable<BehaviorTreeTypeData>(loader, "tbbehaviortreetypedata")),
      TbAIGoodsListData(ReadTable<AIGoodsListData>(loader, "tbaigoodslistdata")),
      TbAnimationBelongData(ReadTable<AnimationBelongData>(loader, "tbanimationbelongdata")),
      TbCombinationData(ReadTable<CombinationData>(loader, "tbcombinationdata")),
      TbHeadSkinData(ReadTable<HeadSkinData>(loader, "tbheadskindata")),
      TbClothesData(ReadTable<ClothesData>(loader, "tbclothesdata")),
      TbPantsData(ReadTable<PantsData>(loader, "tbpantsdata")),
      TbHairData(ReadTable<HairData>(loader, "tbhairdata")),
      TbCarAndSpecialData(ReadTable<CarAndSpecialData>(loader, "tbcarandspecialdata")),
      TbCarData(ReadTable<CarData>(loader, "tbcardata")),
      TbQTEAnimationData(ReadTable<QTEAnimationData>(loader, "tbqteanimationdata")) {}

} // namespace game::Config
