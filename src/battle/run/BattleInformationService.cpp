/*
 * Keeps running counts from battle events and turns them into figures on request. Damage is booked
 * under the Guid of the settings that own the hit, so all copies of a unit share one entry. Only
 * GetEntry sorts out whose Guid it was; the totals and the sorted list go through it, while
 * GetDamage reads the raw entry. The counts run on until ClearData is called.
 */
#include "battle/run/BattleInformationService.h"

#include "abilities/bonus/RollMessages.h"
#include "battle/agents/units/UnitBase.h"
#include "battle/run/GameplayService.h"
#include "battle/run/MatchData.h"
#include "cards/CharacterSetting.h"
#include "cards/ICharacterService.h"
#include "castle/wall/WallSkinSetting.h"
#include "framework/RegisterService.h"

#include <limits>

namespace Corvane {

namespace {

const RegisterService<BattleInformationService> Registered;

} // namespace

void BattleInformationService::Initialize(IContext& context)
{
    m_GameplayService = context.Services().Require<GameplayService>();
    m_Characters = context.Services().Get<ICharacterService>();
}

void BattleInformationService::OnStart(IContext&)
{
    Messages::Subscribe(RollMessages::DICE_REROLLED, {this, &BattleInformationService::OnRerolled});
}

void BattleInformationService::ClearData()
{
    m_Fighters.clear();
    m_EnemiesKilled = m_AimedShots = m_ShotsAtNobody = m_CrewShots = 0;
}

// --- what happens

void BattleInformationService::AgentDamage(
    const eng::Guid& owner, const eng::Guid&, int64_t change, int64_t hit)
{
    // A loss comes as a negative number. An enemy with 20 health left that is hit for 30 gives a
    // change of -20 and a hit of -30, so Damage grows by 20 and Hits by 30.
    if (hit >= 0)
        return; // enemies heal each other too
    Fighter& fighter = m_Fighters[owner];
    fighter.Damage -= change;
    fighter.Hits -= hit;
}

void BattleInformationService::UnitSpawned(UnitBase& unit)
{
    Fighter& fighter = m_Fighters[unit.UnitSetting().GetGuid()];
    // The entry is shared, so a later copy must neither reset the level that cards have raised nor
    // restart the time that Dps is measured from.
    if (std::exchange(fighter.IsUnit, true))
        return; // others of its kind came before
    fighter.Level = 1;
    fighter.SpawnTime = m_GameplayService->GetGameDuration();
}

void BattleInformationService::UnitBonusChanged(UnitBase& unit, int bonus)
{
    m_Fighters[unit.UnitSetting().GetGuid()].Level = bonus;
}

void BattleInformationService::ShotAimed(bool atSomebody)
{
    ++m_AimedShots;
    m_ShotsAtNobody += !atSomebody;
}

void BattleInformationService::OnRerolled()
{
    // Rerolls are kept in the match data, so ClearData does not touch them; without a match they
    // are not counted.
    if (MatchData* match = m_GameplayService->GetMatchData())
        ++match->DicesUsed;
}

// --- what came of it

BattleCombatTotals BattleInformationService::GetCombatTotals() const
{
    BattleCombatTotals totals{.EnemiesDefeated = m_EnemiesKilled, .DamageDealt = 0};
    // Each entry adds no more than the room left below the largest int64_t, so a huge sum stops
    // there instead of overflowing.
    for (const auto& [guid, fighter] : m_Fighters)
        if (const auto entry = GetEntry(guid, fighter))
            totals.DamageDealt
                += std::min(entry->TotalDamage, std::numeric_limits<int64_t>::max() - totals.DamageDealt);
    return totals;
}

std::optional<double> BattleInformationService::GetAim() const
{
    // No value is not the same as 0, which means that every shot went at nobody. With 8 shots, 2
    // of them at nobody, the result is 1 - 2 / 8 = 0.75.
    if (m_AimedShots == 0)
        return {};
    return 1 - static_cast<double>(m_ShotsAtNobody) / m_AimedShots;
}

double BattleInformationService::GetCrewShare() const
{
    constexpr int Some = 10;
    const int all = m_AimedShots + m_CrewShots;
    // 3 crew shots of 9 still give 0, but 3 of 12 give 0.25.
    return all < Some ? 0 : static_cast<double>(m_CrewShots) / all;
}

int64_t BattleInformationService::GetDamage(const eng::Guid& owner) const
{
    const auto fighter = m_Fighters.find(owner);
    return fighter == m_Fighters.end() ? 0 : fighter->second.Damage;
}

std::vector<BattleDamageEntry> BattleInformationService::GetSortedDamageInfo() const
{
    std::vector<BattleDamageEntry> entries;
    for (const auto& [guid, fighter] : m_Fighters)
        if (const auto entry = GetEntry(guid, fighter))
            entries.push_back(*entry);
    std::ranges::sort(entries, std::ranges::greater(), &BattleDamageEntry::Dps);
    return entries;
}

std::optional<BattleDamageEntry> BattleInformationService::GetEntry(
    const eng::Guid& guid, const Fighter& fighter) const
{
    BattleDamageEntry entry;
    entry.TotalDamage = fighter.Damage;
    entry.TotalHits = fighter.Hits;
    entry.Level = fighter.Level;
    const CharacterSettingId commander
        = m_Characters ? m_Characters->GetEquippedCharacter() : CharacterSettingId();
    if (fighter.IsUnit)
        entry.Unit = UnitSettingId(guid);
    else if (const WallSkinSettingsId wall(guid); wall.IsValid(Report::Silent))
        entry.Wall = wall;
    else if (commander.IsValid(Report::Silent) && commander->m_AF.GetGuid() == guid)
        entry.Character = commander;
    else
        return {};
    // Only units get a SpawnTime; for the wall and the commander it stays 0, so theirs is the
    // average over the whole run. A unit that came at second 40 and did 600 damage by second 100
    // has 600 / 60 = 10.
    const int seconds = m_GameplayService->GetGameDuration() - fighter.SpawnTime;
    entry.Dps = seconds > 0 ? static_cast<float>(fighter.Damage) / static_cast<float>(seconds) : 0;
    return entry;
}

} // namespace Corvane
