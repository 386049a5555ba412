// Links in texts: a whole label, or the parts of a text between <a href=address> and </a>. Only web addresses
// are opened.
#pragma once

#include <string>
#include <vector>

#include "engine/ui/PointerEvent.h"
#include "engine/ui/Text.h"
#include "game/core/Common.h"

namespace game {

class HyperlinkText : public Component, public PointerClickHandler {
  public:
    std::string mLink;
    void OnPointerClick(PointerEvent& event) override;
    REFLECT(HyperlinkText, Component, mLink)
};

class HyperlinkText1 : public Text, public PointerClickHandler {
  public:
    struct HyperlinkInfo {
        int startIndex, endIndex; // positions among the visible characters
        std::string linkUrl;
    };
    Event<std::string> onHrefClick; // passes the address; the first handler opens it

    // Returns the text with its links coloured instead of marked up, and stores their positions.
    std::string GetDealedText(std::string source);
    const std::vector<HyperlinkInfo>& Links() const { return hrefInfos; }

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    bool LooksDifferent() override;
    void OnPointerClick(PointerEvent& event) override;
    REFLECT(HyperlinkText1, Text, onHrefClick)

  private:
    void OnHyperlinkTextInfo(std::string address); // opens the link
    std::string formattedText_;                    // the text as last written by `GetDealedText`
    std::vector<HyperlinkInfo> hrefInfos;          // the links in the text
};

} // namespace game
