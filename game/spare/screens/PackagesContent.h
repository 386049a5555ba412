// Lists all packs that don't belong to a holiday, even if they aren't on sale now. No tab uses it.
#pragma once

#include "engine/ui/RectTransform.h"
#include "game/screens/shop/GfitSubContentBase.h"

namespace game {

class PackagesContent : public ListedContent {
  public:
    void Refresh() override;
    REFLECT(PackagesContent, ListedContent)
};

// Keeps a title as wide as the content below it.
class PackageTitle : public Component {
  public:
    Ref<RectTransform> content, title;
    void OnUpdate() override;
    REFLECT(PackageTitle, Component, content, title)
};

} // namespace game
