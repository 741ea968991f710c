#include "battle/run/UnfinishedRun.h"

#include "battle/run/GameplayService.h"
#include "core/During.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "shop/IPurchaseService.h"

namespace Corvane {

namespace {

const RegisterService<UnfinishedRun> Registered;

} // namespace

bool UnfinishedRun::Begin(const ItemList& price, const InventorySource& source)
{
    const eng::Subscription moving = During(m_IsMovingPrice, *this);
    if (!price.empty() && !Service<IInventoryController>().Consume(price, source))
        return false;
    auto& run = UserData<UnfinishedRunData>();
    run.Price = price;
    run.Extras.clear();
    run.Source = source;
    run.IsNearlyLost = run.HasBeatenWave = false;
    run.Save();
    return true;
}

/// What brings no items was bought for the battle, and is lost with it: cards, or others in their place.
void UnfinishedRun::OnSold(const ShopProductSettingsId& product, const ShopProductPriceTier& price)
{
    auto& run = UserData<UnfinishedRunData>();
    const bool isSpent = run.Price.empty();
    if (isSpent || !price.NeedsItems() || !product->GetRewards().empty())
        return;
    run.Extras.insert(run.Extras.end(), price.PriceItems.begin(), price.PriceItems.end());
    run.Save();
}

void UnfinishedRun::Spend()
{
    auto& run = UserData<UnfinishedRunData>();
    const ItemList price = std::exchange(run.Price, {});
    run.Extras.clear();
    run.Save();
    if (!price.empty())
        Messages::Publish(RunMessages::PRICE_SPENT, price);
}

void UnfinishedRun::End()
{
    auto& run = UserData<UnfinishedRunData>();
    run.IsNearlyLost = run.HasBeatenWave = false;
    run.Save();
    const eng::Subscription moving = During(m_IsMovingPrice, *this);
    for (ItemList* paid : {&run.Price, &run.Extras})
        if (const ItemList price = std::exchange(*paid, {}); !price.empty())
            Service<IInventoryController>().ClaimReward(price, run.Source);
}

/// Before anything else looks at what the player has.
eng::Task<> UnfinishedRun::SetupBeforeActivate(const DependencyLocator&)
{
    if (UserData<UnfinishedRunData>().IsRefundable())
        End();
    else
        Spend();
    return eng::finished();
}

void UnfinishedRun::Activate()
{
    Service<IPurchaseService>().Sold.add({this, &UnfinishedRun::OnSold});
}

void UnfinishedRun::OnBeforeSerialize()
{
    const auto* gameplay
        = Service<IContextProvider>().GetCurrentSceneContext()->Services().Get<GameplayService>();
    auto& run = UserData<UnfinishedRunData>();
    if (!gameplay)
        return;
    const bool isNearlyLost = gameplay->IsNearlyLost(), hasBeatenWave = gameplay->GetWaveNumber() > 1;
    if (isNearlyLost == run.IsNearlyLost && hasBeatenWave == run.HasBeatenWave)
        return;
    run.IsNearlyLost = isNearlyLost;
    run.HasBeatenWave = hasBeatenWave;
    run.MarkAsDirty();
}

} // namespace Corvane
