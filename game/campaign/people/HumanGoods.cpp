// What people wear and hold. For each place on the body, a level entry names a row of the table
// `TbAIGoodsData`.
#include "engine/assets/Template.h"
#include "engine/base/Log.h"
#include "game/campaign/people/AIGoods.h"
#include "game/campaign/people/HumanBase.h"
#include "game/campaign/people/HumanView.h"
#include "game/core/FormatText.h"
#include "game/core/Util.h"
#include "game/data/Rows.h"
#include "game/data/generated/Tables.h"
#include "game/resources/ResMgr.h"
#include "game/spare/core/Conversions.h"

namespace game {

static Ref<SceneObject> AttachGoods(const std::string& goodsID, const Transform& bodyPoint) {
    const Config::AIGoodsData* row =
        DataMgr::Instance().LevelTables->TbAIGoodsData.GetOrDefault(Util::ToInt(goodsID));
    auto modelTemplate =
        row ? AssetKit::ResMgr::Instance().LoadAssets<Template>(row->ModelRoute + "/" + row->Model) : nullptr;
    return modelTemplate ? Instantiate(modelTemplate->Original(), bodyPoint.object) : nullptr;
}

void HumanBase::PutOnGoods() {
    const struct {
        PartType type;
        const std::string &goodsID, &colour;
        Ref<Transform> point;
    } bodyPlaces[] = {
        {PartType::Head, AiInfo.headProp, AiInfo.headColor, view_->HeadPoint},
        {PartType::Face, AiInfo.faceProp, AiInfo.faceColor, view_->FacePoint},
        {PartType::LeftHand, AiInfo.leftHandProp, AiInfo.leftHandColor, view_->LeftHandPoint},
        {PartType::RightHand, AiInfo.rightHandProp, AiInfo.rightHandColor, view_->RightHandPoint},
        {PartType::Back, AiInfo.backProp, AiInfo.backColor, view_->BackPoint},
        {PartType::RealBack, AiInfo.realBackProp, AiInfo.realBackColor, view_->RealBackPoint},
    };
    for (const auto& [type, goodsID, colour, point] : bodyPlaces) {
        if (goodsID.empty() || !point) continue;
        const Ref<SceneObject> wornObject = AttachGoods(goodsID, *point);
        if (!wornObject) {
            Log::Error(
                FormatText("{0}: tbaigoodsdata has no row {1}, or its model is missing", Label(), goodsID));
            continue;
        }
        const Ref<AIGoods> goods = wornObject->GetOrAdd<AIGoods>();
        goods->Type = type;
        goods->owner = this;
        if (!colour.empty()) goods->SetColor(Util::ToColor(colour, '_'));
    }
}

} // namespace game
