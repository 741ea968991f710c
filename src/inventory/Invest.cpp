/*
 * Trades items for a rise in one call. The price is checked first, then the caller's `rise` makes
 * the change, the items are consumed, and the attribute providers are rebuilt from the new state.
 * Analytics and the sound come last.
 */
#include "inventory/Invest.h"

#include "cards/IGameAttributeProviderService.h"
#include "device/ISoundService.h"
#include "device/sound/AudioSystemSettings.h"
#include "framework/IContext.h"
#include "inventory/IInventoryController.h"

namespace Corvane {

bool Invest(IContext& context, const ItemList& price, const InventorySource& source,
    const std::function<std::vector<Upgraded>()>& rise)
{
    auto& inventory = context.Service<IInventoryController>();
    if (!inventory.HasEnoughItems(price))
        return false;
    const std::vector<Upgraded> news = rise(); // first: whoever hears of the payment sees it
    inventory.Consume(price, source);
    context.Service<IGameAttributeProviderService>().RebuildAttributeProviders();
    // One payment may raise several things, each reported by itself; an empty answer reports
    // nothing, but the sound still plays.
    for (const Upgraded& one : news)
        context.Service<IAnalyticGameService>().Upgrade(one.Type, one.Name, one.Level);
    ISoundService::PlayNow(context.Settings<AudioSystemSettings>().UpgradeSound, SoundOf::Interface);
    return true;
}

} // namespace Corvane
