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
        size_t filled = 0;
        int offers = 0; // each free or video offer has its own cool-down
        for (PurchaseItem* good : PurchaseSystem::Instance().GetPurchaseItems(purchiseItemType())) {
            const auto way = static_cast<HunterShopGetWayType>(good->m_data->Stype);
            const bool isOffer = way == HunterShopGetWayType::free || way == HunterShopGetWayType::video;
            const int slot = isOffer ? offers++ : 0;
            if (filled == cards.size() || !good->CanBeSold()) continue;
            GoodsItemBase& card = *cards[filled++];
            card.slot = slot;
            card.object->SetActive(true);
            card.Refresh(*good);
        }
        for (; filled < cards.size(); ++filled) cards[filled]->object->SetActive(false);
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
        for (PurchaseItem* good : PurchaseSystem::Instance().GetPurchaseItems(purchiseItemType()))
            good->SpecialDisCount = Player::player->CashFirstBuy ? 1 : 2;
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
        std::vector<PurchaseItem*> goods = PurchaseSystem::Instance().OnShelf();
        std::ranges::sort(goods, [](const PurchaseItem* a, const PurchaseItem* b) {
            return a->m_data->ID < b->m_data->ID;
        });
        Show(goods);
        std::vector<Ref<SceneObject>> pages;
        for (size_t i = 0; i < goods.size(); ++i) pages.push_back(cards.At(i).object);
        // Keeps the same card in front when others go, because the player may be about to tap its button.
        const auto page = static_cast<size_t>(scrollViewDragToTarget->Page());
        const auto inFront = page < goods_.size() ? std::ranges::find(goods, goods_[page]) : goods.end();
        scrollViewDragToTarget->ShowPages(
            pages, static_cast<int>(inFront == goods.end() ? page : inFront - goods.begin()));
        goods_ = std::move(goods);
        showNoGoodsTip->SetActive(goods_.empty());
        // The first text says that new grounds bring packs.
        const bool moreToCome = HunterPlayer::hunterPlayer->CurLockChapter < 3;
        showNoGoodsTipText->text = Words(moreToCome ? "hunt_262" : "hunt_263");
    }
    REFLECT(GiftContent, ListedContent, scrollViewDragToTarget, showNoGoodsTip, showNoGoodsTipText)

  private:
    void UnShelfPackage(Ref<PurchaseItem>) { Refresh(); }
    std::vector<PurchaseItem*> goods_; // in the order of the cards
};

REGISTER_COMPONENT(DiamondContent)
REGISTER_COMPONENT(GoldContent)
REGISTER_COMPONENT(SpecialContent)
REGISTER_COMPONENT(GiftContent)

} // namespace
} // namespace game
