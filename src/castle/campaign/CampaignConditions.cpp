#include "castle/campaign/CampaignNews.h"
#include "castle/campaign/StoryActs.h"
#include "framework/Condition.h"

// What settings can ask the campaign.
namespace Corvane {

class CampaignCondition : public Condition {
    DESCRIBED(CampaignCondition, Condition)
protected:
    template <class T> const T& Service() const { return m_Context->Service<T>(); }

private:
    void OnGameContexts(IContext& context) final { m_Context = &context; }
    IContext* m_Context = nullptr;
};

class ConditionStageUnlocked final : public CampaignCondition {
    DESCRIBED(ConditionStageUnlocked, CampaignCondition)
    FIELD(StageSettingId, m_StageSettingId);
    FIELD(bool, m_Unlocked) = true;
    FIELD(StageDifficulty, m_Difficulty) = StageDifficulty::Common;

    bool OnIsTrue() const override
    {
        return Service<CastleService>().IsStageUnlocked(m_StageSettingId, m_Difficulty) == m_Unlocked;
    }
};

/// Whether so many stars were collected in all of the acts together.
class ConditionStoryActStars final : public CampaignCondition {
    DESCRIBED(ConditionStoryActStars, CampaignCondition)
    FIELD(std::vector<StoryActSettingId>, m_StoryActSettingId);
    FIELD(int, m_StarsRequired) = 0;

    bool OnIsTrue() const override
    {
        return Service<StoryActs>().GetStarsFromAct(m_StoryActSettingId).x >= m_StarsRequired;
    }
};

// The next three hold while the hub has something to show of the last run.

class ConditionNewActUnlocked final : public CampaignCondition {
    DESCRIBED(ConditionNewActUnlocked, CampaignCondition)
    FIELD(bool, m_Active) = true;

    bool OnIsTrue() const override { return Service<CampaignNews>().HasAct() == m_Active; }
};

class ConditionNewStageUnlocked final : public CampaignCondition {
    DESCRIBED(ConditionNewStageUnlocked, CampaignCondition)
    FIELD(bool, m_Active) = true;

    bool OnIsTrue() const override { return Service<CampaignNews>().HasStage() == m_Active; }
};

class ConditionNewRewardUnlocked final : public CampaignCondition {
    DESCRIBED(ConditionNewRewardUnlocked, CampaignCondition)
    FIELD(bool, m_Active) = true;

    bool OnIsTrue() const override { return Service<CampaignNews>().HasChests() == m_Active; }
};

} // namespace Corvane
