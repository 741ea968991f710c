#include "battle/run/BattleInformationService.h"

#include "battle/BattleMessages.h"
#include "battle/agents/units/UnitBase.h"
#include "battle/run/GameplayService.h"
#include "battle/run/MatchData.h"
#include "cards/CharacterSetting.h"
#include "cards/ICharacterService.h"
#include "castle/wall/WallSkinSetting.h"
#include "framework/RegisterService.h"
#include "inventory/ItemSettingsCollection.h"

#include <limits>

namespace Corvane {

namespace {

const RegisterService<BattleInformationService> Registered;

} // namespace

void BattleInformationService::Initialize(IContext& context)
{
    m_GameplayService = context.Services().Require<GameplayService>();
    m_InventoryController = context.Services().Require<IInventoryController>();
    m_Characters = context.Services().Get<ICharacterService>();
}

void BattleInformationService::OnStart(IContext& context)
{
    Messages::Subscribe(BattleMessages::ENEMY_KILLED, {this, &BattleInformationService::OnEnemyKilled});
    m_DiceID = context.Settings().Require<ItemSettingsCollection>()->DiceID;
    if (!m_DiceID.IsEmpty())
        m_InventoryController->RegisterItemChange(
            m_DiceID, {this, &BattleInformationService::InventoryItemChanged});
}

void BattleInformationService::OnFinish(IContext&)
{
    Messages::Unsubscribe(BattleMessages::ENEMY_KILLED, {this, &BattleInformationService::OnEnemyKilled});
    if (!m_DiceID.IsEmpty())
        m_InventoryController->UnRegisterItemChange(
            m_DiceID, {this, &BattleInformationService::InventoryItemChanged});
}

void BattleInformationService::ClearData()
{
    m_Fighters.clear();
    m_EnemiesKilled = m_AimedKills = 0;
}

// --- what happens

void BattleInformationService::AgentDamage(const eng::Guid& owner, int64_t change)
{
    if (change < 0) // enemies heal each other too
        m_Fighters[owner].Damage -= change;
}

void BattleInformationService::EnemyDied(EnemyBase&)
{
    ++m_EnemiesKilled;
}

void BattleInformationService::UnitSpawned(UnitBase& unit)
{
    Fighter& fighter = m_Fighters[unit.UnitSetting().GetGuid()];
    if (std::exchange(fighter.IsUnit, true))
        return; // others of its kind came before
    fighter.Level = 1;
    fighter.SpawnTime = m_GameplayService->GetGameDuration();
}

void BattleInformationService::UnitBonusChanged(UnitBase& unit, int bonus)
{
    m_Fighters[unit.UnitSetting().GetGuid()].Level = bonus;
}

void BattleInformationService::InventoryItemChanged(
    const ItemPointer&, ItemChangeStatus status, int countDiff)
{
    MatchData* match = m_GameplayService->GetMatchData();
    if (match && (status == ItemChangeStatus::DecreasedCount || status == ItemChangeStatus::DeleteItem))
        match->DicesUsed += std::abs(countDiff);
}

// --- what came of it

BattleCombatTotals BattleInformationService::GetCombatTotals() const
{
    BattleCombatTotals totals{.EnemiesDefeated = m_EnemiesKilled, .DamageDealt = 0};
    for (const auto& [guid, fighter] : m_Fighters)
        totals.DamageDealt
            += std::min(fighter.Damage, std::numeric_limits<int64_t>::max() - totals.DamageDealt);
    return totals;
}

std::vector<BattleDamageEntry> BattleInformationService::GetSortedDamageInfo() const
{
    const CharacterSettingId commander
        = m_Characters ? m_Characters->GetEquippedCharacter() : CharacterSettingId();
    std::vector<BattleDamageEntry> entries;
    for (const auto& [guid, fighter] : m_Fighters) {
        BattleDamageEntry entry;
        entry.TotalDamage = fighter.Damage;
        entry.Level = fighter.Level;
        if (fighter.IsUnit)
            entry.Unit = UnitSettingId(guid);
        else if (const WallSkinSettingsId wall(guid); wall.IsValid(Report::Silent))
            entry.Wall = wall;
        else if (commander.IsValid(Report::Silent) && commander->m_AF.GetGuid() == guid)
            entry.Character = commander;
        else
            continue; // enemies hurt each other too
        const int seconds = m_GameplayService->GetGameDuration() - fighter.SpawnTime;
        entry.Dps = seconds > 0 ? static_cast<float>(fighter.Damage) / static_cast<float>(seconds) : 0;
        entries.push_back(entry);
    }
    std::ranges::sort(entries, std::ranges::greater(), &BattleDamageEntry::Dps);
    return entries;
}

} // namespace Corvane
