#include "castle/campaign/CampaignList.h"

#include "castle/campaign/CastleService.h"
#include "castle/campaign/StoryActs.h"
#include "framework/RegisterService.h"

namespace Corvane {

namespace {

const RegisterService<CampaignList> Registered;

} // namespace

void CampaignList::Activate()
{
    m_Views = {{StageDifficulty::Common, {}}, {StageDifficulty::Epic, {}}};
    const auto& acts = Service<StoryActs>();
    if (const StoryActSettingId newest = acts.GetHighestUnlockedAct(StageDifficulty::Common);
        !newest.IsEmpty())
        m_Views[StageDifficulty::Common].Unfolded = {newest};
    if (const auto& hard = acts.GetActs(StageDifficulty::Epic); !hard.empty())
        m_Views[StageDifficulty::Epic].Unfolded = {hard.front()};
}

StageDifficulty CampaignList::Selected() const
{
    return Service<CastleService>().GetSelectedDifficulty();
}

std::vector<StoryActPair> CampaignList::GetStoryActPair() const
{
    std::vector<StoryActPair> entries;
    int place = 0;
    for (const StoryActSettingId& act : Service<StoryActs>().GetActs(Selected())) {
        const std::vector<StageSettingId>& stages = act->Stages;
        const auto first = static_cast<int>(entries.size());
        if (IsStoryActShown(act))
            entries.push_back({act, {}, 0, place});
        else
            for (const StageSettingId& stage : stages)
                entries.push_back({act, stage, first, first + static_cast<int>(stages.size()) - 1});
        ++place;
    }
    return entries;
}

int CampaignList::GetStageScrollIndex(const eng::Guid& actOrStage) const
{
    const std::vector<StoryActPair> entries = GetStoryActPair();
    for (size_t i = 0; i < entries.size(); ++i) {
        const StoryActPair& entry = entries[i];
        const eng::Guid& id
            = entry.IsActShown() ? entry.StoryActSettingId.GetGuid() : entry.StageSettingId.GetGuid();
        if (id == actOrStage)
            return static_cast<int>(i);
    }
    return 0;
}

bool CampaignList::IsStoryActShown(const StoryActSettingId& act) const
{
    return !Current().Unfolded.contains(act);
}

void CampaignList::SetStoryActShown(const StoryActSettingId& act, bool folded)
{
    if (folded)
        Current().Unfolded.erase(act);
    else
        Current().Unfolded.insert(act);
}

bool CampaignList::CanCollapseAct(const StoryActSettingId& act) const
{
    return IsTrue(act->AllowCollapseCondition.get(), Context());
}

} // namespace Corvane
