/*
 * Checks an authored stage for gaps and contradictions, and works out from its spawn preset which
 * enemies can appear and after which kills cards come. The check and the runtime query count the
 * enemies of the waves with the same helper, so a warning about cards rests on the numbers that
 * the roll rules get later. The queries for enemies and roll rules follow SpawnPreset without
 * testing it, so they need a stage that has one; the check and the boss query test it first.
 */
#include "castle/campaign/StageSetting.h"

#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "castle/campaign/CastleSetting.h"
#include "engine/base/Log.h"
#include "settings/CheckedClass.h"
#include "settings/SettingsManager.h"

#include <numeric>

namespace Corvane {

namespace {

// Keeps the order of the waves and gives an empty one its place too: waves of 10, 0 and 15 enemies
// become {10, 0, 15}.
std::vector<int> EnemiesPerWave(const SpawnSetting& spawn)
{
    std::vector<int> counts;
    for (const EnemyWaveSetup& wave : spawn.Waves)
        counts.push_back(wave.GetAllEnemyCount());
    return counts;
}

const NamedByOthers<StageSetting> Named;
const OwnMembers<StageSetting> Own{"LocationName", "SpawnPreset"};
const NeededMembers<StageSetting> Needed{"LocationName"};
const CheckedClass<StageSetting> Checked([](const StageSetting& stage) {
    Mistakes mistakes;
    if (stage.SpawnPreset.IsEmpty())
        mistakes.emplace_back("has no SpawnPreset: nobody comes");
    if (stage.SpawnPreset.IsValid() && stage.RollBonusSetup.Type == RollRulesType::Weights) {
        const std::vector<int> waves = EnemiesPerWave(*stage.SpawnPreset);
        const int enemies = std::accumulate(waves.begin(), waves.end(), 0);
        // With 30 enemies and the last 30 left out, no kill remains that could bring cards. With
        // 31 one remains, and the next branch reports rules whose CurrencyCount came out as 0.
        if (enemies <= stage.RollBonusSetup.UnusedCountFromEnd)
            mistakes.push_back("offers no cards: " + std::to_string(enemies)
                + " enemies come, and RollBonusSetup leaves the last "
                + std::to_string(stage.RollBonusSetup.UnusedCountFromEnd) + " out");
        else if (std::ranges::count(
                     stage.RollBonusSetup.GetBonusAbilityRollRules(waves), 0, &RollRules::CurrencyCount)
            > 0)
            mistakes.push_back("offers cards too often for its " + std::to_string(enemies)
                + " enemies: RollBonusSetup needs fewer m_Presets");
    }
    if (stage.ArenaTemplate.isEmpty())
        mistakes.emplace_back("has no ArenaTemplate: no field to fight on");
    const auto* castles = SettingsManager::Get<CastleSettingCollection>();
    const auto hasStage
        = [&](const CastleSettingId& castle) { return castle->GetStageNumber(StageSettingId(stage)) > 0; };
    // Skipped while no castle collection is there to look in. One castle that gives the stage a
    // number above 0 is enough.
    if (castles && std::ranges::none_of(castles->GetAllSettingIds(), hasStage))
        mistakes.emplace_back("stands in no act or castle: conditions that name it fail");
    return mistakes;
});

} // namespace

// Lists each kind once, in the order of first appearance. If the waves hold A, B and A, A leaves C
// when it dies and C would leave D, the result is A, B, C.
std::vector<EnemySettingId> StageSetting::GetUniqueEnemies() const
{
    std::vector<EnemySettingId> enemies;
    const auto add = [&enemies](const EnemySettingId& enemy) {
        if (!enemy.IsEmpty() && std::find(enemies.begin(), enemies.end(), enemy) == enemies.end())
            enemies.push_back(enemy);
    };
    SpawnPreset->ForEachEnemy([&](const EnemyWaveBlockEnemyEntry& entry) { add(entry.Type); });
    // Fixed before anything is appended, so the loop doesn't expand the enemies it adds itself;
    // that keeps the search one step deep. It goes by index because add() may reallocate the
    // vector.
    const size_t direct = enemies.size();
    for (size_t i = 0; i < direct; ++i) {
        const BaseEnemySetting* enemy = enemies[i].GetSettings();
        if (!enemy)
            continue;
        add(enemy->DiedEvent.EnemyToSpawn);
        add(enemy->SpawningOtherEnemiesEvent.EnemyToSpawn);
        for (const AttackActionSettingId& id : enemy->GetAttacks())
            if (const AttackActionSetting* attack = id.IsEmpty() ? nullptr : id.GetSettings())
                if (const auto* throws = dynamic_cast<const ProjectileAttackActionSetting*>(attack))
                    add(throws->SpawnEnemy);
    }
    return enemies;
}

std::vector<EnemySettingId> StageSetting::GetUniqueEnemiesForUI() const
{
    std::vector<EnemySettingId> enemies = GetUniqueEnemies();
    // IsValid has to come first, as HideInUI is read through the id.
    std::erase_if(enemies, [](const EnemySettingId& enemy) { return !enemy.IsValid() || enemy->HideInUI; });
    return enemies;
}

std::vector<RollRules> StageSetting::GetBonusAbilityRollRules(IContext& context) const
{
    // Evaluated anew with each call, so the answer can change with the context.
    const bool useOthers = m_Condition && IsTrue(m_Condition.get(), context);
    return (useOthers ? ConditionalRollBonusSetup : RollBonusSetup)
        .GetBonusAbilityRollRules(EnemiesPerWave(*SpawnPreset));
}

bool StageSetting::IsBossStage() const
{
    if (SpawnPreset.IsValid())
        return SpawnPreset->DoesContainBoss();
    eng::logError("SpawnPreset is not set!");
    return false;
}

std::string StageSetting::GetAttributePowerText(
    const ItemAttributes& attributes, const AttributeSettingId& attribute)
{
    const auto found = std::find_if(attributes.begin(), attributes.end(),
        [&](const ItemAttribute& candidate) { return candidate.Sid == attribute; });
    // Both tests must precede the last line, which reads through the iterator and the id. An
    // attribute that the enemies don't have reads as "0%".
    if (found == attributes.end() || !attribute.IsValid())
        return "0%";
    return attribute->FormatData(attribute->GetDisplayPower(found->V), 1, {});
}

} // namespace Corvane
