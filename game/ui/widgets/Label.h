// Binds a text on the screen to a language key, so that it follows the player's language.
#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class Label : public Component {
  public:
    std::string Key;
    std::string StringDefault; // shown when the key has no text
    bool isUpper = false;

    void SetKey(const std::string& key);

    void OnCreated() override;
    void OnDestroyed() override;

    REFLECT(Label, Component, Key, StringDefault, isUpper)

  private:
    void OnLanguageChanged(const std::string& language);
};

} // namespace game
