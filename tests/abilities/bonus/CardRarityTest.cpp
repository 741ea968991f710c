/*
 * Checks the cards of the real game data, not made-up ones: whether rarer cards bring more,
 * whether the boss table lists the rare ones, and whether each level has a text of its own. Each
 * test creates an engine, loads the settings, goes through the collection of cards and unloads the
 * settings at its end. A failure names the card, so that its data can be corrected.
 */
#include "abilities/bonus/BonusAbilityAttributes.h"
#include "abilities/loot/RollTableSettings.h"
#include "battle/GameplayCommonSetting.h"
#include "designer/GameData.h"
#include "engine/app/Engine.h"
#include "settings/SettingsManager.h"

#include <gtest/gtest.h>

#include <set>

namespace Corvane {
namespace {

/// A card that raises one thing only.
struct Raise {
    const BonusAbilityAttributes* Card;
    ItemAttribute Value;
};

/// With one before: cards may pay for more shots with weaker ones.
double DamageOfShots(const ItemAttributes& values)
{
    // Both begin at 1, the state without the card. One more shot with a damage bonus of -0.3 gives
    // 2 * 0.7 = 1.4.
    double shots = 1, strength = 1;
    for (const ItemAttribute& value : values) {
        if (value.Sid->GetName() == "More Shots")
            shots += value.V;
        else if (value.Sid->GetName() == "Damage Bonus")
            strength += value.V;
    }
    return shots * strength;
}

/// Whether some weapon or hero gets both.
bool HelpTheSame(const BonusAbilityAttributes& one, const BonusAbilityAttributes& other)
{
    const AttributeGroupId& everybody = SettingsManager::Get<GameplayCommonSetting>()->PlayerGroupId;
    const auto isForAll = [&](const BonusAbilityAttributes& card) {
        return card.m_Unit.IsEmpty() && card.m_GroupId == everybody;
    };
    const auto fights = [](const BonusAbilityAttributes& card) {
        return !card.m_Unit.IsEmpty() && card.m_Unit->m_CardType != UnitCardType::Trap;
    };
    // Cards of the same owner count, and so does a card for everybody beside one for a single
    // unit, unless that unit is a trap.
    return one.GetOwnerGuid() == other.GetOwnerGuid() || (isForAll(one) && fights(other))
        || (fights(one) && isForAll(other));
}

/// Else its colour promises the wrong thing when both are offered.
TEST(CardRarity, BringsMoreOfTheSameEffect)
{
    const eng::Engine engine({});
    SettingsManager::LoadSetting();
    std::vector<Raise> raises;
    for (const auto& id : SettingsManager::Get<BonusAbilitySettingCollection>()->GetAllSettingIds()) {
        // Cards of other kinds give null here, get an empty list and are skipped below by their
        // empty name.
        const auto* card = dynamic_cast<const BonusAbilityAttributes*>(id.GetSettings());
        ItemAttributes values = card ? card->GetShownAttributes(0) : ItemAttributes();
        const std::string kind = values.empty() ? "" : values.front().Sid->GetName();
        if (kind == "More Shots") {
            // Folds the weaker damage into the one value that is compared, then drops the rest, so
            // that these cards pass the check for a single value below.
            values.front().V = DamageOfShots(values);
            values.resize(1);
        } else if (kind != "Damage Bonus" && kind != "Cooldown Bonus" && kind != "Critical Chance Bonus"
            && kind != "Health Bonus") {
            continue;
        }
        // A card with several effects has no single number to compare, so it is left out.
        if (values.size() == 1)
            raises.push_back({card, values.front()});
    }
    int pairs = 0;
    // The strict order of rarities keeps a card from meeting itself and counts each pair once.
    // Sizes are compared without their sign, so a reduction of -0.3 is more than one of -0.2.
    for (const Raise& common : raises)
        for (const Raise& rare : raises)
            if (common.Value.Sid == rare.Value.Sid
                && common.Card->ItemRarity->SortOrder < rare.Card->ItemRarity->SortOrder
                && HelpTheSame(*common.Card, *rare.Card)) {
                ++pairs;
                EXPECT_GT(std::abs(rare.Value.V), std::abs(common.Value.V))
                    << rare.Card->GetName() << " beside " << common.Card->GetName();
            }
    // Without this the test would also pass if the names of the attributes changed and no pair was
    // found.
    EXPECT_GT(pairs, 10);
    // The list holds plain pointers to the settings, so it must not be used after this.
    SettingsManager::Unload();
}

TEST(CardRarity, BringsAllRareOnesAfterABoss)
{
    const eng::Engine engine({});
    SettingsManager::LoadSetting();
    std::set<eng::Guid> listed;
    for (const RollGroup& group : Named<RollTableSettingId>("RollTables/Tables/Boss Cards")->m_Groups)
        for (const ItemRoll& roll : group.m_GenericItems.Items)
            listed.insert(roll.Item.GetGuid());
    const int rare = Named<RaritySettingId>("Gameplay/Rarities/Rare")->SortOrder;
    for (const auto& card : SettingsManager::Get<BonusAbilitySettingCollection>()->GetAllSettingIds())
        if (card->ItemEnabled && card->ItemRarity->SortOrder >= rare)
            EXPECT_TRUE(listed.contains(card.GetGuid()))
                << card->GetName() << " is missing in RollTables/Tables/Boss Cards";
    SettingsManager::Unload();
}

TEST(Cards, TellWhatEachOfTheirLevelsBrings)
{
    const eng::Engine engine({});
    SettingsManager::LoadSetting();
    // Compares each level with the next one, up to the highest. A card whose highest tier is 0 has
    // nothing to compare.
    for (const auto& card : SettingsManager::Get<BonusAbilitySettingCollection>()->GetAllSettingIds())
        for (int level = 0; level < card->GetMaxUpgradeTier(); ++level)
            EXPECT_NE(card->GetEffectText(level), card->GetEffectText(level + 1)) << card->GetName();
    SettingsManager::Unload();
}

} // namespace
} // namespace Corvane
