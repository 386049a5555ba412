// The view of most props. It breaks when it is shot, carries out the actions of events, and sends events
// itself.
//
// An action is a handler of one of its components, such as "Break", "FlashLight" or "Play". When it breaks,
// it sends the event "Break", or the one that the level names instead. `Older::PropsEvent` is an event in the
// level format from before `LevelInfo`, which props still use.
#pragma once

#include <string>

#include "game/campaign/scenery/PropsModel.h"
#include "game/presentation/effects/EffectName.h"
#include "game/world/animals/IHitObject.h"

namespace game {

class SceneProp : public PropsView, public IHitObject {
  public:
    MaybeRef<SceneObject> whole, broken; // shown before and after it breaks
    EffectName effect{};                 // plays when it breaks, but only if there is a `sound`
    std::string sound;
    bool isBroken = false;

    void Break();
    void Init() override; // repairs it
    void OnHit(Bullet&, const RayHit&) override { Break(); }
    // Calls `onGetDisptchEvent` if the event with this ID has happened.
    void JudgePredicate(const std::string& eventName,
                        const std::function<void(Older::PropsEvent&)>& onGetDisptchEvent,
                        Older::PropsEvent& event, const std::string& eventIDToSend,
                        const std::string& arg2) override;
    void OnEventGet(const std::string& actionName, Ref<PropsModel> sender, const std::string& argument,
                    const std::string& arg2) override;

    REFLECT(SceneProp, PropsView, whole, broken, effect, sound, Break)

  private:
    void ShowWholeOrBroken();
};

} // namespace game
