#include "game/hud/HuntChat.h"

#include "engine/frame/Tween.h"
#include "engine/ui/Text.h"
#include "game/battle/BattleHuntUICtrl.h"
#include "game/battle/Kept.h"
#include "game/core/LanguageController.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/widgets/Pictures.h"

namespace game {

REGISTER_COMPONENT(HuntChat)

bool HuntChat::RivalMaySpeak() {
    if (auto* windows = BattleController::Instance().GetCtrl<BattleHuntUICtrl>())
        return windows->IsShieldChat;
    return kRivalMaySpeak;
}

void HuntChat::OnEnabled() {
    ShowSwitch(RivalMaySpeak(), 0);
}

void HuntChat::ShowSwitch(bool maySpeak, float length) {
    ChatBtnImage->color = maySpeak ? EnterChatColor : CloseChatColor;
    TweenLocalAxis(ChatShieldSwitch->transform, 0, maySpeak ? 38.0f : -38.0f, length).RealTime();
}

void HuntChat::ChatShow() {
    ShowSwitch(RivalMaySpeak(), 0); // may have been changed in the chat of the dice window
    Appear(ChatObj, !ChatObj->ActiveSelf());
}

void HuntChat::ChatClose() {
    Appear(ChatObj, false);
}

void HuntChat::ChatShieldClick() {
    bool maySpeak = !RivalMaySpeak();
    if (auto* windows = BattleController::Instance().GetCtrl<BattleHuntUICtrl>())
        windows->IsShieldChat = maySpeak;
    kRivalMaySpeak = maySpeak;
    ShowSwitch(maySpeak, 0.2f);
}

void HuntChat::ChatIconClick(int chatIcon) {
    player_.Stop();
    player_ = StartRoutine(this, Say({EmojiIcon, ChatIcon, EmojiIconImage},
                                     ChatLine::Of(static_cast<E_ChatIcon>(chatIcon)), 0, seconds));
    ChatClose();
}

void HuntChat::RivalSays(std::optional<ChatLine> line, float delay) {
    rival_.Stop();
    rival_ = StartRoutine(this, Say({AIEmojiIcon, AIChatIcon, AIEmojiIconImage}, line, delay, seconds));
}

Routine HuntChat::Say(Bubble bubble, std::optional<ChatLine> line, float delay, float stays) {
    Appear(bubble.emoji, false);
    Appear(bubble.phrase, false);
    if (!line) co_return;
    if (delay > 0) co_await RealSeconds(delay);
    if (line->phrase.empty()) {
        ShowPicture(bubble.face, "NewHuntUI/Common/" + line->emoji);
    } else {
        bubble.phrase->Child(0)->Get<Text>()->text = Words(line->phrase);
    }
    const Ref<SceneObject>& shown = line->phrase.empty() ? bubble.emoji : bubble.phrase;
    Appear(shown, true);
    co_await RealSeconds(stays);
    Appear(shown, false);
}

void HuntChat::HideBubbles() {
    player_.Stop();
    rival_.Stop();
    for (const Ref<SceneObject>& bubble : {EmojiIcon, ChatIcon, AIEmojiIcon, AIChatIcon})
        Appear(bubble, false);
}

void HuntChat::PlaceAtEdges(bool on) {
    constexpr float kLayoutWidth = 2160;
    auto* rect = RectOf(playerAIChatObj.Get());
    rect->SetAnchors({on ? 0 : 0.5f, 0}, {on ? 1 : 0.5f, 1});
    rect->SetSizeDelta({on ? 0 : kLayoutWidth, 0});
}

void HuntChat::MoveBelowResult() {
    playerAIChatObj->transform->SetLocalPosition({0, -166, 0});
    RectTransform& chat = *RectOf(ChatObj.Get()); // next to its button, which is at the lower edge
    chat.SetAnchors(Vector2(0), Vector2(0));
    chat.SetAnchoredPosition({chat.AnchoredPosition().x, 303});
}

void HuntChat::CloseChatNow() {
    HideBubbles();
    ChatClose();
    Appear(ChatBtn, false);
}

} // namespace game
