#include "game/screens/main/HunterMainCell.h"

#include <algorithm>

#include "engine/ui/Sprite.h"
#include "game/core/LanguageController.h"
#include "game/data/config/WorldTables.h"
#include "game/player/HunterPlayer.h"
#include "game/resources/ResMgr.h"

namespace game {

REGISTER_COMPONENT(HunterMainCell)

void HunterMainCell::Show(const HuntingGround& ground) {
    const LanguageController& words = LanguageController::Instance();
    AssetKit::ResMgr& assets = AssetKit::ResMgr::Instance();
    BgIcon->sprite = assets.LoadAssets<Sprite>("UI/NewHuntUI/HunterGround/" + ground.Pic);
    PreyIcon->sprite = assets.LoadAssets<Sprite>("UI/NewHuntUI/HunterGround/" + ground.PreyPic);
    Name->text = words.GetContent(ground.Name);
    NameNum->text = words.GetContent(ground.GroundName);
    Prize->text = words.GetContent("hunt_008") + " " + std::to_string(ground.Award);
    WinNum->text = "+" + std::to_string(ground.GetScore);
    LoseNum->text = std::to_string(ground.LoseScore);

    const HunterPlayer& hunter = *HunterPlayer::hunterPlayer;
    const auto& scores = hunter.HunterPlayerChapterDatas;
    auto own = std::find_if(scores.begin(), scores.end(), [&](const auto& row) { return row->ChapterID == ground.ID; });
    int score = own == scores.end() ? hunter.HunterScore : (*own)->Score;
    Score->text = std::to_string(score) + "/" + std::to_string(ground.MaxScore);
    Slider->SetValue(ground.MaxScore > 0 ? static_cast<float>(score) / static_cast<float>(ground.MaxScore) : 0);
}

} // namespace game
