/*
 * Writes what the settings of one stage hold as text, without running a battle. DescribeStage goes
 * through the waves, then adds the attributes of the enemies and the kills after which cards come.
 * Times and kills are stored as steps from the one before, so both are turned into running totals.
 */
#include "designer/StageReport.h"

#include "battle/agents/enemies/BaseEnemySetting.h"
#include "castle/campaign/CastleSetting.h"
#include "engine/data/Format.h"
#include "framework/Context.h"

namespace Corvane {

namespace {

/// "6 Grunt, 2 Brute", in the order of their coming.
std::string DescribeEnemies(const EnemyWaveSetup& wave)
{
    std::vector<std::pair<std::string, int>> kinds;
    for (const EnemyWaveBlockParallel& root : wave.Blocks)
        root.ForEachBlock([&kinds](const EnemyWaveBlock& block) {
            for (const EnemyWaveBlockEnemyEntry& entry : block.Enemies) {
                const std::string name = entry.Type.ToString();
                // Searches a list, since a map would sort the kinds by name and lose their order.
                // Blocks of 4 Grunt, 2 Brute and 2 Grunt become 6 Grunt and 2 Brute.
                const auto known = std::find_if(
                    kinds.begin(), kinds.end(), [&](const auto& kind) { return kind.first == name; });
                if (known == kinds.end())
                    kinds.emplace_back(name, entry.ECount);
                else
                    known->second += entry.ECount;
            }
        });
    std::string text;
    for (const auto& [name, count] : kinds)
        text += (text.empty() ? "" : ", ") + std::to_string(count) + " " + name;
    return text;
}

std::string DescribeAttributes(const ItemAttributes& attributes)
{
    std::string text;
    for (const ItemAttribute& attribute : attributes)
        text += "  " + attribute.Sid.ToString() + " "
            + StageSetting::GetAttributePowerText({attribute}, attribute.Sid) + "\n";
    return text;
}

} // namespace

std::string DescribeStage(const CastleSetting& castle, int number)
{
    const StageSetting& stage = *castle.Stages.at(static_cast<size_t>(number - 1)).GetSettings();
    std::string text = stage.GetName() + ", " + std::to_string(stage.EnergyCost) + " energy\n";

    float time = 0;
    int all = 0;
    for (size_t i = 0; i < stage.SpawnPreset->Waves.size(); ++i) {
        const EnemyWaveSetup& wave = stage.SpawnPreset->Waves[i];
        const int count = wave.GetAllEnemyCount();
        // SpawnTime is added to that of the waves before: 5, 20 and 20 are written as 5, 25 and 45
        // s.
        time += wave.SpawnTime;
        all += count;
        text += eng::format(
            "  wave {0} after {1} s: {2} enemies: {3}\n", i + 1, time, count, DescribeEnemies(wave));
    }
    text += eng::format("  {0} enemies{1}\n", all, stage.IsBossStage() ? ", with a boss" : "");

    const bool isLocal = stage.AttributeRules == StageAttributeRules::UseLocal;
    text += "enemies\n"
        + DescribeAttributes(isLocal ? stage.AttributeProviderSetting.Attributes
                                     : castle.CommonGlobalAttributes.GetAttributes(number - 1).Attributes);

    text += "cards after kills\n ";
    // The roll rules want a context, but no services are registered for it here. The locator is
    // declared first, so it outlives the context that points to it.
    DependencyLocator none;
    Context context;
    context.SetServices(&none);
    int kills = 0;
    // Counts of 5, 8 and 10 are written as 5 13 23.
    for (const RollRules& choice : stage.GetBonusAbilityRollRules(context))
        text += " " + std::to_string(kills += choice.CurrencyCount);
    return text + "\n";
}

} // namespace Corvane
