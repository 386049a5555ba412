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
    if (auto* huntUi = BattleController::Instance().GetCtrl<BattleHuntUICtrl>()) return huntUi->IsShieldChat;
    return kRivalMaySpeak;
}

void HuntChat::OnEnabled() {
    ShowMuteSwitch(RivalMaySpeak(), 0);
}

void HuntChat::ShowMuteSwitch(bool rivalMaySpeak, float duration) {
    ChatBtnImage->color = rivalMaySpeak ? EnterChatColor : CloseChatColor;
    TweenLocalAxis(ChatShieldSwitch->transform, 0, rivalMaySpeak ? 38.0f : -38.0f, duration).RealTime();
}

void HuntChat::ChatShow() {
    ShowMuteSwitch(RivalMaySpeak(), 0); // may have been changed in the chat of the dice window
    Appear(ChatObj, !ChatObj->ActiveSelf());
}

void HuntChat::ChatClose() {
    Appear(ChatObj, false);
}

void HuntChat::ChatShieldClick() {
    bool isChatAllowed = !RivalMaySpeak();
    if (auto* huntUi = BattleController::Instance().GetCtrl<BattleHuntUICtrl>())
        huntUi->IsShieldChat = isChatAllowed;
    kRivalMaySpeak = isChatAllowed;
    ShowMuteSwitch(isChatAllowed, 0.2f);
}

void HuntChat::ChatIconClick(int chatIcon) {
    playerMessageRoutine_.Stop();
    playerMessageRoutine_ =
        StartRoutine(this, ShowMessage({EmojiIcon, ChatIcon, EmojiIconImage},
                                       ChatLine::Of(static_cast<E_ChatIcon>(chatIcon)), 0, seconds));
    ChatClose();
}

void HuntChat::RivalSays(std::optional<ChatLine> line, float delay) {
    rivalMessageRoutine_.Stop();
    rivalMessageRoutine_ =
        StartRoutine(this, ShowMessage({AIEmojiIcon, AIChatIcon, AIEmojiIconImage}, line, delay, seconds));
}

Routine HuntChat::ShowMessage(Bubble bubble, std::optional<ChatLine> line, float delay, float duration) {
    Appear(bubble.emoji, false);
    Appear(bubble.phrase, false);
    if (!line) co_return;
    if (delay > 0) co_await RealSeconds(delay);
    if (line->phrase.empty()) {
        ShowPicture(bubble.emojiImage, "NewHuntUI/Common/" + line->emoji);
    } else {
        bubble.phrase->Child(0)->Get<Text>()->text = Words(line->phrase);
    }
    const Ref<SceneObject>& visibleBubble = line->phrase.empty() ? bubble.emoji : bubble.phrase;
    Appear(visibleBubble, true);
    co_await RealSeconds(duration);
    Appear(visibleBubble, false);
}

void HuntChat::HideBubbles() {
    playerMessageRoutine_.Stop();
    rivalMessageRoutine_.Stop();
    for (const Ref<SceneObject>& bubble : {EmojiIcon, ChatIcon, AIEmojiIcon, AIChatIcon})
        Appear(bubble, false);
}

void HuntChat::PlaceAtEdges(bool isAtEdges) {
    constexpr float kLayoutWidth = 2160;
    auto* rect = RectOf(playerAIChatObj.Get());
    rect->SetAnchors({isAtEdges ? 0 : 0.5f, 0}, {isAtEdges ? 1 : 0.5f, 1});
    rect->SetSizeDelta({isAtEdges ? 0 : kLayoutWidth, 0});
}

void HuntChat::MoveBelowResult() {
    playerAIChatObj->transform->SetLocalPosition({0, -166, 0});
    RectTransform& pickerRect = *RectOf(ChatObj.Get()); // next to its button, which is at the lower edge
    pickerRect.SetAnchors(Vector2(0), Vector2(0));
    pickerRect.SetAnchoredPosition({pickerRect.AnchoredPosition().x, 303});
}

void HuntChat::CloseChatNow() {
    HideBubbles();
    ChatClose();
    Appear(ChatBtn, false);
}

} // namespace game
