#include "castle/campaign/StoryActs.h"

#include "castle/campaign/CastleService.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

StoryActs::StoryActs(CastleService& castle, StageDataV2& data, IContext& context)
    : m_Castle(castle)
    , m_StageData(data)
    , m_Context(context)
    , m_SceneryService(context.Services().Get<ISceneryService>())
{
    m_Acts[StageDifficulty::Common];
    m_Acts[StageDifficulty::Epic];
    for (const auto* settings : context.Settings().GetAll<StoryActSettingCollection>()) {
        Acts& acts = m_Acts[settings->Difficulty];
        acts.Settings = settings;
        acts.Ids = settings->GetAllSettingIds();
    }
}

void StoryActs::Start()
{
    const bool isOldPlayer = !m_StageData.HasMigratedToNewAct();
    std::vector<StoryActSettingId> newNormalActs;
    for (auto& [difficulty, acts] : m_Acts) {
        const std::vector<StoryActSettingId> newActs = m_StageData.InitActData(acts.Ids);
        if (difficulty == StageDifficulty::Common)
            newNormalActs = newActs;
        if (isOldPlayer)
            MigrateToActs(difficulty, newActs);
    }
    if (isOldPlayer) {
        KeepHardStagesOpen();
        m_StageData.SetHasMigratedToNewAct();
        m_StageData.Save();
    }

    for (auto& [difficulty, acts] : m_Acts)
        acts.Unlocked = CountUnlocked(acts);
    const std::vector<StoryActSettingId>& normal = m_Acts[StageDifficulty::Common].Ids;
    if (!normal.empty())
        m_Acts[StageDifficulty::Common].Unfolded = {GetHighestUnlockedAct(Among::Normal)};
    if (Acts& hard = m_Acts[StageDifficulty::Epic]; !hard.Ids.empty())
        hard.Unfolded = {hard.Ids.front()};
    for (const StoryActSettingId& act : newNormalActs)
        m_ActUnlocked |= act != normal.front() && IsStoryActUnlocked(act);
}

/// Players of the time before acts find those open that they had reached.
void StoryActs::MigrateToActs(StageDifficulty difficulty, const std::vector<StoryActSettingId>& newActs)
{
    int opened = 0;
    for (const StoryActSettingId& act : newActs) {
        const std::vector<StageSettingId>& stages = act->Stages;
        if (std::none_of(stages.begin(), stages.end(),
                [&](const StageSettingId& stage) { return m_Castle.IsStageUnlocked(stage, difficulty); }))
            continue;
        m_StageData.ChangeAct(act)->Data.y = 1;
        ++opened;
    }
    // by design: who had played all five acts of that time is led to the newest one
    if (difficulty == StageDifficulty::Common && opened == 5)
        m_ActUnlocked = m_UnlockedForCompletePlayer = true;
}

void StoryActs::KeepHardStagesOpen()
{
    if (m_Castle.GetMainCastleId().IsEmpty())
        return;
    const std::vector<StageSettingId>& stages = m_Castle.GetMainCastleId()->Stages;
    for (size_t i = stages.size(); i-- > 0;) {
        if (!m_Castle.IsStageCleared(stages[i], StageDifficulty::Epic))
            continue;
        for (size_t before = 0; before <= i; ++before)
            m_StageData.ChangeStage(stages[before]).D2.x = 1;
        return;
    }
}

StageDifficulty StoryActs::Selected() const
{
    return m_Castle.GetSelectedDifficulty();
}

StageDifficulty StoryActs::DifficultyOf(const StoryActSettingId& act) const
{
    const std::vector<StoryActSettingId>& hard = m_Acts.at(StageDifficulty::Epic).Ids;
    const bool isHard = std::find(hard.begin(), hard.end(), act) != hard.end();
    return isHard ? StageDifficulty::Epic : StageDifficulty::Common;
}

const std::vector<StoryActSettingId>& StoryActs::GetAllCurrentActs() const
{
    return Current().Ids;
}

std::vector<StoryActSettingId> StoryActs::GetAllActs() const
{
    std::vector<StoryActSettingId> all;
    for (const auto& [difficulty, acts] : m_Acts)
        all.insert(all.end(), acts.Ids.begin(), acts.Ids.end());
    return all;
}

// --- which are open

bool StoryActs::IsStoryActUnlocked(const StoryActSettingId& act)
{
    const StoryActInfo* known = m_StageData.GetAct(act);
    if (!known || known->IsUnlocked())
        return known;
    if (!IsTrue(act->UnlockCondition.get(), m_Context))
        return false;
    m_StageData.ChangeAct(act)->Data.y = 1;
    m_StageData.Save();
    return true;
}

int StoryActs::CountUnlocked(const Acts& acts)
{
    return static_cast<int>(std::count_if(acts.Ids.begin(), acts.Ids.end(),
        [this](const StoryActSettingId& act) { return IsStoryActUnlocked(act); }));
}

StoryActSettingId StoryActs::GetHighestUnlockedAct(Among among)
{
    const std::vector<StoryActSettingId>& acts
        = among == Among::Normal ? m_Acts[StageDifficulty::Common].Ids : Current().Ids;
    for (size_t i = acts.size(); i-- > 0;)
        if (IsStoryActUnlocked(acts[i]))
            return acts[i];
    return acts.empty() ? StoryActSettingId() : acts.front();
}

