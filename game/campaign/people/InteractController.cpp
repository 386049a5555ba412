#include "game/campaign/people/InteractController.h"

#include <algorithm>

#include "game/campaign/CampaignEvents.h"
#include "game/campaign/people/HumanBase.h"
#include "game/core/EventCenter.h"
#include "game/core/GamePlay.h"

namespace game {

InteractController::InteractController(HumanBase& ai) : owner_(ai) {
    Ref<GamePlay> gamePlay = GamePlay::Instance();
    if (gamePlay && ai.LooksForPeople()) gamePlay->OnGameUpdate.Add(this, &InteractController::OnGameUpdate);
    EventCenter::GetEvent(ConstKey::Event_AI_Interaction)
        ->Register(this, &InteractController::OnReciveAIEvent);
}

void InteractController::OnGameUpdate() {
    if (owner_.isDead() || pauseInteract) return;
    const Ref<AIBase> visiblePerson = owner_.IsSeeSpecialAI();
    if (!visiblePerson || std::ranges::find(InteractionList, visiblePerson) != InteractionList.end()) return;
    InteractionList.push_back(visiblePerson);
    pauseInteract = true;
    owner_.DoSendInteract(visiblePerson);
}

void InteractController::OnReciveAIEvent(Ref<AIBase> sender, Ref<AIBase> target, AIEventName eventName) {
    if (target != &owner_) return;
    InteractionList.push_back(sender); // so that they don't greet each other again
    owner_.DoResponseInteract(sender, eventName);
}

} // namespace game
