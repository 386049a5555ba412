// Names and titles of the bosses, by ID.
#pragma once

#include "engine/assets/DataObject.h"
#include "game/core/Common.h"

namespace game {

struct QELMinfo {
    std::string Bosstitle, Bossname, ID, SecondBosstitle, SecondBossName;
    REFLECT(QELMinfo, void, Bosstitle, Bossname, ID, SecondBosstitle, SecondBossName)
};

class QELMConfig : public DataObject {
  public:
    std::vector<QELMinfo> Info;
    const QELMinfo* FindConfig(std::string_view ID) const; // null if there is none

    REFLECT(QELMConfig, void, Info)
};

} // namespace game
