// The contents of the shop's four tabs. Diamonds, gold and chests fill the cards of their layouts, in the
// order of the table. The tab of packs creates a card for each pack on sale.
#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Text.h"
#include "game/core/EventCenter.h"
#include "game/core/LanguageController.h"
#include "game/player/HunterPlayer.h"
#include "game/player/Player.h"
#include "game/progression/ProgressionEvents.h"
#include "game/progression/shop/PurchaseSystem.h"
#include "game/screens/shop/GfitSubContentBase.h"
#include "game/screens/shop/ScrollViewDragToTarget.h"

namespace game {
namespace {

class CardsContent : public GfitSubContentBase {
  public:
    void Refresh() override {
        const auto cards = object->AllBelow<GoodsItemBase>(true);
        size_t filledCardCount = 0;
        int freeOrVideoCount = 0; // each free or video offer has its own cool-down
        for (PurchaseItem* item : PurchaseSystem::Instance().GetPurchaseItems(purchiseItemType())) {
            const auto payment = static_cast<HunterShopGetWayType>(item->m_data->Stype);
            const bool isFreeOrVideo =
                payment == HunterShopGetWayType::free || payment == HunterShopGetWayType::video;
            const int coolDownSlot = isFreeOrVideo ? freeOrVideoCount++ : 0;
            if (filledCardCount == cards.size() || !item->CanBeSold()) continue;
            GoodsItemBase& card = *cards[filledCardCount++];
            card.slot = coolDownSlot;
            card.object->SetActive(true);
            card.Refresh(*item);
        }
        for (; filledCardCount < cards.size(); ++filledCardCount)
            cards[filledCardCount]->object->SetActive(false);
    }
    REFLECT(CardsContent, GfitSubContentBase)

  protected:
    virtual PurchaseItemType purchiseItemType() const = 0;
};

class DiamondContent : public CardsContent {
    PurchaseItemType purchiseItemType() const override { return PurchaseItemType::Diamond; }

  public:
    REFLECT(DiamondContent, CardsContent)
};

class GoldContent : public CardsContent {
    PurchaseItemType purchiseItemType() const override { return PurchaseItemType::Gold; }

  public:
    void Refresh() override {
        // The factor is always 1, because nothing sets `CashFirstBuy` to false.
        for (PurchaseItem* item : PurchaseSystem::Instance().GetPurchaseItems(purchiseItemType()))
            item->SpecialDisCount = Player::player->CashFirstBuy ? 1 : 2;
        CardsContent::Refresh();
    }
    REFLECT(GoldContent, CardsContent)
};

class SpecialContent : public CardsContent {
    PurchaseItemType purchiseItemType() const override { return PurchaseItemType::Chest; }

  public:
    REFLECT(SpecialContent, CardsContent)
};

class GiftContent : public ListedContent {
  public:
    Ref<ScrollViewDragToTarget> scrollViewDragToTarget;
    Ref<SceneObject> showNoGoodsTip;
    Ref<Text> showNoGoodsTipText;

    void OnCreated() override {
        EventCenter::GetEvent(ConstKey::Event_RefreshGift)->Register(this, &GiftContent::Refresh);
        EventCenter::GetEvent(ConstKey::Event_UnShelfPackage)->Register(this, &GiftContent::UnShelfPackage);
    }

    void Refresh() override {
        std::vector<PurchaseItem*> items = PurchaseSystem::Instance().OnShelf();
        std::ranges::sort(items, [](const PurchaseItem* a, const PurchaseItem* b) {
            return a->m_data->ID < b->m_data->ID;
        });
        ShowItems(items);
        std::vector<Ref<SceneObject>> pages;
        for (size_t i = 0; i < items.size(); ++i) pages.push_back(cards.At(i).object);
        // Keeps the same card in front when others go, because the player may be about to tap its button.
        const auto frontPage = static_cast<size_t>(scrollViewDragToTarget->Page());
        const auto frontItem =
            frontPage < shownItems_.size() ? std::ranges::find(items, shownItems_[frontPage]) : items.end();
        scrollViewDragToTarget->ShowPages(
            pages, static_cast<int>(frontItem == items.end() ? frontPage : frontItem - items.begin()));
        shownItems_ = std::move(items);
        showNoGoodsTip->SetActive(shownItems_.empty());
        // The first text says that new grounds bring packs.
        const bool newGroundsBringPacks = HunterPlayer::hunterPlayer->CurLockChapter < 3;
        showNoGoodsTipText->text = Words(newGroundsBringPacks ? "hunt_262" : "hunt_263");
    }
    REFLECT(GiftContent, ListedContent, scrollViewDragToTarget, showNoGoodsTip, showNoGoodsTipText)

  private:
    void UnShelfPackage(Ref<PurchaseItem>) { Refresh(); } // called when a pack is no longer sold
    std::vector<PurchaseItem*> shownItems_;               // in the order of the cards
};

REGISTER_COMPONENT(DiamondContent)
REGISTER_COMPONENT(GoldContent)
REGISTER_COMPONENT(SpecialContent)
REGISTER_COMPONENT(GiftContent)

} // namespace
} // namespace game
