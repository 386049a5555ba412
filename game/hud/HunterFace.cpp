#include "game/hud/HunterFace.h"

#include "game/battle/BattleHuntController.h"
#include "game/core/FormatText.h"
#include "game/player/HunterPlayer.h"
#include "game/player/Player.h"
#include "game/ui/widgets/Pictures.h"

namespace game {

HunterFace HunterFace::Player() {
    const game::Player& player = *game::Player::player;
    return {player.HeadImage, player.nickName, HunterPlayer::hunterPlayer->HunterScore_InBattleShow};
}

HunterFace HunterFace::Rival() {
    const auto& robot = Hunt().HunterRobot;
    return robot ? HunterFace{robot->HeadImage, robot->NickName, robot->HunterScore} : HunterFace();
}

void HunterFace::ShowHead(const Ref<Image>& portrait) const {
    ShowPicture(portrait, kPortraits.Of(head));
}

void HunterFace::ShowName(const Ref<Text>& nickname) const {
    nickname->plain = true; // no markup, because players choose their names
    nickname->text = name;
}

void HunterFace::Show(const Ref<Image>& portrait, const Ref<Text>& nickname,
                      const Ref<Text>& totalScore) const {
    ShowHead(portrait);
    ShowName(nickname);
    totalScore->text = Grouped(score);
}

} // namespace game
