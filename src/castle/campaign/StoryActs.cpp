#include "castle/campaign/StoryActs.h"

#include "castle/campaign/CampaignList.h"
#include "castle/campaign/CastleService.h"
#include "framework/RegisterService.h"
#include "ui/sceneries/ISceneryService.h"

#include <ranges>

namespace Corvane {

namespace {

const RegisterService<StoryActs> Registered;

} // namespace

void StoryActs::OnStart(IContext& context)
{
    m_Acts = {{StageDifficulty::Common, {}}, {StageDifficulty::Epic, {}}};
    for (const auto* settings : context.Settings().GetAll<StoryActSettingCollection>()) {
        Acts& acts = m_Acts[settings->Difficulty];
        acts.Settings = settings;
        acts.Ids = settings->GetAllSettingIds();
    }
    auto& data = UserData<StageDataV2>();
    const bool isOldPlayer = !data.HasMigratedToNewAct();
    for (auto& [difficulty, acts] : m_Acts) {
        const std::vector<StoryActSettingId> newActs = data.InitActData(acts.Ids);
        if (difficulty == StageDifficulty::Common)
            m_NewActs = newActs;
        if (isOldPlayer)
            MigrateToActs(difficulty, newActs);
    }
    if (isOldPlayer) {
        KeepHardStagesOpen();
        data.SetHasMigratedToNewAct();
        data.Save();
    }
    Service<CastleService>().Won.add({this, &StoryActs::OnWon});
}

/// Players of the time before acts find those open that they had reached.
void StoryActs::MigrateToActs(StageDifficulty difficulty, const std::vector<StoryActSettingId>& newActs)
{
    const auto& castle = Service<CastleService>();
    int opened = 0;
    for (const StoryActSettingId& act : newActs) {
        const std::vector<StageSettingId>& stages = act->Stages;
        if (std::none_of(stages.begin(), stages.end(),
                [&](const StageSettingId& stage) { return castle.IsStageUnlocked(stage, difficulty); }))
            continue;
        UserData<StageDataV2>().ChangeAct(act)->Progress.IsUnlocked = 1;
        ++opened;
    }
    // by design: who had played all five acts of that time is led to the newest one
    m_IsLedOn |= difficulty == StageDifficulty::Common && opened == 5;
}

void StoryActs::KeepHardStagesOpen()
{
    const auto& castle = Service<CastleService>();
    if (castle.GetMainCastleId().IsEmpty())
        return;
    const std::vector<StageSettingId>& stages = castle.GetMainCastleId()->Stages;
    for (size_t i = stages.size(); i-- > 0;) {
        if (!castle.IsStageCleared(stages[i], StageDifficulty::Epic))
            continue;
        for (size_t before = 0; before <= i; ++before)
            UserData<StageDataV2>().ChangeStage(stages[before]).HardProgress.IsUnlocked = 1;
        return;
    }
}

// --- which there are

const std::vector<StoryActSettingId>& StoryActs::GetActs(StageDifficulty difficulty) const
{
    return m_Acts.at(difficulty).Ids;
}

const StoryActSettingCollection& StoryActs::Sceneries() const
{
    return *m_Acts.at(StageDifficulty::Common).Settings;
}

StageDifficulty StoryActs::DifficultyOf(const StoryActSettingId& act) const
{
    const std::vector<StoryActSettingId>& hard = GetActs(StageDifficulty::Epic);
    const bool isHard = std::find(hard.begin(), hard.end(), act) != hard.end();
    return isHard ? StageDifficulty::Epic : StageDifficulty::Common;
}

StoryActSettingId StoryActs::GetActFromStage(const StageSettingId& stage, StageDifficulty difficulty) const
{
    const std::vector<StoryActSettingId>& acts = GetActs(difficulty);
    for (size_t i = acts.size(); i-- > 0;) {
        const std::vector<StageSettingId>& stages = acts[i]->Stages;
        if (std::find(stages.begin(), stages.end(), stage) != stages.end())
            return acts[i];
    }
    return {};
}

StageSettingId StoryActs::GetLastStage(StageDifficulty difficulty) const
{
    for (const StoryActSettingId& act : GetActs(difficulty) | std::views::reverse)
        if (!act->Stages.empty())
            return act->Stages.back();
    return {};
}

// --- which are open

bool StoryActs::OpenActs(StageDifficulty difficulty)
{
    auto& data = UserData<StageDataV2>();
    const std::vector<StoryActSettingId>& acts = GetActs(difficulty);
    bool hasNews = false;
    for (const StoryActSettingId& act : acts) {
        if (act->IsComingSoon || IsStoryActUnlocked(act) || !IsTrue(act->UnlockCondition.get(), Context()))
            continue;
        data.ChangeAct(act)->Progress.IsUnlocked = 1;
        data.Save();
        hasNews |= act != acts.front();
    }
    return hasNews;
}

void StoryActs::BeginBetweenRuns()
{
    UpdateBetweenRuns();
    const std::vector<StoryActSettingId>& acts = GetActs(StageDifficulty::Common);
    if (m_IsLedOn || std::ranges::any_of(m_NewActs, [&](const StoryActSettingId& act) {
            return act != acts.front() && IsStoryActUnlocked(act);
        }))
        Opened.tell();
}

void StoryActs::UpdateBetweenRuns()
{
    for (const auto& [difficulty, acts] : m_Acts)
        if (OpenActs(difficulty) && difficulty == Service<CastleService>().GetSelectedDifficulty())
            Opened.tell();
}

bool StoryActs::IsStoryActUnlocked(const StoryActSettingId& act) const
{
    const StoryActInfo* known = UserData<StageDataV2>().GetAct(act);
    return known && known->IsUnlocked();
}

StoryActSettingId StoryActs::GetHighestUnlockedAct(StageDifficulty difficulty) const
{
    const std::vector<StoryActSettingId>& acts = GetActs(difficulty);
    for (size_t i = acts.size(); i-- > 0;)
        if (IsStoryActUnlocked(acts[i]))
            return acts[i];
    return acts.empty() ? StoryActSettingId() : acts.front();
}

StageSettingId StoryActs::GetHighestAvailableStage(const StoryActSettingId& act) const
{
    const std::vector<StageSettingId>& stages = act->Stages;
    if (stages.empty()) {
        eng::logError("There are no stages in an ACT " + act->GetName() + " WTF");
        return {};
    }
    for (size_t i = stages.size(); i-- > 0;)
        if (Service<CastleService>().IsStageUnlocked(stages[i], DifficultyOf(act)))
            return stages[i];
    return stages.front();
}

StageSettingId StoryActs::GetNewestStage(StageDifficulty difficulty) const
{
    const StoryActSettingId act = GetHighestUnlockedAct(difficulty);
    return act.IsEmpty() ? StageSettingId() : GetHighestAvailableStage(act);
}

std::string StoryActs::GetHardStageCondition(const StageSettingId& stage) const
{
    const StoryActSettingCollection* hard = m_Acts.at(StageDifficulty::Epic).Settings;
    return hard ? hard->GetStageConditionText(Service<CastleService>().GetStageNumber(stage)) : "";
}

std::string StoryActs::GetConditionText(const StoryActSettingId& act) const
{
    if (act->IsComingSoon || !act->HasStarsCondition)
        return act->GetConditionText();
    const auto& castle = Service<CastleService>();
    const StageSettingId& first = act->Stages.front();
    if (castle.IsStageUnlocked(first, DifficultyOf(act)))
        return LocalizedTermId("ACT_STARS_LOCKED").GetTranslationFormatted(act->StarsToUnlock);
    if (GetStarsFromAct(act->ConditionStoryActSettingId).x >= act->StarsToUnlock)
        return LocalizedTermId("STAGE_LOCKED").GetTranslationFormatted(castle.GetStageNumber(first) - 1);
    return act->GetConditionText();
}

void StoryActs::OnWon(const StageWin& win)
{
    if (OpenActs(win.Difficulty))
        Opened.tell();
}

void StoryActs::OpenStoryActBook(const StoryActSettingId& act) const
{
    StoryActScreenData data;
    data.StoryActSettingId = act;
    Service<ISceneryService>().Show(Sceneries().m_StoryActBookScenery, {data});
}

// --- stars

eng::Int2 StoryActs::GetStarsFromAct(const StoryActSettingId& act) const
{
    const auto& castle = Service<CastleService>();
    const bool isHard = DifficultyOf(act) == StageDifficulty::Epic;
    eng::Int2 stars(0);
    for (const StageSettingId& stage : act->Stages) {
        stars.x += isHard ? castle.IsStageCleared(stage, StageDifficulty::Epic)
                          : castle.GetNumberOfStars(stage, StageDifficulty::Common);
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
    const StoryActInfo* known = UserData<StageDataV2>().GetAct(act);
    return !known || known->IsRewardClaimed();
}

bool StoryActs::CanCollectActReward(const StoryActSettingId& act) const
{
    return !act->IsComingSoon && CollectedAllStarsFromAct(act) && !IsActRewardClaimed(act);
}

StoryActSettingId StoryActs::FindActWithReward(StageDifficulty difficulty) const
{
    const std::vector<StoryActSettingId>& acts = GetActs(difficulty);
    const auto found = std::ranges::find_if(
        acts, [this](const StoryActSettingId& act) { return CanCollectActReward(act); });
    return found == acts.end() ? StoryActSettingId() : *found;
}

} // namespace Corvane