void StoryActs::CheckNewActUnlock()
{
    const int unlocked = CountUnlocked(Current());
    if (unlocked <= Current().Unlocked)
        return;
    Current().Unlocked = unlocked;
    m_ActUnlocked = true;
}

eng::Task<> StoryActs::ScrollToNewlyUnlockedAct()
{
    m_ActUnlocked = false;
    const auto answer = std::make_shared<StoryActScreenData>();
    answer->StoryActSettingId = GetHighestUnlockedAct(Among::Current);
    if (m_UnlockedForCompletePlayer)
        SetStoryActShown(answer->StoryActSettingId, true);
    SceneryData data;
    data.Add(answer);
    const StoryActSettingCollection* settings = m_Acts[StageDifficulty::Common].Settings;
    co_await m_SceneryService->Show(settings->m_ActUnlockedScenery, std::move(data)).WaitForHide();
    if (answer->ShowAct && m_Castle.Map())
        co_await m_Castle.Map()->ScrollToAct();
}

StoryActSettingId StoryActs::GetActFromStage(const StageSettingId& stage) const
{
    const std::vector<StoryActSettingId>& acts = Current().Ids;
    for (size_t i = acts.size(); i-- > 0;) {
        const std::vector<StageSettingId>& stages = acts[i]->Stages;
        if (std::find(stages.begin(), stages.end(), stage) != stages.end())
            return acts[i];
    }
    return {};
}

StageSettingId StoryActs::GetHighestAvailableStage(const StoryActSettingId& act) const
{
    const std::vector<StageSettingId>& stages = act->Stages;
    if (stages.empty()) {
        eng::logError("There are no stages in an ACT " + act->GetName() + " WTF");
        return {};
    }
    for (size_t i = stages.size(); i-- > 0;)
        if (m_Castle.IsStageUnlocked(stages[i], Selected()))
            return stages[i];
    return stages.front();
}

StageSettingId StoryActs::GetNewestStage()
{
    const StoryActSettingId act = GetHighestUnlockedAct(Among::Current);
    return act.IsEmpty() ? StageSettingId() : GetHighestAvailableStage(act);
}

std::string StoryActs::GetHardStageCondition(const StageSettingId& stage) const
{
    const StoryActSettingCollection* hard = m_Acts.at(StageDifficulty::Epic).Settings;
    return hard ? hard->GetStageConditionText(m_Castle.GetStageNumber(stage)) : "";
}

void StoryActs::OpenStoryActBook(const StoryActSettingId& act) const
{
    StoryActScreenData data;
    data.StoryActSettingId = act;
    m_SceneryService->Show(m_Acts.at(StageDifficulty::Common).Settings->m_StoryActBookScenery, {data});
}

// --- stars

eng::Int2 StoryActs::GetStarsFromAct(const StoryActSettingId& act) const
{
    const bool isHard = DifficultyOf(act) == StageDifficulty::Epic;
    eng::Int2 stars(0);
    for (const StageSettingId& stage : act->Stages) {
        stars.x += isHard ? m_Castle.IsStageCleared(stage, StageDifficulty::Epic)
                          : m_Castle.GetNumberOfStars(stage, StageDifficulty::Common);
        stars.y += isHard ? 1 : 3;
    }
    return stars;
}

eng::Int2 StoryActs::GetStarsFromAct(const std::vector<StoryActSettingId>& acts) const
{
    eng::Int2 stars(0);
    for (const StoryActSettingId& act : acts)
        stars += GetStarsFromAct(act);
    return stars;
}

bool StoryActs::CollectedAllStarsFromAct(const StoryActSettingId& act) const
{
    const eng::Int2 stars = GetStarsFromAct(act);
    return stars.x == stars.y;
}

bool StoryActs::IsActRewardClaimed(const StoryActSettingId& act) const
{
    const StoryActInfo* known = m_StageData.GetAct(act);
    return !known || known->IsRewardClaimed();
}

bool StoryActs::CanCollectActReward(const StoryActSettingId& act) const
{
    return CollectedAllStarsFromAct(act) && !IsActRewardClaimed(act);
}

// --- the map

std::vector<StoryActPair> StoryActs::GetStoryActPair() const
{
    std::vector<StoryActPair> entries;
    int place = 0;
    for (const StoryActSettingId& act : Current().Ids) {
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

int StoryActs::GetStageScrollIndex(const eng::Guid& actOrStage) const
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

bool StoryActs::IsStoryActShown(const StoryActSettingId& act) const
{
    return !Current().Unfolded.contains(act);
}

void StoryActs::SetStoryActShown(const StoryActSettingId& act, bool folded)
{
    if (folded)
        Current().Unfolded.erase(act);
    else
        Current().Unfolded.insert(act);
}

bool StoryActs::CanCollapseAct(const StoryActSettingId& act) const
{
    return IsTrue(act->AllowCollapseCondition.get(), m_Context);
}

} // namespace Corvane
