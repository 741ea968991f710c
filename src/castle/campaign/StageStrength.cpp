/*
 * Weighs the health of a stage's enemies against time or against a single hit. Both questions take
 * the authored health of an enemy and multiply it by one factor for stage and difficulty, so a
 * change to either part reaches both answers. Nothing is stored between calls.
 */
#include "castle/campaign/StageStrength.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/enemies/BaseEnemySetting.h"
#include "castle/campaign/CastleService.h"
#include "framework/IContext.h"

namespace Corvane {

namespace {

double ValueOf(const ItemAttributes& attributes, const AttributeSettingId& wanted)
{
    const auto found = std::ranges::find(attributes, wanted, &ItemAttribute::Sid);
    return found == attributes.end() ? 0 : found->V;
}

/// Of one that comes as it is authored.
double HealthOf(const EnemySettingId& enemy, const ResourceGroupId& health)
{
    if (!enemy.IsValid())
        return 0;
    const AttributeAgentSetting& data = enemy->AttributeData;
    const auto resource = std::ranges::find(data.Resources, health, &ResourceSetup::Rgi);
    // Goes from the resource group to the attribute that feeds it, then to that attribute's value;
    // a missing link counts as 0 health.
    return resource == data.Resources.end() ? 0 : ValueOf(data.Attributes, resource->Attr);
}

double HealthFactor(const IContext& context, const StageSettingId& stage, StageDifficulty difficulty)
{
    // The attribute is a bonus on top of the authored health: 2.5 gives a factor of 3.5, and a
    // stage without it gives 1.
    return 1
        + ValueOf(context.Service<CastleService>().CalculateAttributes(stage, difficulty).Attributes,
            context.Settings<GameplayCommonSetting>().EnemyHealthAttributeId);
}

} // namespace

double GetDamageAsked(const IContext& context, const StageSettingId& stage, StageDifficulty difficulty)
{
    constexpr double WayToTheWall = 20; // seconds
    const auto& common = context.Settings<GameplayCommonSetting>();
    const SpawnSetting& waves = *stage->SpawnPreset;
    double health = 0, seconds = WayToTheWall;
    waves.ForEachEnemy([&](const EnemyWaveBlockEnemyEntry& entry) {
        const BaseEnemySetting& enemy = *entry.Type;
        const EnemySettingDiedEvent& heirs = enemy.DiedEvent;
        const EnemySettingSpawningOtherEnemiesEvent& guests = enemy.SpawningOtherEnemiesEvent;
        // Ten enemies of 100 health that each leave two of 30 add 10 * (100 + 2 * 30) = 1600. An
        // empty EnemyToSpawn adds 0.
        health += entry.ECount
            * (HealthOf(entry.Type, common.HealthResourceGroupId)
                + heirs.EnemyCount * HealthOf(heirs.EnemyToSpawn, common.HealthResourceGroupId)
                + guests.EnemyCountForRoll * HealthOf(guests.EnemyToSpawn, common.HealthResourceGroupId));
    });
    for (const EnemyWaveSetup& wave : waves.Waves)
        seconds += static_cast<double>(wave.SpawnTime);
    // The factor is the same for all enemies, so it is applied once to the sum. 1600 health, a
    // factor of 2 and waves of 30 and 50 seconds give 3200 / (20 + 80) = 32.
    return health * HealthFactor(context, stage, difficulty) / seconds;
}

int GetLastStageFelledBy(const IContext& context, double hit)
{
    const auto& campaign = context.Service<CastleService>();
    const ResourceGroupId& health = context.Settings<GameplayCommonSetting>().HealthResourceGroupId;
    int last = 0;
    for (const StageSettingId& stage : campaign.GetMainCastleId()->Stages) {
        const double factor = HealthFactor(context, stage, StageDifficulty::Common);
        // Includes those that others bring or throw. The comparison is strict: at a factor of 2, a
        // hit of 500 fells an enemy of 250 health, while one of 251 survives and ends the search
        // with the previous stage's number.
        for (const EnemySettingId& enemy : stage->GetUniqueEnemies())
            if (enemy.IsValid() && enemy->Class != EnemyClass::Boss && HealthOf(enemy, health) * factor > hit)
                return last;
        last = campaign.GetStageNumber(stage);
    }
    return last;
}

} // namespace Corvane
