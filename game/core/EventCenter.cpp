#include "game/core/EventCenter.h"

#include <map>

#include "game/core/GameDebug.h"
#include "game/core/Singleton.h"

namespace game {

namespace {

struct Events : Singleton<Events> {
    std::map<std::string, std::unique_ptr<GameEventBase>, std::less<>> eventsByName;
};

} // namespace

std::unique_ptr<GameEventBase>& EventCenter::EventSlot(std::string_view name) {
    auto& events = Events::Instance().eventsByName;
    auto found = events.find(name);
    if (found == events.end()) found = events.emplace(name, nullptr).first;
    return found->second;
}

void EventCenter::LogTypeClash(const GameEventBase& event) {
    GameDebug::LogError("EventID:" + event.ID + "的类型是" + ReadableName(typeid(event).name()));
}

void EventCenter::Clear(std::string_view name) {
    if (auto& event = EventSlot(name)) event->Clear();
}

} // namespace game
