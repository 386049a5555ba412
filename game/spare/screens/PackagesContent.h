// Every package that there is, on the shelf or not, below each other. No tab shows them.
#pragma once

#include "engine/ui/RectTransform.h"
#include "game/screens/shop/GfitSubContentBase.h"

namespace game {

class PackagesContent : public ListedContent {
  public:
    void Refresh() override;
    REFLECT(PackagesContent, ListedContent)
};

// Keeps a title as wide as what it stands over.
class PackageTitle : public engine::Component {
  public:
    Ref<engine::RectTransform> content, title;
    void OnUpdate() override;
    REFLECT(PackageTitle, engine::Component, content, title)
};

} // namespace game
