#include "game/spare/ui/TextMeshLabel.h"

#include "engine/ui/painting/TextMesh.h"
#include "game/core/LanguageController.h"

namespace game {

REGISTER_COMPONENT(TextMeshLabel)

void TextMeshLabel::OnCreated() {
    auto& languages = LanguageController::Instance();
    languages.onLanguageChanged.Add(this, &TextMeshLabel::OnLanguageChanged);
    OnLanguageChanged(languages.currentLanguage());
}

void TextMeshLabel::OnDestroyed() {
    LanguageController::Instance().onLanguageChanged.Remove(this, &TextMeshLabel::OnLanguageChanged);
}

void TextMeshLabel::OnLanguageChanged(const std::string&) {
    if (Key == "gift006") Key = "mp52"; // the old key of the same text
    const Ref<TextMesh> textMesh = Get<TextMesh>();
    if (!textMesh) return;
    const std::string* text = LanguageController::Instance().Find(Key);
    textMesh->text = text ? *text : "文本丢失了";
}

void TextMeshLabel::SetKey(const std::string& key) {
    Key = key;
    OnLanguageChanged(LanguageController::Instance().currentLanguage());
}

} // namespace game
