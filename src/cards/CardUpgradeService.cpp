#include "cards/CardUpgradeService.h"

#include "cards/CardData.h"
#include "cards/ICardService.h"
#include "cards/IUnitGateCondition.h"
#include "cards/estimates/DamageASecond.h"
#include "cards/estimates/DescribeRise.h"
#include "engine/text/Texts.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "inventory/Invest.h"
#include "inventory/items/UnitInventory.h"

#include <algorithm>

namespace Corvane {

namespace {

const RegisterService<CardUpgradeService> Registered;

/// 0 for conditions that ask for no level. Only what must hold counts: of several ways none is needed.
int RequiredLevel(const Condition* condition)
{
    if (const auto* gate = dynamic_cast<const IUnitGateCondition*>(condition))
        return gate->GetRequiredLevel();
    int level = 0;
    if (const auto* all = dynamic_cast<const ANDCondition*>(condition))
        for (const auto& operand : all->m_Operands)
            level = std::max(level, RequiredLevel(operand.get()));
    return level;
}

} // namespace

int CardUpgradeService::GetRequiredLevel(const BonusAbilitySetting& card)
{
    return std::max(1, GetGateLevel(card));
}

int CardUpgradeService::GetGateLevel(const BonusAbilitySetting& card)
{
    return RequiredLevel(card.ActivationCondition.get());
}

std::vector<SettingsID<BonusAbilityAttributes>> CardUpgradeService::GetCards(const UnitSettingId& unit) const
{
    std::vector<SettingsID<BonusAbilityAttributes>> cards;
    for (size_t i = 0; i < Settings<BonusAbilitySettingCollection>().GetChildCount(); ++i)
        if (const auto* card
            = dynamic_cast<const BonusAbilityAttributes*>(&(Settings<BonusAbilitySettingCollection>())[i]);
            card && card->m_Unit == unit && card->ItemEnabled && card->GetMaxUpgradeTier() > 0)
            cards.emplace_back(*card);
    std::vector<std::tuple<bool, int, bool, size_t>> places; // the last one keeps the settings' order
    for (size_t i = 0; i < cards.size(); ++i)
        places.emplace_back(!IsUnlocked(*cards[i]), GetRequiredLevel(*cards[i]), cards[i]->IsElite, i);
    std::ranges::sort(places);
    std::vector<SettingsID<BonusAbilityAttributes>> sorted;
    for (const auto& place : places)
        sorted.push_back(cards[std::get<size_t>(place)]);
    return sorted;
}

int CardUpgradeService::GetTier(const BonusAbilityAttributes& card) const
{
    return card.GetUpgradeTier(Context());
}

bool CardUpgradeService::IsUnlocked(const BonusAbilitySetting& card) const
{
    const UnitSettingId id = card.GetUnit();
    if (id.IsEmpty())
        return true;
    const UnitInventoryItem* unit = Service<ICardService>().GetCard(id);
    return unit && unit->IsUnlocked() && unit->GetLevel() >= GetRequiredLevel(card);
}

// --- prices

ItemList CardUpgradeService::GetPrice(const BonusAbilityAttributes& card) const
{
    const auto& settings = Settings<CardUpgradeSettings>();
    const int tier = GetTier(card);
    if (tier >= card.GetMaxUpgradeTier() || !card.m_Unit.IsValid())
        return {};
    const CardUpgradeCost& cost = card.m_UpgradeTiers[static_cast<size_t>(tier)].m_Cost;
    const int amount = settings.GetAmount(cost);
    const CardUpgradeCurrencies* element = settings.GetElementCurrencies(card.m_Unit->m_ElementType);
    if (amount < 1 || !element)
        return {};
    const ItemSettingsID& own = element->GetCurrency(cost.Tier);
    const ItemSettingsID& universal = settings.Universal.GetCurrency(cost.Tier);
    if (!own.IsValid() || !universal.IsValid() || own == universal)
        return {};

    const int owned = std::clamp(Service<IInventoryController>().GetItemsCountByID(own), 0, amount);
    if (owned == amount || Service<IInventoryController>().GetItemsCountByID(universal) < amount - owned)
        return {{own, amount}};
    if (owned == 0)
        return {{universal, amount}};
    return {{own, owned}, {universal, amount - owned}};
}

std::string CardUpgradeService::DescribeNextTier(const BonusAbilityAttributes& card) const
{
    const int tier = GetTier(card);
    const UnitInventoryItem* unit = Service<ICardService>().GetCard(card.m_Unit);
    if (tier >= card.GetMaxUpgradeTier() || !unit)
        return "";
    const ItemAttributes now = card.GetShownAttributes(tier), next = card.GetShownAttributes(tier + 1);
    std::string lines;
    for (size_t i = 0; i < std::min(now.size(), next.size()); ++i) {
        if (now[i].V == next[i].V)
            continue;
        const AttributeSettings& kind = *next[i].Sid;
        const double share = next[i].V > 0 ? GetShareOfBonus(Context(), *unit, next[i].Sid) : 1;
        const double most = GetCriticalsLeft(Context(), *unit, next[i].Sid)
                                .value_or(std::numeric_limits<double>::infinity());
        const auto write = [&](double value, int decimals) {
            return kind.FormatData(kind.GetDisplayPower(GetBonusLeft(value, share, decimals)), 1, {});
        };
        const auto [from, to] = WriteApart(std::min(now[i].V, most), std::min(next[i].V, most), 0, write);
        const std::string change = from + "\u00A0→\u00A0" + to; // on one line
        const bool isLess = share < 1 || next[i].V > most; // than the card says
        lines += (lines.empty() ? "" : "\n")
            + (isLess ? eng::format(eng::translate("CARDS_VALUE_IN_BATTLE"), change) : change);
    }
    return lines;
}

bool CardUpgradeService::IsOfUse(const ItemSettingsID& currency) const
{
    const auto isOf = [&](const CardUpgradeCurrencies& all) {
        return currency == all.Tier1 || currency == all.Tier2 || currency == all.Tier3;
    };
    const auto& elements = Settings<CardUpgradeSettings>().Elements;
    const auto element
        = std::ranges::find_if(elements, [&](const auto& one) { return isOf(one.Currencies); });
    if (element == elements.end())
        return true;
    const auto& all = Settings<BonusAbilitySettingCollection>();
    for (size_t i = 0; i < all.GetChildCount(); ++i) {
        const auto* card = dynamic_cast<const BonusAbilityAttributes*>(&all[i]);
        if (card && card->ItemEnabled && card->m_Unit.IsValid()
            && card->m_Unit->m_ElementType == element->Element && GetTier(*card) < card->GetMaxUpgradeTier())
            return true;
    }
    return false;
}

bool CardUpgradeService::CanUpgrade(const BonusAbilityAttributes& card) const
{
    const ItemList price = GetPrice(card);
    return !price.empty() && IsUnlocked(card) && Service<IInventoryController>().HasEnoughItems(price);
}

bool CardUpgradeService::Upgrade(const BonusAbilityAttributes& card)
{
    const auto rise = [&] {
        UserData<CardData>().SetBonusAbilityUpgradeTier(card, GetTier(card) + 1);
        return std::vector<Upgraded>(); // analytics doesn't count it
    };
    if (!CanUpgrade(card) || !Invest(Context(), GetPrice(card), {"upgrades", "cards"}, rise))
        return false;
    Changed.tell();
    return true;
}

} // namespace Corvane
