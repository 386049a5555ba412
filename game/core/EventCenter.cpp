#include "game/core/EventCenter.h"

#include <unordered_map>

#include "game/core/GameDebug.h"

namespace game {

std::unique_ptr<GameEventBase>& EventCenter::Slot(std::string_view name) {
    static std::unordered_map<std::string, std::unique_ptr<GameEventBase>> events;
    return events[std::string(name)];
}

void EventCenter::LogClash(const GameEventBase& event) {
    GameDebug::LogError("EventID:" + event.ID + "的类型是" + engine::ReadableName(typeid(event).name()));
}

void EventCenter::Clear(std::string_view name) {
    if (auto& event = Slot(name)) event->Clear();
}

} // namespace game
