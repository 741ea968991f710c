#include "cards/ElementFusionService.h"

#include "core/During.h"
#include "framework/RegisterService.h"
#include "inventory/Exchange.h"
#include "inventory/IInventoryController.h"

namespace Corvane {

namespace {

const RegisterService<ElementFusionService> Registered;

bool IsValid(const ItemSettingsID& currency)
{
    return currency.IsValid() && currency->IsStackable();
}

bool IsValid(const ElementFusionRecipe& recipe)
{
    return recipe.InputAmount > 0 && recipe.PaymentAmount >= 0
        && (recipe.PaymentAmount == 0 || IsValid(recipe.PaymentCurrency));
}

} // namespace

std::optional<ElementFusionService::Conversion> ElementFusionService::GetConversion(
    const ItemSettingsID& source) const
{
    if (!IsValid(source))
        return std::nullopt;
    std::vector<CardUpgradeCurrencies> sets{Settings<CardUpgradeSettings>().Universal};
    for (const CardUpgradeElementCurrencies& element : Settings<CardUpgradeSettings>().Elements)
        sets.push_back(element.Currencies);
    for (const CardUpgradeCurrencies& set : sets) {
        const bool isDust = set.Tier1 == source;
        if (!isDust && set.Tier2 != source)
            continue;
        Conversion conversion{isDust ? set.Tier2 : set.Tier3,
            isDust ? Settings<ElementFusionSettings>().DustToShard
                   : Settings<ElementFusionSettings>().ShardToOrb};
        if (IsValid(conversion.Target) && conversion.Target != source && IsValid(conversion.Recipe))
            return conversion;
    }
    return std::nullopt;
}

ItemList ElementFusionService::GetPrice(const ItemSettingsID& source, int quantity) const
{
    const auto conversion = GetConversion(source);
    if (!conversion || quantity < 1)
        return {};
    const ElementFusionRecipe& recipe = conversion->Recipe;
    const bool isOneCurrency = recipe.PaymentCurrency == source;
    const int64_t payment = int64_t(quantity) * recipe.PaymentAmount;
    const int64_t input = int64_t(quantity) * recipe.InputAmount + (isOneCurrency ? payment : 0);
    if (input > INT32_MAX || payment > INT32_MAX)
        return {};
    ItemList price{{source, static_cast<int>(input)}};
    if (payment > 0 && !isOneCurrency)
        price.emplace_back(recipe.PaymentCurrency, static_cast<int>(payment));
    return price;
}

int ElementFusionService::GetMaxFuses(const ItemSettingsID& source) const
{
    auto& inventory = Service<IInventoryController>();
    const auto conversion = GetConversion(source);
    if (!conversion)
        return 0;
    int most = std::max(
        0, inventory.GetMaxLimit(conversion->Target).first - inventory.GetItemsCountByID(conversion->Target));
    for (const InventoryItemCreateData& part : GetPrice(source, 1))
        most = std::min({most, inventory.GetItemsCountByID(part.Sid) / part.Count, INT32_MAX / part.Count});
    return most;
}

bool ElementFusionService::Fuse(const ItemSettingsID& source, int quantity)
{
    if (m_IsFusing || quantity < 1 || quantity > GetMaxFuses(source))
        return false;
    const eng::Subscription atEnd = During(m_IsFusing, *this);
    const ItemList goods{{GetConversion(source)->Target, quantity}};
    return Exchange(Context(), GetPrice(source, quantity), goods, {"upgrades", "fusion"}).has_value();
}

} // namespace Corvane
