#include "game/ui/widgets/Label.h"

#include "engine/ui/Text.h"
#include "game/core/LanguageController.h"

namespace game {

REGISTER_COMPONENT(Label)

void Label::OnCreated() {
    auto& languages = LanguageController::Instance();
    languages.onLanguageChanged.Add(this, &Label::OnLanguageChanged);
    OnLanguageChanged(languages.currentLanguage());
}

void Label::OnDestroyed() {
    LanguageController::Instance().onLanguageChanged.Remove(this, &Label::OnLanguageChanged);
}

void Label::OnLanguageChanged(const std::string&) {
    if (Key == "gift006") Key = "mp52"; // the old key of the same text
    Ref<Text> text = Get<Text>();
    if (!text) return;
    const std::string* translation = LanguageController::Instance().Find(Key);
    text->text = translation ? *translation : StringDefault.empty() ? "文本丢失了" : StringDefault;
    if (translation && isUpper)
        for (char& c : text->text)
            if (c >= 'a' && c <= 'z') c = static_cast<char>(c - 'a' + 'A');
}

void Label::SetKey(const std::string& key) {
    Key = key;
    if (Ref<Text> text = Get<Text>()) text->text = Words(key);
}

} // namespace game
