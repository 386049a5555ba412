// Plays the short effects of a hunt, such as blood, dust and splinters. Each effect has a pool of copies, so
// that a shot doesn't have to create new ones.
#pragma once

#include <memory>
#include <set>
#include <unordered_map>

#include "game/core/Singleton.h"
#include "game/presentation/effects/EffectPlay.h"
#include "game/presentation/effects/ObjectPool.h"

namespace engine {
class Template;
}

namespace game {

class EffectController : public Singleton<EffectController> {
  public:
    // Plays the effect at the parent's origin. Returns null if it doesn't exist, which is logged once.
    std::shared_ptr<EffectPlay> Play(EffectName name, Ref<SceneObject> parent, Vector3 size = Vector3(1));
    void PreLoad(EffectName name, Ref<SceneObject> parent); // creates one hidden copy in advance

    Ref<SceneObject> Original(EffectName name); // the template's object, or null if the effect doesn't exist

    // Hides the effect and returns it to its pool; harmless if it is already there.
    void Recover(Ref<EffectAbstract> effect);
    void ClearEffectPool(); // destroys all copies, including those that are playing
    // Makes the pool forget the effect, which keeps playing. The caller must destroy it.
    void ClearEffect(Ref<EffectAbstract> effect);
    void Pause(Ref<EffectAbstract> effect) { effect->Pause(); }
    void Stop(Ref<EffectAbstract> effect) { effect->Stop(); }

    Event<EffectAbstract&> onRecovered; // for code that keeps a list of playing effects

  private:
    struct Pool {
        std::shared_ptr<Template> original;
        ObjectPool<EffectAbstract> copies;
    };
    Pool* PoolOf(EffectName name);

    std::unordered_map<EffectName, std::unique_ptr<Pool>> effectPool; // null for effects that don't exist
    std::set<EffectName> missingEffects_; // effects that don't exist, already logged
};

} // namespace game
