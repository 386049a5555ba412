// Puts a role back on its spawn point.
#pragma once

#include "game/campaign/CampaignEvents.h"
#include "game/campaign/levels/PointGroup.h"
#include "game/core/EventCenter.h"

namespace game {

class BirthElement : public IElement {
  public:
    explicit BirthElement(IRole& role) : owner(role) {}

    const PVPPointItem* currentPoint = nullptr; // null: the role stays where it is
    void BirthAtFirst() {
        if (!currentPoint) return;
        owner.view()->SetPosition(currentPoint->point);
        owner.view()->SetEulerAngles(currentPoint->rotate);
    }
    void Rebirth() {
        EventCenter::Dispatch(ConstKey::Event_PVP_OnRoleRebirth, &owner);
        BirthAtFirst();
    }
    void Teleporting() { BirthAtFirst(); }

  private:
    IRole& owner; // the role that is put back
};

} // namespace game
