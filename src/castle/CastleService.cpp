#include "castle/ICastleService.h"
#include "core/Lifecycle.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"

#include <unordered_map>

namespace Corvane {

namespace {

/// Knows the castles and their stages. What players reach there lasts until the game is closed, and no stage
/// drops anything yet.
class CastleService final : public ICastleService, public IStarteableWithContext {
public:
    void OnStart(IContext& context) override
    {
        m_Castles = context.Settings().Require<CastleSettingCollection>();
    }

    CastleSettingId GetCastleSettingId(const StageSettingId& stage) const override
    {
        for (size_t i = 0; i < m_Castles->GetChildCount(); ++i)
            if (std::ranges::count((*m_Castles)[i].Stages, stage))
                return (*m_Castles)[i];
        return {};
    }

    StageDifficulty GetSelectedDifficulty(const CastleSettingId&) const override
    {
        return StageDifficulty::Common;
    }

    InventorySource GetStageSource(StageDifficulty difficulty) const override
    {
        return {"STORY", difficulty == StageDifficulty::Epic ? "STORY_STAGE_HARD" : "STORY_STAGE_NORMAL"};
    }

    bool IsStageCleared(const StageSettingId& stage, StageDifficulty difficulty) const override
    {
        return GetNumberOfStars(stage, difficulty) > 0;
    }

    int GetNumberOfStars(const StageSettingId& stage, StageDifficulty difficulty) const override
    {
        const auto found = m_Stars.find(stage);
        return difficulty == StageDifficulty::Epic || found == m_Stars.end() ? 0 : found->second;
    }

    BasicAttributeProviderSetting CalculateAttributes(
        const StageSettingId& stage, StageDifficulty difficulty) const override
    {
        const StageSetting& setting = *stage.operator->();
        const CastleSettingId castle = GetCastleSettingId(stage);
        if (setting.AttributeRules == StageAttributeRules::UseLocal || castle.IsEmpty())
            return difficulty == StageDifficulty::Epic ? setting.EpicDifficultyRule.AttributeProviderSetting
                                                       : setting.AttributeProviderSetting;
        const auto index = std::ranges::find(castle->Stages, stage) - castle->Stages.begin();
        return castle->GlobalAttributes(difficulty).GetAttributes(static_cast<int>(index));
    }

    void SetLastPlayed(const CastleSettingId&, const StageSettingId&) override { }

    void UpdateStageData(
        const StageSettingId& stage, float castleHealth, float, StageDifficulty difficulty) override
    {
        if (castleHealth <= 0 || difficulty == StageDifficulty::Epic)
            return;
        const int earned = castleHealth >= 1 ? 3 : castleHealth >= 0.5f ? 2 : 1;
        int& stars = m_Stars[stage];
        stars = std::max(stars, earned);
    }

    RewardInfo ClaimStageReward(const StageSettingId&, StageDifficulty, float) override { return {}; }

private:
    const CastleSettingCollection* m_Castles = nullptr;
    std::unordered_map<StageSettingId, int> m_Stars;
};

const RegisterService<CastleService> Registered;

} // namespace

} // namespace Corvane
