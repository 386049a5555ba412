// The chat between the hunters. The player picks an emoji or a phrase, and the rival comments on what happens
// in the match. Each of them has one speech bubble; a new message replaces the old one.
#pragma once

#include "engine/frame/Routine.h"
#include "engine/ui/Image.h"
#include "game/hud/RobotChat.h"

namespace game {

class HuntChat : public Component {
  public:
    Ref<SceneObject> ChatBtn, ChatObj; // the button that opens the picker; the picker
    Ref<Image> ChatBtnImage;
    Color EnterChatColor, CloseChatColor; // of `ChatBtnImage`, while the rival may speak and while muted
    Ref<SceneObject> ChatShieldSwitch;    // the knob of the switch that mutes the rival
    Ref<SceneObject> playerAIChatObj, EmojiIcon, ChatIcon, AIEmojiIcon, AIChatIcon; // the bubbles
    Ref<Image> EmojiIconImage, AIEmojiIconImage;
    float seconds = 3; // how long a bubble is shown

    void ChatShow();
    void ChatClose();
    void ChatShieldClick();
    void ChatIconClick(int chatIcon); // an E_ChatIcon

    void OnEnabled() override;

    // Shows the rival's message after `delay` seconds, or only hides the last one if `line` is empty.
    void RivalSays(std::optional<ChatLine> line, float delay = 0);
    void HideBubbles();
    // Keeps the bubbles below the portraits. In a wide window, the portraits are at its edges during a turn,
    // and further in on the result panels.
    void PlaceAtEdges(bool isAtEdges);
    void MoveBelowResult(); // moves the chat down, below the result of the match
    void CloseChatNow();    // for the rest of the match

    static bool RivalMaySpeak(); // false if the player has muted the rival

    REFLECT(HuntChat, Component, ChatBtn, ChatObj, ChatBtnImage, EnterChatColor, CloseChatColor,
            ChatShieldSwitch, playerAIChatObj, EmojiIcon, ChatIcon, AIEmojiIcon, AIChatIcon, EmojiIconImage,
            AIEmojiIconImage, seconds, ChatShow, ChatClose, ChatShieldClick, ChatIconClick)

  private:
    struct Bubble {
        Ref<SceneObject> emoji, phrase;
        Ref<Image> emojiImage;
    };
    static Routine ShowMessage(Bubble bubble, std::optional<ChatLine> line, float delay, float duration);
    void ShowMuteSwitch(bool rivalMaySpeak, float duration);

    RoutineHandle playerMessageRoutine_, rivalMessageRoutine_;
};

} // namespace game
