#include "shop/deals/DealShopSystem.h"

#include "engine/data/Weighted.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "settings/CheckedClass.h"
#include "shop/IPurchaseService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<DealShopSystem> Registered;

bool IsTimed(const std::unique_ptr<Condition>& condition)
{
    return dynamic_cast<const ITimeCondition*>(condition.get());
}

const CheckedClass<DealShopSetting> Checked([](const DealShopSetting& merchant) {
    Mistakes mistakes;
    if (!IsTimed(merchant.RotationCondition))
        mistakes.emplace_back("always has the same products: RotationCondition has no end");
    if (merchant.m_BuyAllBehaviour == BuyAllBehaviour::Cooldown && !IsTimed(merchant.CooldownCondition))
        mistakes.emplace_back("never cools down: CooldownCondition has no end");
    return mistakes;
});

} // namespace

bool DealShopSystem::IsSystemActive(const DealShopSettingId& shop) const
{
    return IsTrue(shop->ActivationCondition.get(), Context());
}

std::vector<ShopProductSettingsId> DealShopSystem::GetCurrentProducts(const DealShopSettingId& shop) const
{
    return KnownIds(UserData<DealShopUserData>().GetSystem(shop).m_CurrentRotation);
}

eng::DateTime DealShopSystem::GetEndTime(const DealShopSettingId& shop) const
{
    return UserData<DealShopUserData>().GetSystem(shop).m_EndTime;
}

bool DealShopSystem::UpdateSystem(const DealShopSettingId& shop)
{
    const auto isBeingBought = [this](const ShopProductSettingsId& product) {
        return Service<IPurchaseService>().IsBeingBought(product);
    };
    if (!IsSystemActive(shop) || std::ranges::any_of(GetCurrentProducts(shop), isBeingBought))
        return false;
    DealShopSystemData& system = UserData<DealShopUserData>().ChangeSystem(shop);
    const bool hadNothing = system.m_CurrentRotation.empty();
    const eng::DateTime now = Service<ITimeService>().Now(), saved = system.m_EndTime;
    if (saved > shop->GetRotationEnd(now + Journey, Context())) // a clock had run ahead
        system.m_EndTime = shop->GetRotationEnd(now, Context());
    const eng::DateTime end = system.m_EndTime;
    if (now < end && !system.m_CurrentRotation.empty()) {
        if (!IsAllBought(system))
            system.m_EndTime = CanSellMore(system) ? end : now;
        else if (shop->m_BuyAllBehaviour != BuyAllBehaviour::Wait)
            system.m_EndTime = std::min(end, shop->GetEndOfAllBought(now, Context()));
    }
    if (now >= system.m_EndTime || hadNothing)
        Roll(system, now);
    else if (system.m_EndTime != saved)
        SellUntilEnd(system);
    else
        return false;
    if (hadNothing && system.m_CurrentRotation.empty())
        return false; // else it would be saved again and again
    UserData<DealShopUserData>().Save();
    return true;
}

/// What was bought is back with the others.
void DealShopSystem::SellUntilEnd(const DealShopSystemData& system) const
{
    for (const ShopProductSettingsId& product : KnownIds(system.m_CurrentRotation))
        Service<IPurchaseService>().SetProductPriceTier(
            product, Service<IPurchaseService>().GetNumberOfPriceTiers(product).Bought, system.m_EndTime);
}

bool DealShopSystem::IsBought(const ShopProductSettingsId& product) const
{
    return Service<IPurchaseService>().GetNumberOfPriceTiers(product).IsSoldOut();
}

bool DealShopSystem::IsAllBought(const DealShopSystemData& system) const
{
    return std::ranges::all_of(KnownIds(system.m_CurrentRotation),
        [this](const ShopProductSettingsId& product) { return IsBought(product); });
}

/// What the player got elsewhere, or may not buy any more, keeps its place without filling it. A store that
/// is closed for a moment takes nothing away.
bool DealShopSystem::CanSellMore(const DealShopSystemData& system) const
{
    return std::ranges::any_of(
        KnownIds(system.m_CurrentRotation), [this](const ShopProductSettingsId& product) {
            return !IsBought(product) && Service<IPurchaseService>().GetPriceInfo(product)
                && IsTrue(product->m_AvailabilityCondition.get(), Context());
        });
}

void DealShopSystem::Roll(DealShopSystemData& system, eng::DateTime now)
{
    const DealShopSetting& shop = *system.m_SystemSettingId;
    system.m_EndTime = shop.GetRotationEnd(now, Context());
    system.m_CurrentRotation.clear();
    for (int i = 0; i < shop.m_RollCount; ++i) {
        const ShopProductSettingsId product = Draw(shop, system);
        if (product.IsEmpty())
            break;
        system.m_CurrentRotation.push_back(product);
        Service<IPurchaseService>().SetProductPriceTier(product, 0, system.m_EndTime);
    }
}

/// From the rest of the deck. When nothing there can be sold now, a new deck begins, without what has just
/// been drawn.
ShopProductSettingsId DealShopSystem::Draw(const DealShopSetting& shop, DealShopSystemData& system) const
{
    const auto pick = [&] {
        eng::Weighted<ShopProductSettingsId> candidates;
        for (const DealProduct& item : shop.Items)
            if (std::ranges::count(system.m_Pool, item.ShopProduct) > 0
                && IsTrue(item.ActivationCondition.get(), Context())
                && Service<IPurchaseService>().IsOffered(item.ShopProduct))
                candidates.add(item.ShopProduct, static_cast<double>(item.Weight));
        const ShopProductSettingsId* picked = candidates.pick();
        return picked ? *picked : ShopProductSettingsId();
    };
    ShopProductSettingsId product = pick();
    if (product.IsEmpty()) {
        system.m_Pool.clear();
        for (const DealProduct& item : shop.Items)
            if (std::ranges::count(system.m_CurrentRotation, item.ShopProduct) == 0)
                system.m_Pool.push_back(item.ShopProduct);
        product = pick();
    }
    std::erase(system.m_Pool, product);
    return product;
}

} // namespace Corvane
