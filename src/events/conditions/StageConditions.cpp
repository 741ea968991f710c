/*
 * Conditions on what was reached in the campaign and on the stage of the present match. Results
 * come from CastleService; the stage that is played comes from the match data, which Match()
 * fetches anew for each question. Without a match, the conditions that need one don't hold.
 */
#include "battle/run/MatchData.h"
#include "battle/run/MatchMakingService.h"
#include "castle/campaign/CastleService.h"
#include "framework/ConditionCompare.h"
#include "framework/IContext.h"

/// What designers may ask of the campaign's stages, and of the one that is played.
namespace Corvane {

namespace {

/// None before the first run.
const MatchData* Match(const IContext& context)
{
    // The pointer owns nothing. Use it within the call and don't keep it, and check it for null
    // first.
    return context.Service<MatchMakingService>().GetMatchData().get();
}

} // namespace

class ConditionStageCleared final : public Condition {
    DESCRIBED(ConditionStageCleared, Condition)
    FIELD(StageSettingId, m_StageSettingId);
    FIELD(bool, m_Cleared) = true;
    FIELD(StageDifficulty, m_Difficulty) = StageDifficulty::Common;

    bool Holds(const IContext& context) const override
    {
        // Asks about one difficulty: a stage cleared on Common says nothing here about a harder
        // one.
        return context.Service<CastleService>().IsStageCleared(m_StageSettingId, m_Difficulty) == m_Cleared;
    }
};

class StageClearedCondition final : public Condition {
    DESCRIBED(StageClearedCondition, Condition)
    FIELD(StageSettingId, m_StageSettingId);
    FIELD(bool, m_Completed) = true;
    FIELD(bool, m_FullCleared) = false; // with all stars

    bool Holds(const IContext& context) const override
    {
        const auto& castle = context.Service<CastleService>();
        // Both questions are about the Common difficulty. With m_FullCleared set and m_Completed
        // false, it holds for a stage that was cleared but still lacks stars, as well as for one
        // never cleared.
        const bool isDone = m_FullCleared ? castle.IsStageCompleted(m_StageSettingId, StageDifficulty::Common)
                                          : castle.IsStageCleared(m_StageSettingId, StageDifficulty::Common);
        return isDone == m_Completed;
    }
};

class ConditionGameplayCurrentStage final : public Condition {
    DESCRIBED(ConditionGameplayCurrentStage, Condition)
    FIELD(StageSettingId, m_CurrentStage);
    bool Holds(const IContext& context) const override
    {
        const MatchData* match = Match(context);
        return match && match->StageId == m_CurrentStage;
    }
};

class ConditionGameplayCurrentStageStatus final : public Condition {
    DESCRIBED(ConditionGameplayCurrentStageStatus, Condition)
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::Equal;
    FIELD(int, m_Stars) = 2;

    bool Holds(const IContext& context) const override
    {
        const MatchData* match = Match(context);
        // Checked before the comparison, so that even "fewer than 2 stars" fails without a match,
        // instead of passing as if there were 0.
        if (!match)
            return false;
        const auto& castle = context.Service<CastleService>();
        // The stars are those that the campaign has on record for the stage, not a result read
        // from the match.
        return Compare(m_Compare, castle.GetNumberOfStars(match->StageId, StageDifficulty::Common), m_Stars);
    }
};

} // namespace Corvane
