#include "castle/IStageGateCondition.h"
#include "castle/campaign/CampaignNews.h"
#include "castle/campaign/ConditionStoryActStars.h"
#include "castle/campaign/StageRewards.h"
#include "castle/campaign/StoryActs.h"
#include "framework/Condition.h"

// What settings can ask the campaign.
namespace Corvane {

class ConditionStageUnlocked final : public Condition, public IStageGateCondition {
    DESCRIBED(ConditionStageUnlocked, Condition)
    FIELD(StageSettingId, m_StageSettingId);
    FIELD(bool, m_Unlocked) = true;
    FIELD(StageDifficulty, m_Difficulty) = StageDifficulty::Common;

    bool Holds(const IContext& context) const override
    {
        return context.Service<CastleService>().IsStageUnlocked(m_StageSettingId, m_Difficulty) == m_Unlocked;
    }
    StageSettingId GetRequiredStage() const override
    {
        return m_Unlocked ? m_StageSettingId : StageSettingId();
    }
};

/// A chest of a normal stage can be opened.
class ConditionStageChestWaits final : public Condition {
    DESCRIBED(ConditionStageChestWaits, Condition)

    bool Holds(const IContext& context) const override
    {
        return context.Service<StageRewards>().FindUncollectedReward(StageDifficulty::Common).has_value();
    }
};

bool ConditionStoryActStars::Holds(const IContext& context) const
{
    return context.Service<StoryActs>().GetStarsFromAct(m_StoryActSettingId).x >= m_StarsRequired;
}

// The next three hold while the hub has something to show of the last run.

class ConditionNewActUnlocked final : public Condition {
    DESCRIBED(ConditionNewActUnlocked, Condition)
    FIELD(bool, m_Active) = true;

    bool Holds(const IContext& context) const override
    {
        return context.Service<CampaignNews>().HasAct() == m_Active;
    }
};

class ConditionNewStageUnlocked final : public Condition {
    DESCRIBED(ConditionNewStageUnlocked, Condition)
    FIELD(bool, m_Active) = true;

    bool Holds(const IContext& context) const override
    {
        return context.Service<CampaignNews>().HasStage() == m_Active;
    }
};

class ConditionNewRewardUnlocked final : public Condition {
    DESCRIBED(ConditionNewRewardUnlocked, Condition)
    FIELD(bool, m_Active) = true;

    bool Holds(const IContext& context) const override
    {
        return context.Service<CampaignNews>().HasChests() == m_Active;
    }
};

} // namespace Corvane
