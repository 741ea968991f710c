/*
 * Keeps the player's saved campaign in step with the castles and acts of the settings, and answers
 * questions about it. LoadData first completes the lists, then builds the look-ups, then numbers
 * and unlocks the stages. The look-ups hold pointers into the vectors, so GetStage, GetCastle and
 * their like work only after it. Changes go through ChangeStage and ChangeAct, which mark the data
 * for saving. Migrate fills the same lists from the older format.
 */
#include "castle/campaign/StageDataV2.h"

#include "castle/campaign/StoryActSetting.h"
#include "engine/base/Log.h"

#include <unordered_set>

namespace Corvane {

int StageInfoV2::GetNumberOfStars(StageDifficulty difficulty) const
{
    // Without its own star the hard difficulty falls through to the common ones, so the answer is
    // then 0 to 3.
    if (difficulty == StageDifficulty::Epic && HasStars(StageStars::Star4))
        return 4;
    return HasStars(StageStars::Star1) + HasStars(StageStars::Star2) + HasStars(StageStars::Star3);
}

StageClearRewardState StageInfoV2::GetChestState(StageClearRewardType chest) const
{
    if (std::find(AllChests.begin(), AllChests.end(), chest) == AllChests.end()) {
        eng::logError("Should not happen WTF. Trying to get StageClearRewardType that does not exist");
        return StageClearRewardState::Locked;
    }
    // The star decides first: a chest counts as locked without it, even if its claimed bit is set.
    if (!HasStars(StarOf(chest)))
        return StageClearRewardState::Locked;
    return Progress.Chests.IsClaimed(PlaceOf(chest)) ? StageClearRewardState::Collected
                                                     : StageClearRewardState::Unlocked;
}

// --- loading

void StageDataV2::LoadData(const std::vector<CastleSettingId>& allCastles)
{
    // Holds the stages that already have a record in a castle of these settings. Those in unknown
    // castles are left out, so that TakeOver gets to look for them.
    std::unordered_set<StageSettingId> known;
    for (const CastleInfoV2& castle : Castles)
        if (castle.IsKnown())
            for (const StageInfoV2& stage : castle.Stages)
                known.insert(stage.Id);
    // Built anew from the settings at each load, so progress in these castles starts from nothing.
    m_SessionCastles.clear();
    for (const CastleSettingId& id : allCastles) {
        CastleInfoV2& castle = CastleRecord(id);
        // The insertion succeeds once per id, so a stage that two castles list gets its record in
        // the first of them only.
        for (const StageSettingId& stage : id->Stages)
            if (known.insert(stage).second)
                castle.Stages.push_back(TakeOver(stage));
    }
    // Has to wait until the loop above is done: adding a castle or a stage can move the records
    // that the look-ups point to.
    BuildLookUps();

    for (const CastleSettingId& id : allCastles) {
        int number = 0;
        const StageInfoV2* previous = nullptr;
        for (const StageSettingId& stageId : id->Stages) {
            StageInfoV2& stage = *Find(stageId).Stage;
            stage.SessionStageNumber = ++number;
            // A stage opens by default or through the first star of the one before it. If A is won
            // and B is not, B opens and C stays locked, since the star counts and not the
            // unlocking.
            const bool isOpen
                = stageId->IsUnlockedByDefault || (previous && previous->HasStars(StageStars::Star1));
            // Only a locked stage is raised to 1, because higher steps record how far the
            // tutorial's analytics have come.
            if (stage.Progress.Step == 0 && isOpen)
                stage.Progress.Step = 1;
            previous = &stage;
        }
    }
    MarkAsDirty();
}

// Finds the saved record or makes one in the list that the castle's SaveProgress selects. The
// default unlocking is applied to a new record only, so a saved state stays as it is.
CastleInfoV2& StageDataV2::CastleRecord(const CastleSettingId& id)
{
    for (CastleInfoV2& castle : Castles)
        if (castle.CastleSettingId == id)
            return castle;
    CastleInfoV2& castle = (id->SaveProgress ? Castles : m_SessionCastles).emplace_back();
    castle.CastleSettingId = id;
    castle.Progress.IsUnlocked = id->IsUnlockedByDefault;
    return castle;
}

/// With the progress that it has in a castle of another version, or else as a new one.
StageInfoV2 StageDataV2::TakeOver(const StageSettingId& id)
{
    StageInfoV2 taken;
    taken.Id = id;
    for (CastleInfoV2& castle : Castles) {
        if (castle.IsKnown())
            continue;
        const auto found = std::ranges::find(castle.Stages, id, &StageInfoV2::Id);
        if (found == castle.Stages.end())
            continue;
        // Copied before the erasure, which invalidates the iterator. The stage moves, so its
        // progress doesn't remain in the unknown castle as well.
        taken = *found;
        castle.Stages.erase(found);
        break;
    }
    return taken;
}

// Must run again whenever the lists have grown. Castles unknown to these settings stay in the
// saved list but can't be found through the look-ups.
void StageDataV2::BuildLookUps()
{
    m_Stages.clear();
    m_Castles.clear();
    for (auto* castles : {&Castles, &m_SessionCastles})
        for (CastleInfoV2& castle : *castles) {
            if (!castle.IsKnown())
                continue;
            m_Castles[castle.CastleSettingId] = &castle;
            for (StageInfoV2& stage : castle.Stages)
                m_Stages[stage.Id] = {&castle, &stage};
        }
}

std::vector<StoryActSettingId> StageDataV2::InitActData(const std::vector<StoryActSettingId>& allActs)
{
    std::vector<StoryActSettingId> added;
    // Runs from the last act to the first, and the test before the decrement ends it at index 0.
    // With A, B and C in the settings and B saved, C and then A are added and returned.
    for (size_t i = allActs.size(); i-- > 0;) {
        const auto isThis = [&](const StoryActInfo& act) { return act.ID == allActs[i]; };
        if (std::none_of(StoryActs.begin(), StoryActs.end(), isThis)) {
            StoryActs.emplace_back().ID = allActs[i];
            added.push_back(allActs[i]);
        }
    }
    return added;
}

void StageDataV2::Migrate(StageData& old)
{
    Castles.clear();
    for (const CastleInfo& from : old.Castles) {
        const CastleSetting* settings = from.CastleSettingId.GetSettings();
        if (!settings || !settings->SaveProgress)
            continue;
        CastleInfoV2& castle = Castles.emplace_back();
        castle.CastleSettingId = from.CastleSettingId;
        castle.Progress.IsUnlocked = from.Progress.IsUnlocked;
        for (const StageInfo& stage : from.Stages) {
            StageInfoV2& to = castle.Stages.emplace_back();
            to.Id = stage.StageSettingId;
            // Any unlocked value becomes step 1, so the tutorial steps of an old stage count as
            // not yet recorded.
            to.Progress.Step = stage.Progress.IsUnlocked != 0;
            to.Progress.LongestRun = stage.Progress.LongestRun;
            constexpr int Opened = static_cast<int>(StageClearRewardState::Collected);
            // The place in AllChests is the index into the old data. Two stars set the bits of its
            // first two chests, and states of 2, 0, 0, 0 mark the first one as claimed.
            for (int i = 0; i < static_cast<int>(AllChests.size()); ++i) {
                const StageClearRewardType chest = AllChests[static_cast<size_t>(i)];
                if (stage.NumberOfStars > i)
                    to.Progress.Stars |= static_cast<int>(StarOf(chest));
                if (stage.StageRewardStates[i] == Opened)
                    to.Progress.Chests.Add(PlaceOf(chest));
            }
        }
    }
}

// --- asking

const StageDataV2::Place& StageDataV2::Find(const StageSettingId& id) const
{
    const auto found = m_Stages.find(id);
    if (found == m_Stages.end())
        throw eng::Error(
            eng::ErrorKind::InvalidState, "Stage " + id.ToString() + " is missing in user data!!!");
    return found->second;
}

const StageInfoV2& StageDataV2::GetStage(const StageSettingId& id) const
{
    return *Find(id).Stage;
}

StageInfoV2& StageDataV2::ChangeStage(const StageSettingId& id)
{
    // Marked here because the caller writes through the reference afterwards, out of sight of this
    // class.
    MarkAsDirty();
    return *Find(id).Stage;
}

const CastleInfoV2& StageDataV2::GetCastleOf(const StageSettingId& id) const
{
    return *Find(id).Castle;
}

const CastleInfoV2& StageDataV2::GetCastle(const CastleSettingId& id) const
{
    const auto found = m_Castles.find(id);
    if (found == m_Castles.end())
        throw eng::Error(
            eng::ErrorKind::InvalidState, "castle " + id.ToString() + " is missing in the saved campaign");
    return *found->second;
}

const StoryActInfo* StageDataV2::GetAct(const StoryActSettingId& id) const
{
    for (const StoryActInfo& act : StoryActs)
        if (act.ID == id)
            return &act;
    eng::logError("WTF " + id.ToString() + " not found in lookup!");
    return nullptr;
}

StoryActInfo* StageDataV2::ChangeAct(const StoryActSettingId& id)
{
    MarkAsDirty();
    // Shares the search and its log entry with GetAct. The cast is sound because this method isn't
    // const, so the act itself isn't either.
    return const_cast<StoryActInfo*>(GetAct(id));
}

void StageDataV2::SetHasMigratedToNewAct()
{
    MigratedToNewAct = true;
    MarkAsDirty();
}

bool StageDataV2::WasStageClearedOnFirstStar(const StageSettingId& id) const
{
    // Goes through unknown castles too, but not through those of the session. The first record of
    // the stage decides, and an empty id matches none.
    for (const CastleInfoV2& castle : Castles)
        for (const StageInfoV2& stage : castle.Stages)
            if (!id.IsEmpty() && stage.Id == id)
                return stage.HasStars(StageStars::Star1);
    return false;
}

} // namespace Corvane
