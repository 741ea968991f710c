/*
 * Loads the game's settings and checks that upgrades reach the attack attributes of what is fired.
 * For a unit, both its attacks are held against its own upgrades; for a castle, the heal at the
 * end of a wave is held against the upgrades of each wall. A missing upgrade is reported with
 * names, and the check goes on to the rest.
 */
#include "abilities/attributes/AttackAttributeSetting.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/pools/PreloadedAttacks.h"
#include "cards/BaseUnitSetting.h"
#include "castle/wall/CastleSkinSetting.h"
#include "castle/wall/WallSkinSetting.h"
#include "engine/app/Engine.h"
#include "settings/SettingsManager.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

/// With whatever it can set off.
void ExpectToGrow(
    const AttackActionSettingId& attack, const AttributeUpgradeOverride& upgrades, const std::string& whose)
{
    // Figures whose attribute isn't an AttackAttributeSetting are passed over. The search compares
    // ids alone, so an upgrade that is listed counts whatever its amount.
    for (const ProjectileAttackActionSetting* action : GetPreloadedAttacks(attack))
        for (const ItemAttribute& figure : action->m_Attributes)
            if (dynamic_cast<const AttackAttributeSetting*>(&*figure.Sid))
                EXPECT_NE(std::ranges::find(upgrades.m_Upgrades, figure.Sid, &AttributeUpgrade::AttrId),
                    upgrades.m_Upgrades.end())
                    << "no level of " << whose << " raises the " << figure.Sid->GetName() << " of "
                    << action->GetName();
}

/// Enemies get stronger from stage to stage: an attack that doesn't is soon in vain.
TEST(Growth, LevelsRaiseAllThatOneStrikesWith)
{
    const eng::Engine engine({});
    SettingsManager::LoadSetting();
    for (const UnitSettingId& unit : SettingsManager::Get<UnitsSettingCollection>()->GetAllSettingIds())
        for (const AttackActionSettingId& attack : {unit->AttackActionId, unit->SecondaryAttackId})
            ExpectToGrow(attack, unit->AttrUpgrades, unit->GetName());
    // The action belongs to the castle but the upgrades to the wall, so all pairs are tried.
    for (const auto& wall : SettingsManager::Get<WallSkinSettingCollection>()->GetAllSettingIds())
        for (const auto& castle : SettingsManager::Get<CastleSkinSettingCollection>()->GetAllSettingIds())
            ExpectToGrow(castle->m_OnWaveEndHealActionId, wall->AttrUpgrades, wall->GetName());
    SettingsManager::Unload();
}

} // namespace
} // namespace Corvane
