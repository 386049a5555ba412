// Shows the text of a key on a `TextMesh`, in the player's language.
#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "game/core/Common.h"

namespace game {

class TextMeshLabel : public Component {
  public:
    std::string Key;

    void SetKey(const std::string& key);

    void OnCreated() override;
    void OnDestroyed() override;

    REFLECT(TextMeshLabel, Component, Key)

  private:
    void OnLanguageChanged(const std::string& language);
};

} // namespace game
