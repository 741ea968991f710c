/*
 * Makes the texts, icons and tiers that screens show for a card, from its own fields and, where
 * these are empty, from its unit. GetShownAttributes is the source of the values: GetTextValues
 * turns them into the placeholders of m_Description, GetDetailsDescription into separate lines.
 * The short and the full text stand in for each other when one has nothing to say. The checker at
 * the top fills each description in advance, so that a bad placeholder shows up as a mistake in
 * the settings.
 */
#include "abilities/bonus/BonusAbilitySetting.h"

#include "abilities/bonus/ConditionBonusAbilityTier.h"
#include "cards/CardData.h"
#include "core/RomanString.h"
#include "engine/text/PlayerFormat.h"
#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

/// What {0}, {1} ... stand for in the card's text.
std::vector<std::string> GetTextValues(const BonusAbilitySetting& card, const ItemAttributes& shown)
{
    std::vector<std::string> values;
    for (const ItemAttribute& item : shown)
        values.push_back(item.Sid->FormatData(item.Sid->GetDisplayPower(item.V), 1, {}));
    // The count is fixed beforehand because the loop appends to the same list. Values "+15%" and
    // "-2" become {0} "+15%", {1} "-2", {2} "15%" and {3} "2".
    for (size_t i = 0, count = values.size(); i < count; ++i)
        values.push_back(values[i].substr(values[i].find_first_not_of("+-")));
    // Only without attributes, so the unit's name is always {0} and never shifts the numbers.
    if (const UnitSettingId unit = card.GetUnit(); values.empty() && unit.IsValid())
        values.push_back(unit->GetItemName());
    return values;
}

const NeededMembers<BonusAbilitySetting> Needed{"MainIcon"};
const CheckedClass<BonusAbilitySetting> Checked([](const BonusAbilitySetting& card) {
    try {
        // Tier 0 is the card before any upgrade, so a maximum of 2 means three texts to try. The
        // filled text is dropped; only an error counts.
        for (int tier = 0; tier <= card.GetMaxUpgradeTier(); ++tier) {
            const std::vector<std::string> values = GetTextValues(card, card.GetShownAttributes(tier));
            eng::formatValues(eng::playerFormat(), card.m_Description.GetTranslation(),
                std::vector<eng::FormatValue>(values.begin(), values.end()));
        }
        return Mistakes();
    } catch (const eng::Error& error) {
        return Mistakes{"can't fill its m_Description: " + std::string(error.what())};
    }
});

// Finds the highest tier that the condition demands, looking through nested ANDs: tier 2 AND tier
// 3 gives 3. No condition, a tier below 1 and other kinds of conditions give 1.
int TierOf(const Condition* condition)
{
    if (const auto* tier = dynamic_cast<const ConditionBonusAbilityTier*>(condition))
        return std::max(1, tier->m_Tier);
    int highest = 1;
    if (const auto* all = dynamic_cast<const ANDCondition*>(condition))
        for (const auto& operand : all->m_Operands)
            highest = std::max(highest, TierOf(operand.get()));
    return highest;
}

} // namespace

std::string BonusAbilitySetting::GetEffectText(int upgradeTier) const
{
    if (m_Description.GetTerm().empty())
        return GetDetailsDescription(upgradeTier);
    return GetEffectText(GetShownAttributes(upgradeTier));
}

std::string BonusAbilitySetting::GetEffectText(const ItemAttributes& shown) const
{
    const std::vector<std::string> values = GetTextValues(*this, shown);
    return m_Description.Fill(std::vector<eng::FormatValue>(values.begin(), values.end()));
}

std::string BonusAbilitySetting::GetDetailsDescription(int upgradeTier) const
{
    std::string lines;
    // Empty lines are skipped together with their separator: "A", "" and "B" become two lines, not
    // three.
    for (const ItemAttribute& item : GetShownAttributes(upgradeTier))
        if (const std::string line = GetValueText(item, upgradeTier); !line.empty())
            lines += (lines.empty() ? "" : GetValueSeparator()) + line;
    if (!lines.empty())
        return lines;
    const UnitSettingId unit = GetUnit();
    const bool brings = GetSettingType() == BonusAbilitySettingType::SpawnUnit && unit.IsValid();
    // A card that brings a unit tells about that unit, others fall back on their own description.
    // This calls the overload that takes attributes, which never comes back here, so the two texts
    // can't call each other forever.
    return brings                         ? unit->m_Description.GetTranslation()
        : m_Description.GetTerm().empty() ? ""
                                          : GetEffectText(GetShownAttributes(upgradeTier));
}

std::string BonusAbilitySetting::GetValueText(const ItemAttribute& value, int) const
{
    return value.Sid->GetDescription(value.Sid->GetDisplayPower(value.V), 1);
}

int BonusAbilitySetting::GetUpgradeTier(const IContext& context) const
{
    const auto* cards = context.UserData().Get<CardData>();
    // Without card data the tier is 0. A stored tier of 5 on a card that ends at 3 counts as 3, so
    // callers never ask for values beyond the last tier.
    return cards ? std::clamp(cards->GetBonusAbilityUpgradeTier(*this), 0, GetMaxUpgradeTier()) : 0;
}

std::string BonusAbilitySetting::GetCardDisplayName(int upgradeTier) const
{
    const std::string name = GetItemName();
    // Tiers count from 0 and numerals from I: tier 0 shows the bare name, tier 1 adds "II", tier 2
    // "III".
    if (upgradeTier < 1)
        return name;
    const bool hasWords = name.find(' ') != std::string::npos; // then a line may end before the last one
    // The no-break space keeps the numeral on the line of the last word; a name of one word gets a
    // plain space, so that it can still wrap.
    return name + (hasWords ? "\u00A0" : " ") + ToRomanString(upgradeTier + 1);
}

int BonusAbilitySetting::GetCardTier() const
{
    return TierOf(ActivationCondition.get());
}

const eng::AssetAddress& BonusAbilitySetting::GetOwnerIcon() const
{
    const UnitSettingId unit = GetUnit();
    return m_OwnerIcon.isEmpty() && unit.IsValid() ? unit->GetSprite() : m_OwnerIcon;
}

std::string BonusAbilitySetting::GetBonusTitle() const
{
    const UnitSettingId unit = GetUnit();
    return m_Title.GetTerm().empty() && unit.IsValid() ? unit->GetItemName() : m_Title.GetTranslation();
}

std::string BonusAbilitySetting::GetBonusSubtitle() const
{
    const UnitSettingId unit = GetUnit();
    return m_Subtitle.GetTerm().empty() && unit.IsValid() ? unit->ItemTypeText.GetTranslation()
                                                          : m_Subtitle.GetTranslation();
}

ElementSettingId BonusAbilitySetting::GetElement() const
{
    const UnitSettingId unit = GetUnit();
    return unit.IsValid() ? unit->m_ElementType : ElementSettingId();
}

bool BonusAbilitySetting::UsesHeroSlot() const
{
    const UnitSettingId unit = GetUnit();
    // The kind matters, since a card that improves a hero has the same unit but brings nobody.
    return GetSettingType() == BonusAbilitySettingType::SpawnUnit && unit.IsValid()
        && unit->m_CardType == UnitCardType::Hero;
}

bool BonusAbilitySetting::UsesCardLevelProgression() const
{
    const UnitSettingId unit = GetUnit();
    // Here the kind of card doesn't matter: cards that bring the unit and cards that improve it
    // both count.
    return unit.IsValid()
        && (unit->m_CardType == UnitCardType::Hero || unit->m_CardType == UnitCardType::Weapon);
}

} // namespace Corvane
