// Lets the player choose a portrait. Those for members are only shown to members, or while a membership is on
// sale.

#include "game/core/LanguageController.h"
#include "game/player/Player.h"
#include "game/progression/shop/GoodsQueries.h"
#include "game/screens/rank/RankCells.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"
#include "game/ui/widgets/ListRows.h"
#include "game/ui/widgets/Pictures.h"
#include "game/ui/windows/UIController.h"

namespace game {
namespace {

bool IsMember() {
    return Player::player->IsVip() || Player::player->CheckHavePVPPremium();
}

class headItem : public Component {
  public:
    Ref<Image> headImage;
    Ref<SceneObject> selected, equiped; // the mark of the chosen portrait, and the crown of those for members

    std::shared_ptr<PortraitData> headdata;
    std::function<void(const std::string&)> callback;

    void Refresh(std::shared_ptr<PortraitData> portrait, std::function<void(const std::string&)> onChosen) {
        headdata = std::move(portrait);
        callback = std::move(onChosen);
        equiped->SetActive(headdata->isVIP);
        ShowPicture(headImage, kPortraits.Of(headdata->icon));
    }

    void OnClick() {
        if (!headdata->isVIP || IsMember())
            callback(headdata->icon);
        else
            BlackFlyTipSpawner::Show(Words("portrait_members"));
    }

    REFLECT(headItem, Component, headImage, selected, equiped, OnClick)
};

class ChangeHeadImagePopUI : public UIViewBase {
  public:
    Ref<headItem> HeadItem;
    Ref<SceneObject> HeadParent, HeadParentVip;

    void Refresh(const WinArgs& args) override {
        UIViewBase::Refresh(args);
        visibleItems_.clear();
        const bool areMemberPortraitsShown = IsMember() || GoodsQueries::HaveMembership();
        size_t commonCount = 0, memberCount = 0;
        for (const auto& [id, portrait] : Player::player->GetAllHeadImage()) {
            if (!portrait) continue; // the tables no longer contain it
            if (portrait->isVIP && !areMemberPortraitsShown) continue;
            headItem& item =
                portrait->isVIP ? memberItems_.At(memberCount++) : commonItems_.At(commonCount++);
            item.Refresh(portrait, [this](const std::string& name) { OnSelectImage(name); });
            visibleItems_.push_back(&item);
        }
        commonItems_.HideFrom(commonCount);
        memberItems_.HideFrom(memberCount);
        const std::string& currentPortrait = Player::player->HeadImage;
        OnSelectImage(currentPortrait.empty() ? "touxiang_5" : currentPortrait);
    }

    // Saves the chosen portrait and closes the window.
    void Close() {
        Equip();
        CloseSelf();
    }
    void OnPhysicalBack() override { Close(); }

    REFLECT(ChangeHeadImagePopUI, UIViewBase, HeadItem, HeadParent, HeadParentVip, Close)

  private:
    void OnSelectImage(const std::string& portraitName) {
        chosenPortraitName_ = portraitName;
        for (headItem* item : visibleItems_) item->selected->SetActive(item->headdata->icon == portraitName);
    }
    void Equip() { // saves the chosen portrait
        if (chosenPortraitName_ != Player::player->HeadImage)
            Player::player->ReplaceHeadImage(chosenPortraitName_);
    }

    ListRows<headItem> commonItems_{HeadItem, HeadParent}, memberItems_{HeadItem, HeadParentVip};
    std::vector<headItem*> visibleItems_;
    std::string chosenPortraitName_;
};

REGISTER_COMPONENT(headItem)
REGISTER_COMPONENT(ChangeHeadImagePopUI)

} // namespace
} // namespace game
