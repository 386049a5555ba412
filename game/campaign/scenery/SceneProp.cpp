#include "game/campaign/scenery/SceneProp.h"

#include "engine/base/Log.h"
#include "game/battle/BattleController.h"
#include "game/battle/BattleEffectCtrl.h"
#include "game/campaign/CampaignEvents.h"
#include "game/core/EventCenter.h"
#include "game/presentation/effects/EffectPlay.h"
#include "game/presentation/sound/AudioManager.h"

namespace game {

REGISTER_COMPONENT(SceneProp)

void SceneProp::Init() {
    isBroken = false;
    ShowWholeOrBroken();
}

void SceneProp::ShowWholeOrBroken() {
    if (whole) whole->SetActive(!isBroken);
    if (broken) broken->SetActive(isBroken);
}

void SceneProp::Break() {
    if (std::exchange(isBroken, true)) return;
    ShowWholeOrBroken();
    if (!sound.empty()) {
        AudioManager::Instance().PlayAt(EAudioChannel::Effect, EAudioLayer::Battle_Effect, object, sound,
                                        false, true, 1, true, 200);
        if (auto* effects = Battle().effects)
            if (auto breakEffect = effects->Play(effect, transform->Position()))
                breakEffect->SetDispear(true);
    }
    if (model) model->DisptchEvent();
}

void SceneProp::JudgePredicate(const std::string& eventName,
                               const std::function<void(Older::PropsEvent&)>& onGetDisptchEvent,
                               Older::PropsEvent& event, const std::string& eventIDToSend,
                               const std::string&) {
    if (eventName != "Break" || !isBroken) return;
    onGetDisptchEvent(event);
    EventCenter::Dispatch(ConstKey::Event_PropsEvent, eventIDToSend.empty() ? eventName : eventIDToSend,
                          model);
}

void SceneProp::OnEventGet(const std::string& actionName, Ref<PropsModel>, const std::string& argument,
                           const std::string&) {
    if (!World::Current().CallByName(object, actionName, argument))
        Log::Error(Label() + ": none of its components handles " + actionName);
}

} // namespace game
