// Plays the opening timeline of the node, if it has one, on the rig that carries the hunter.
#include "engine/animation/TimelinePlayer.h"
#include "game/battle/HuntEvents.h"
#include "game/core/EventCenter.h"
#include "game/core/FormatText.h"
#include "game/duel/steps/Steps.h"
#include "game/resources/ResMgr.h"

namespace game {

Routine HuntShowBttleStartTimeline(HuntMatch&, const NodeInfo& node, E_RunPlace) {
    const E_BattleStartTimelineName timelineName = node.playerInfo.BattleStartTimelineName;
    Ref<SceneObject> roleObject = BattleController::Instance().roleTransform();
    auto timelinePlayer = roleObject ? roleObject->Get<TimelinePlayer>() : nullptr;
    if (timelineName != E_BattleStartTimelineName::Null && timelinePlayer)
        timelinePlayer->timeline = AssetKit::ResMgr::Instance().LoadAssets<Timeline>(
            "Hunt/BattleStartTimeline/" + ToText(timelineName));
    if (timelineName != E_BattleStartTimelineName::Null && timelinePlayer && timelinePlayer->timeline) {
        timelinePlayer->Play();
        EventCenter::Dispatch(ConstKey::Event_HunterBattleStartTimePlayEvent, true);
        co_await Until([timelinePlayer] { return !timelinePlayer || !timelinePlayer->Playing(); });
        EventCenter::Dispatch(ConstKey::Event_HunterBattleStartTimePlayEvent, false);
        co_await RealSeconds(1);
    }
    // Raised in every turn, because it also enables touches again.
    EventCenter::Dispatch(ConstKey::Event_HunterBattleStartEvent, false);
}

} // namespace game
