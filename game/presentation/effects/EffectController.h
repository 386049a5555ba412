// Plays the short effects of a hunt: blood, dust, splinters. Each comes from the pool of its name and goes
// back there, so that a shot makes nothing new.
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
    // At the parent's origin. None, and once a line in the log, when there is no such effect: go on without
    // it.
    std::shared_ptr<EffectPlay> Play(EffectName name, Ref<SceneObject> parent, Vector3 size = Vector3(1));
    void PreLoad(EffectName name, Ref<SceneObject> parent); // one, hidden, before it is needed

    Ref<SceneObject> Original(EffectName name); // none when there is no such effect

    void Recover(Ref<EffectAbstract> effect);     // hidden, for the next play; nothing happens to an idle one
    void ClearEffectPool();                       // destroys them all, those that play too
    void ClearEffect(Ref<EffectAbstract> effect); // it belongs to nobody any more, and goes on
    void Pause(Ref<EffectAbstract> effect) { effect->Pause(); }
    void Stop(Ref<EffectAbstract> effect) { effect->Stop(); }

    Event<EffectAbstract&> onRecovered; // for whoever keeps a list of what plays

  private:
    struct Pool {
        std::shared_ptr<engine::Template> original;
        ObjectPool<EffectAbstract> copies;
    };
    Pool* PoolOf(EffectName name);

    std::unordered_map<EffectName, std::unique_ptr<Pool>> effectPool; // none: there is no such effect
    std::set<EffectName> missed_;                                     // named in the log
};

} // namespace game
