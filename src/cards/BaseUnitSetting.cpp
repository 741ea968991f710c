/*
 * Checks the settings of units against the level rewards and against each other, and works out the
 * text of a talent and the price of an upgrade. Each check is an object at namespace scope, built
 * from a function that returns messages about one unit; an empty list means that it found nothing.
 * A comparison is passed over when the settings it needs aren't there.
 */
#include "cards/BaseUnitSetting.h"

#include "inventory/items/TokenSettings.h"
#include "quests/UserLevelSettings.h"
#include "settings/CheckedClass.h"
#include "settings/SettingsManager.h"

namespace Corvane {

namespace {

bool Unlocks(const InventoryItemCreateData& reward, const BaseUnitSetting& unit)
{
    const auto* token = dynamic_cast<const UnitCardUnlockTokenSetting*>(reward.Sid.GetSettings());
    return token && token->m_UnitSettingIdToUnlock.GetGuid() == unit.GetGuid();
}

const NeededMembers<BaseUnitSetting> Needed{"VisualTemplate", "AttackActionId", "ItemRarity", "ItemTypeText",
    "m_ElementType", "m_CombatType", "m_UpgradeIcon"};
const NamedByOthers<UnitCardUnlockTokenSetting> Named;
const OwnMembers<BaseUnitSetting> Own{"m_AnalyticsName"};
const CheckedClass<BaseUnitSetting> Checked([](const BaseUnitSetting& unit) {
    Mistakes mistakes;
    if (unit.m_CardType == UnitCardType::LongRange || unit.m_CardType == UnitCardType::Melee)
        mistakes.emplace_back("is of a kind that no battle fields: make it a Hero");
    const auto* levels = SettingsManager::Get<UserLevelSettings>();
    // The token may be missing from the rewards, but where it stands, the level must be the unit's
    // own: an m_UnlockLevel of 5 and a token at level 8 give a mistake.
    for (const UserLevelReward& level : levels ? levels->m_Rewards : std::vector<UserLevelReward>())
        for (const InventoryItemCreateData& reward : level.Rewards)
            if (level.Level != unit.m_UnlockLevel && Unlocks(reward, unit))
                mistakes.push_back("has an m_UnlockLevel of " + std::to_string(unit.m_UnlockLevel)
                    + ", but level " + std::to_string(level.Level) + " gives its token");
    return mistakes;
});

const CheckedClass<BaseUnitSetting> Doubted(
    [](const BaseUnitSetting& unit) {
        Mistakes hints;
        const auto* units = SettingsManager::Get<UnitsSettingCollection>();
        // Stops at the unit itself, found by its address, so two units with the same value are
        // reported once, at the later one.
        for (size_t i = 0; units && i < units->GetChildCount() && &(*units)[i] != &unit; ++i) {
            const BaseUnitSetting& other = (*units)[i];
            if (!unit.m_AnalyticsName.empty() && other.m_AnalyticsName == unit.m_AnalyticsName)
                hints.push_back("has the m_AnalyticsName of " + other.GetPath());
            if (unit.LibraryIndex != 0 && other.LibraryIndex == unit.LibraryIndex)
                hints.push_back(
                    "has the LibraryIndex of " + other.GetPath() + ": which of them stands first?");
        }
        return hints;
    },
    Verdict::Hint);

} // namespace

std::string Talent::GetDescription() const
{
    if (Description.HasValidTermId())
        return Description.GetTranslation();
    std::string text;
    for (const ItemAttribute& attribute : Attributes) {
        if (!text.empty())
            text += "\n";
        // The figures are those at the talent's own UnlockLevel, whatever level the unit has now.
        text += AttributeLabelOverride.empty()
            ? attribute.Sid->GetLongDescription(attribute.V, UnlockLevel)
            : AttributeLabelOverride + " " + attribute.Sid->FormatData(attribute.V, UnlockLevel, {});
    }
    return text;
}

const UpgradePriceData* BaseUnitSetting::GetPriceData(int level) const
{
    if (m_UpgradePriceData.empty())
        return nullptr;
    const int last = static_cast<int>(m_UpgradePriceData.size()) - 1;
    // With three steps, level 1 takes index 0, level 3 takes index 2 and level 7 stays at 2; a
    // level of 0 gets the first.
    return &m_UpgradePriceData[static_cast<size_t>(std::clamp(level - 1, 0, last))];
}

} // namespace Corvane
