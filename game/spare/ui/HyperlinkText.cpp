#include "game/spare/ui/HyperlinkText.h"

#include <regex>

#include "engine/scene/SceneObject.h"
#include "engine/services/Application.h"
#include "game/core/GameDebug.h"

namespace game {

REGISTER_COMPONENT(HyperlinkText)
REGISTER_COMPONENT(HyperlinkText1)

void HyperlinkText::OnPointerClick(PointerEvent&) {
    GameDebug::Log("超链接信息：" + mLink);
    Application::OpenAddress(mLink);
}

std::string HyperlinkText1::GetDealedText(std::string source) {
    static const std::regex linkPattern("<a href=([^>\\n\\s]+)>([\\s\\S]*?)</a>");
    hrefInfos.clear();
    std::string formattedText, originalText = text;
    auto measureFormattedText = [&] { // the label counts its characters without the markup
        text = formattedText;
        return CharacterCount();
    };
    auto copyStart = source.cbegin();
    for (std::sregex_iterator match(source.begin(), source.end(), linkPattern), end; match != end; ++match) {
        formattedText.append(copyStart, (*match)[0].first);
        int startIndex = measureFormattedText();
        formattedText += "<color=#ffb72b>" + (*match)[2].str() + "</color>";
        hrefInfos.push_back({startIndex, measureFormattedText(), (*match)[1]});
        copyStart = (*match)[0].second;
    }
    text = originalText;
    return formattedText.append(copyStart, source.cend());
}

void HyperlinkText1::OnCreated() {
    Text::OnCreated();
    LooksDifferent();
}

void HyperlinkText1::OnEnabled() {
    Text::OnEnabled();
    onHrefClick.Add(this, &HyperlinkText1::OnHyperlinkTextInfo);
}

void HyperlinkText1::OnDisabled() {
    onHrefClick.Remove(this, &HyperlinkText1::OnHyperlinkTextInfo);
    Text::OnDisabled();
}

bool HyperlinkText1::LooksDifferent() {
    if (text != formattedText_) text = formattedText_ = GetDealedText(text);
    return Text::LooksDifferent();
}

void HyperlinkText1::OnPointerClick(PointerEvent& event) {
    Vector2 point = event.In(*Rectangle());
    for (const HyperlinkInfo& link : std::vector<HyperlinkInfo>(hrefInfos))
        for (int i = link.startIndex; i < link.endIndex; ++i) {
            if (!CharacterRect(i).Contains(point)) continue;
            onHrefClick.Raise(link.linkUrl);
            break;
        }
}

void HyperlinkText1::OnHyperlinkTextInfo(std::string address) {
    Application::OpenAddress(address);
}

} // namespace game
