// The view of most props: it breaks when it is shot, does what it is told, and tells the others.
//
// An action that it is told is a handler of one of its components: "Break", "FlashLight", "Play". An event
// that it tells is called "Break", too, or whatever the level says.
#pragma once

#include <string>

#include "game/campaign/scenery/PropsModel.h"
#include "game/presentation/effects/EffectName.h"
#include "game/world/animals/IHitObject.h"

namespace game {

class SceneProp : public PropsView, public IHitObject {
  public:
    MaybeRef<SceneObject> whole, broken; // what is seen before and after
    EffectName effect{};                 // when it breaks, if it has a `sound` for it
    std::string sound;
    bool isBroken = false;

    void Break();
    void Init() override; // as good as new
    void OnHit(Bullet&, const engine::RayHit&) override { Break(); }
    void JudgePredicate(const std::string& id,
                        const std::function<void(Older::PropsEvent&)>& onGetDisptchEvent,
                        Older::PropsEvent& event, const std::string& arg1, const std::string& arg2) override;
    void OnEventGet(const std::string& id, Ref<PropsModel> from, const std::string& arg1,
                    const std::string& arg2) override;

    REFLECT(SceneProp, PropsView, whole, broken, effect, sound, Break)

  private:
    void Show();
};

} // namespace game
