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
static Table<Row> Read(const Tables::Loader& loader, const std::string& file) {
    try {
        return Table<Row>(loader(file));
    } catch (const std::runtime_error& error) {
        throw TableError(file + ".json: " + error.what());
    }
}

Tables::Tables(const Loader& loader)
    : TbChapterData(Read<ChapterData>(loader, "tbchapterdata")),
      TbConditionsData(Read<ConditionsData>(loader, "tbconditionsdata")),
      TbBehaviorTreeData(Read<BehaviorTreeData>(loader, "tbbehaviortreedata")),
      TbAIModelData(Read<AIModelData>(loader, "tbaimodeldata")),
      TbAIGoodsData(Read<AIGoodsData>(loader, "tbaigoodsdata")),
      TbAnimationData(Read<AnimationData>(loader, "tbanimationdata")),
      TbChapterGoodsData(Read<ChapterGoodsData>(loader, "tbchaptergoodsdata")),
      TbChapterListData(Read<ChapterListData>(loader, "tbchapterlistdata")),
      TbIdleAnimationData(Read<IdleAnimationData>(loader, "tbidleanimationdata")),
      TbBehaviorTreeTypeData(Read<BehaviorTreeTypeData>(loader, "tbbehaviortreetypedata")),
      TbAIGoodsListData(Read<AIGoodsListData>(loader, "tbaigoodslistdata")),
      TbAnimationBelongData(Read<AnimationBelongData>(loader, "tbanimationbelongdata")),
      TbCombinationData(Read<CombinationData>(loader, "tbcombinationdata")),
      TbHeadSkinData(Read<HeadSkinData>(loader, "tbheadskindata")),
      TbClothesData(Read<ClothesData>(loader, "tbclothesdata")),
      TbPantsData(Read<PantsData>(loader, "tbpantsdata")), TbHairData(Read<HairData>(loader, "tbhairdata")),
      TbCarAndSpecialData(Read<CarAndSpecialData>(loader, "tbcarandspecialdata")),
      TbCarData(Read<CarData>(loader, "tbcardata")),
      TbQTEAnimationData(Read<QTEAnimationData>(loader, "tbqteanimationdata")) {}

} // namespace game::Config
