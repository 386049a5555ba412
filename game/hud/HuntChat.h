// The chat of the two hunters: the player picks a face or a phrase, the rival answers when something moves
// him. Each side has one bubble; a new word takes the place of the last one.
#pragma once

#include "engine/frame/Routine.h"
#include "engine/ui/Image.h"
#include "game/hud/RobotChat.h"

namespace game {

class HuntChat : public engine::Component {
  public:
    Ref<SceneObject> ChatBtn, ChatObj; // opens the picker; the picker
    Ref<Image> ChatBtnImage;
    Color EnterChatColor, CloseChatColor; // of that: the rival may speak, or not
    Ref<SceneObject> ChatShieldSwitch;    // the knob that says so
    Ref<SceneObject> playerAIChatObj, EmojiIcon, ChatIcon, AIEmojiIcon, AIChatIcon; // the bubbles
    Ref<Image> EmojiIconImage, AIEmojiIconImage;
    float seconds = 3; // that a bubble stays

    void ChatShow();
    void ChatClose();
    void ChatShieldClick();
    void ChatIconClick(int chatIcon); // an E_ChatIcon

    void OnEnabled() override;

    // `delay`: nobody answers at once.
    void RivalSays(std::optional<ChatLine> line, float delay = 0);
    void HideBubbles();
    // Below the portraits: a wide window has the hunt's at its edges, and those of the results further in.
    void StandAtEdges(bool on);
    void MakeRoom();     // the match's result stands above them from now on
    void CloseChatNow(); // for the rest of the match

    static bool RivalMaySpeak(); // the player's choice

    REFLECT(HuntChat, engine::Component, ChatBtn, ChatObj, ChatBtnImage, EnterChatColor, CloseChatColor,
            ChatShieldSwitch, playerAIChatObj, EmojiIcon, ChatIcon, AIEmojiIcon, AIChatIcon, EmojiIconImage,
            AIEmojiIconImage, seconds, ChatShow, ChatClose, ChatShieldClick, ChatIconClick)

  private:
    struct Bubble {
        Ref<SceneObject> emoji, phrase;
        Ref<Image> face;
    };
    static Routine Say(Bubble bubble, std::optional<ChatLine> line, float delay, float stays);
    void ShowSwitch(bool maySpeak, float seconds);

    RoutineHandle player_, rival_;
};

} // namespace game
