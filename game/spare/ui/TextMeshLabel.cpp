#include "game/spare/ui/TextMeshLabel.h"

#include "engine/ui/painting/TextMesh.h"
#include "game/core/LanguageController.h"

namespace game {

REGISTER_COMPONENT(TextMeshLabel)

void TextMeshLabel::OnCreated() {
    auto& texts = LanguageController::Instance();
    texts.onLanguageChanged.Add(this, &TextMeshLabel::OnLanguageChanged);
    OnLanguageChanged(texts.currentLanguage());
}

void TextMeshLabel::OnDestroyed() {
    LanguageController::Instance().onLanguageChanged.Remove(this, &TextMeshLabel::OnLanguageChanged);
}

void TextMeshLabel::OnLanguageChanged(const std::string&) {
    if (Key == "gift006") Key = "mp52"; // the old key of the same text
    const Ref<TextMesh> shown = Get<TextMesh>();
    if (!shown) return;
    const std::string* found = LanguageController::Instance().Find(Key);
    shown->text = found ? *found : "文本丢失了";
}

void TextMeshLabel::SetKey(const std::string& key) {
    Key = key;
    OnLanguageChanged(LanguageController::Instance().currentLanguage());
}

} // namespace game
