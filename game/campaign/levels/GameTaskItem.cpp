#include "game/campaign/levels/GameTaskItem.h"

#include "game/core/EventCenter.h"
#include "game/world/WorldEvents.h"

namespace game {

GameTaskItem::GameTaskItem(const TaskItem& asked) : item(asked) {
    EventCenter::GetEvent(ConstKey::Event_AiDead)->Register(this, &GameTaskItem::OnAiDead);
}

GameTaskItem::~GameTaskItem() {
    EventCenter::GetEvent(ConstKey::Event_AiDead)->Unregister(this, &GameTaskItem::OnAiDead);
}

} // namespace game
