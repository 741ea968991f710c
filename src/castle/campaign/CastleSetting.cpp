/*
 * Puts a castle's stages into one playing order and finds stages in it by position. OnStart fills
 * Stages from the acts, so for a castle with acts it has to run before a stage is asked for.
 * GetStage takes an index from 0 while GetStageNumber counts from 1, and GetNextStage rests on
 * that difference. The empire methods use their arguments alone and scale enemy power to that of
 * the player.
 */
#include "castle/campaign/CastleSetting.h"

#include "castle/campaign/StoryActSetting.h"

namespace Corvane {

void CastleSetting::OnStart()
{
    if (Acts.IsEmpty())
        return;
    Stages.clear(); // published settings may have brought them
    for (const StoryActSettingId& act : Acts->GetAllSettingIds())
        Stages.insert(Stages.end(), act->Stages.begin(), act->Stages.end());
}

const StageSettingId* CastleSetting::GetStage(int floorIndex, AtEnd atEnd) const
{
    if (Stages.empty() || floorIndex < 0)
        return nullptr;
    const auto index = static_cast<size_t>(floorIndex);
    // With 5 stages, index 7 gives index 2 when starting again and index 4 when staying at the
    // last.
    return &Stages[atEnd == AtEnd::StartAgain ? index % Stages.size() : std::min(index, Stages.size() - 1)];
}

const StageSettingId* CastleSetting::GetNextStage(const StageSettingId& stage, AtEnd atEnd) const
{
    // A number from 1 is also the index from 0 of the stage behind it: the third stage has number
    // 3, and index 3 is the fourth.
    return GetStage(GetStageNumber(stage), atEnd);
}

int CastleSetting::GetStageNumber(const StageSettingId& stage) const
{
    const auto place = std::find(Stages.begin(), Stages.end(), stage);
    return place == Stages.end() ? 0 : static_cast<int>(place - Stages.begin()) + 1;
}

float CastleSetting::GetEmpireDifficultyMultiplier(
    int firstStagePower, int playerPower, float rarityMultiplier) const
{
    if (playerPower <= firstStagePower || firstStagePower == 0)
        return 1;
    const auto first = static_cast<float>(firstStagePower);
    return (static_cast<float>(playerPower - firstStagePower) * rarityMultiplier + first) / first;
}

std::vector<int> CastleSetting::CalculateEmpireEventStagesPower(
    int firstStagePower, int lastStagePower, int stageCount, int playerPower, float rarityMultiplier) const
{
    std::vector<int> powers;
    const float multiplier = GetEmpireDifficultyMultiplier(firstStagePower, playerPower, rarityMultiplier);
    const int first = eng::cut<int>(static_cast<double>(multiplier * static_cast<float>(firstStagePower)));
    const int last = eng::cut<int>(static_cast<double>(multiplier * static_cast<float>(lastStagePower)));
    for (int i = 0; i < stageCount; ++i) {
        // A single stage takes share 0, as stageCount - 1 would divide by 0. Powers 100 and 200
        // with multiplier 1.5 and three stages give 150, 225 and 300.
        const float share = i == 0 ? 0 : static_cast<float>(i) / static_cast<float>(stageCount - 1);
        const float power = static_cast<float>(last - first) * share + static_cast<float>(first);
        powers.push_back(eng::nearestInt(static_cast<double>(power)));
    }
    return powers;
}

} // namespace Corvane
