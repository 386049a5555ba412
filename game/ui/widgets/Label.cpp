#include "game/ui/widgets/Label.h"

#include "engine/ui/Text.h"
#include "game/core/LanguageController.h"

namespace game {

REGISTER_COMPONENT(Label)

void Label::OnCreated() {
    auto& texts = LanguageController::Instance();
    texts.onLanguageChanged.Add(this, &Label::OnLanguageChanged);
    OnLanguageChanged(texts.currentLanguage());
}

void Label::OnDestroyed() {
    LanguageController::Instance().onLanguageChanged.Remove(this, &Label::OnLanguageChanged);
}

void Label::OnLanguageChanged(const std::string&) {
    if (Key == "gift006") Key = "mp52"; // the old key of the same text
    Ref<Text> shown = Get<Text>();
    if (!shown) return;
    const std::string* found = LanguageController::Instance().Find(Key);
    shown->text = found ? *found : StringDefault.empty() ? "文本丢失了" : StringDefault;
    if (found && isUpper)
        for (char& c : shown->text)
            if (c >= 'a' && c <= 'z') c = static_cast<char>(c - 'a' + 'A');
}

void Label::SetKey(const std::string& key) {
    Key = key;
    if (Ref<Text> shown = Get<Text>()) shown->text = Words(key);
}

} // namespace game
