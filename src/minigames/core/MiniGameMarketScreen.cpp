/*
 * Fills two product groups from a minigame's settings and shows how much of one currency the
 * player holds. SetUp picks the currency and the goods once, before the page is shown. OnShow then
 * follows inventory and purchase changes, whose handlers work out the count and the goods again
 * from those two fields.
 */
#include "core/ui/ImageExtensions.h"
#include "inventory/IInventoryController.h"
#include "minigames/core/MiniGamePageScreen.h"
#include "minigames/dice/MiniGameDiceSettings.h"
#include "shop/screens/ShopGroupWidget.h"

namespace Corvane {

ENUMERATION(MiniGameMarketKind, Tickets, // for gems, or for nothing
    Exchange) // other things, for what the Dice Feast gives

/// Sells what belongs to a minigame.
class MiniGameMarketScreen final : public MiniGamePageScreen {
    DESCRIBED(MiniGameMarketScreen, MiniGamePageScreen)
    FIELD(MiniGameMarketKind, m_Kind) = MiniGameMarketKind::Tickets;
    FIELD(eng::Handle<ShopGroupWidget>, m_Products);
    FIELD(eng::Handle<ShopGroupWidget>, m_Packs); // may be none
    FIELD(eng::Handle<eng::Image>, m_CurrencyIcon); // what the player has of it
    FIELD(eng::Handle<TextHandler>, m_CurrencyCount);
    ItemSettingsID m_Currency;
    std::vector<ShopProductSettingsId> m_Goods;

    eng::Task<> SetUp(const MiniGameBaseSettings& settings) override
    {
        const auto* dice = dynamic_cast<const MiniGameDiceSettings*>(&settings);
        const bool isExchange = m_Kind == MiniGameMarketKind::Exchange && dice;
        // The exchange kind counts only together with dice settings; with another game's settings
        // the page falls back to the common currency and products.
        m_Currency = isExchange ? dice->m_MarketExchangeCurrencySettingId : settings.m_CurrencySettingId;
        m_Goods = isExchange ? dice->m_MarketShopProductIds : settings.m_MarketProducts;
        ShowGoods();
        if (m_Packs)
            m_Packs->SetProducts(settings.m_ShopProducts);
        return LoadSprite(m_CurrencyIcon, m_Currency->ItemIcon());
    }
    void OnShow(bool) override
    {
        Follow(InventoryMessages::ITEM_CHANGE, {this, &MiniGameMarketScreen::ShowCount});
        Follow(Service<IPurchaseService>().ProductsChanged, {this, &MiniGameMarketScreen::ShowGoods});
    }
    /// Without those that are back only when the game is over.
    void ShowGoods()
    {
        const auto* game = Game();
        // The filter works on a copy, so m_Goods stays complete and a product left out now can
        // return on a later call.
        std::vector<ShopProductSettingsId> goods = m_Goods;
        std::erase_if(goods, [&](const ShopProductSettingsId& product) {
            // Without a running game nothing is left out. A reset exactly at the end is already
            // too late: if the game ends at 18:00, a product due at 18:00 goes and one due at
            // 17:59 stays.
            return game
                && Service<IPurchaseService>()
                       .CanBuyProduct(product, IPurchaseService::Videos::Assumed)
                       .ResetTime
                >= game->GetEndDateLocal();
        });
        m_Products->SetProducts(std::move(goods));
    }
    void ShowCount()
    {
        m_CurrencyCount->SetText(
            std::to_string(Service<IInventoryController>().GetItemsCountByID(m_Currency)));
    }
};

} // namespace Corvane
