#include "core/ui/ImageExtensions.h"
#include "events/eventery/EventGroupData.h"
#include "inventory/IInventoryController.h"
#include "minigames/core/MiniGamesService.h"
#include "minigames/dice/MiniGameDiceSettings.h"
#include "shop/screens/ShopGroupWidget.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

ENUMERATION(MiniGameMarketKind, Tickets, // for gems, or for nothing
    Exchange) // other things, for what the Dice Feast gives

/// Sells what belongs to a minigame.
class MiniGameMarketScreen final : public SimpleScreen {
    DESCRIBED(MiniGameMarketScreen, SimpleScreen)
    FIELD(MiniGameMarketKind, m_Kind) = MiniGameMarketKind::Tickets;
    FIELD(eng::Handle<ShopGroupWidget>, m_Products);
    FIELD(eng::Handle<eng::Image>, m_CurrencyIcon); // what the player has of it
    FIELD(eng::Handle<TextHandler>, m_CurrencyCount);
    ItemSettingsID m_Currency;

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const auto& settings = dynamic_cast<const MiniGameBaseSettings&>(
            *dataDelivery.Require<EventData>()->Event.operator->());
        const auto* dice = dynamic_cast<const MiniGameDiceSettings*>(&settings);
        const bool isExchange = m_Kind == MiniGameMarketKind::Exchange && dice;
        m_Currency = isExchange ? dice->m_MarketExchangeCurrencySettingId : settings.m_CurrencySettingId;
        m_Products->SetProducts(isExchange ? dice->m_MarketShopProductIds : settings.m_MarketProducts);
        return LoadSprite(m_CurrencyIcon, m_Currency->ItemIcon());
    }
    void OnShow(bool) override
    {
        Follow(InventoryMessages::ITEM_CHANGE, {this, &MiniGameMarketScreen::ShowCount});
    }
    void ShowCount()
    {
        m_CurrencyCount->SetText(
            std::to_string(Service<IInventoryController>().GetItemsCountByID(m_Currency)));
    }
};

} // namespace Corvane
