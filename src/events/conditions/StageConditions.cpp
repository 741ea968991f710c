#include "battle/run/MatchData.h"
#include "battle/run/MatchMakingService.h"
#include "castle/campaign/CastleService.h"
#include "framework/ConditionCompare.h"
#include "framework/IContext.h"

/// What designers may ask of the campaign's stages, and of the one that is played.
namespace Corvane {

class StageCondition : public Condition {
    DESCRIBED(StageCondition, Condition)
protected:
    const CastleService& Castle() const { return m_Context->Service<CastleService>(); }
    /// None before the first run.
    const MatchData* Match() const { return m_Context->Service<MatchMakingService>().GetMatchData().get(); }

private:
    void OnGameContexts(IContext& context) final { m_Context = &context; }
    IContext* m_Context = nullptr;
};

class ConditionStageCleared final : public StageCondition {
    DESCRIBED(ConditionStageCleared, StageCondition)
    FIELD(StageSettingId, m_StageSettingId);
    FIELD(bool, m_Cleared) = true;
    FIELD(StageDifficulty, m_Difficulty) = StageDifficulty::Common;

    bool OnIsTrue() const override
    {
        return Castle().IsStageCleared(m_StageSettingId, m_Difficulty) == m_Cleared;
    }
};

class StageClearedCondition final : public StageCondition {
    DESCRIBED(StageClearedCondition, StageCondition)
    FIELD(StageSettingId, m_StageSettingId);
    FIELD(bool, m_Completed) = true;
    FIELD(bool, m_FullCleared) = false; // with all stars

    bool OnIsTrue() const override
    {
        const bool isDone = m_FullCleared
            ? Castle().IsStageCompleted(m_StageSettingId, StageDifficulty::Common)
            : Castle().IsStageCleared(m_StageSettingId, StageDifficulty::Common);
        return isDone == m_Completed;
    }
};

class ConditionGameplayCurrentStage final : public StageCondition {
    DESCRIBED(ConditionGameplayCurrentStage, StageCondition)
    FIELD(StageSettingId, m_CurrentStage);
    bool OnIsTrue() const override { return Match() && Match()->StageId == m_CurrentStage; }
};

class ConditionGameplayCurrentStageStatus final : public StageCondition {
    DESCRIBED(ConditionGameplayCurrentStageStatus, StageCondition)
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::Equal;
    FIELD(int, m_Stars) = 2;

    bool OnIsTrue() const override
    {
        return Match()
            && Compare(
                m_Compare, Castle().GetNumberOfStars(Match()->StageId, StageDifficulty::Common), m_Stars);
    }
};

} // namespace Corvane
