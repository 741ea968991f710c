/*
 * Checks the authored acts of the campaign against each other and against their own unlock
 * conditions, and words the range of stages that players read. Mistakes and mere hints are
 * gathered by two separate checks. Both walk the collections that hold the act and stop at the act
 * itself, so what they find depends on the order of the acts.
 */
#include "castle/campaign/StoryActSetting.h"

#include "castle/campaign/ConditionStoryActStars.h"
#include "settings/CheckedClass.h"
#include "settings/SettingsManager.h"

#include <unordered_set>

namespace Corvane {

namespace {

/// Stages of the normal campaign before that act. The hard acts have the same once more.
std::unordered_set<eng::Guid> StagesBefore(const StoryActSetting& act)
{
    // Stays empty for the first normal act and for a hard act, which no collection of the normal
    // difficulty holds. FindChild must succeed before the inner loop starts, because that loop has
    // no bound other than reaching the act's own address.
    std::unordered_set<eng::Guid> stages;
    for (const auto* acts : SettingsManager::Locator().GetAll<StoryActSettingCollection>())
        if (acts->Difficulty == StageDifficulty::Common && acts->FindChild(act.GetGuid()))
            for (size_t i = 0; &(*acts)[i] != &act; ++i)
                for (const StageSettingId& stage : (*acts)[i].Stages)
                    stages.insert(stage.GetGuid());
    return stages;
}

/// What players read of its stars is what the condition asks for.
void CompareStars(const StoryActSetting& act, const Condition* condition, Mistakes& mistakes)
{
    // Looks into nested AND conditions, so several star conditions are each compared. Other kinds
    // of condition are passed over, and so is a null one, for which both casts give null.
    if (const auto* all = dynamic_cast<const ANDCondition*>(condition))
        for (const auto& operand : all->m_Operands)
            CompareStars(act, operand.get(), mistakes);
    const auto* stars = dynamic_cast<const ConditionStoryActStars*>(condition);
    if (stars && stars->m_StarsRequired != act.StarsToUnlock)
        mistakes.push_back("tells players of " + std::to_string(act.StarsToUnlock)
            + " StarsToUnlock, but its UnlockCondition asks for " + std::to_string(stars->m_StarsRequired));
    if (stars && stars->m_StoryActSettingId != act.ConditionStoryActSettingId)
        mistakes.emplace_back("counts the stars of other acts in its UnlockCondition than those of its "
                              "ConditionStoryActSettingId, which players read");
}

/// The normal act with its first stage; none for a normal one.
const StoryActSetting* NormalActOf(const StoryActSetting& act)
{
    // Acts are matched by their first stage alone. The test for empty Stages guards front(), and
    // collections of another difficulty end their loop at once.
    for (const auto* acts : SettingsManager::Locator().GetAll<StoryActSettingCollection>())
        for (size_t i = 0; acts->Difficulty == StageDifficulty::Common && i < acts->GetChildCount(); ++i)
            if (&(*acts)[i] != &act && !act.Stages.empty()
                && std::ranges::count((*acts)[i].Stages, act.Stages.front()) > 0)
                return &(*acts)[i];
    return nullptr;
}

const NeededMembers<StoryActSetting> Needed{"StoryActName"};
const CheckedClass<StoryActSetting> Checked([](const StoryActSetting& act) {
    Mistakes mistakes;
    if (act.ActNumber == 0)
        mistakes.emplace_back("has no ActNumber");
    if (act.MapTemplate.isEmpty())
        mistakes.emplace_back("has no MapTemplate: no land on the map");
    // An announced act needs only its number and its map land here, so it leaves before the tests
    // that would demand stages, a world land and a condition.
    if (act.IsComingSoon) {
        if (!act.Stages.empty())
            mistakes.emplace_back("is coming soon, but has Stages already");
        return mistakes;
    }
    if (act.Stages.empty())
        mistakes.emplace_back("has no Stages");
    if (act.WorldTemplate.isEmpty())
        mistakes.emplace_back("has no WorldTemplate: no land among all lands");
    if (act.ActNumber > 1 && !act.UnlockCondition)
        mistakes.emplace_back("has no UnlockCondition: new players begin with it");
    if (act.HasStarsCondition)
        CompareStars(act, act.UnlockCondition.get(), mistakes);
    // Compares the numbers only if a normal act was found; a hard act that starts with the first
    // stage of act 3 must be number 3 as well.
    if (const StoryActSetting* normal = NormalActOf(act); normal && normal->ActNumber != act.ActNumber)
        mistakes.push_back("has the ActNumber " + std::to_string(act.ActNumber) + ", but " + normal->GetPath()
            + ", which has its stages, has " + std::to_string(normal->ActNumber));
    // Starts with the stages of earlier acts and grows with those of this one, so the loop finds
    // repeats in both.
    std::unordered_set<eng::Guid> known = StagesBefore(act);
    for (const StageSettingId& stage : act.Stages) {
        // Must run before the insert below. Only while nothing is known yet may a stage be open
        // from the start, which spares the very first stage of the campaign and the first of a
        // hard act.
        if (!known.empty() && stage.IsValid() && stage->IsUnlockedByDefault)
            mistakes.push_back("has a later stage that is open from the start: " + stage->GetPath());
        // The insert comes first in the condition so that it happens for each stage; only the
        // report depends on a valid id.
        if (!known.insert(stage.GetGuid()).second && stage.IsValid())
            mistakes.push_back("has a stage that the campaign has already: " + stage->GetPath());
    }
    return mistakes;
});

const CheckedClass<StoryActSetting> Doubted(
    [](const StoryActSetting& act) {
        Mistakes hints;
        for (const auto* acts : SettingsManager::Locator().GetAll<StoryActSettingCollection>()) {
            if (!acts->FindChild(act.GetGuid()))
                continue; // hard acts have the numbers of the normal ones
            // Looks at earlier acts only, so a pair is reported once, at the later act: with the
            // numbers 1, 2, 2 the third act gets the hint and the second doesn't.
            for (size_t i = 0; &(*acts)[i] != &act; ++i) {
                const StoryActSetting& other = (*acts)[i];
                if (other.ActNumber == act.ActNumber)
                    hints.push_back("has the ActNumber of " + other.GetPath());
                if (other.StoryActName == act.StoryActName)
                    hints.push_back("has the StoryActName of " + other.GetPath());
            }
        }
        return hints;
    },
    Verdict::Hint);

} // namespace

std::string StoryActSetting::GetStoryActStagesRange() const
{
    if (IsComingSoon)
        return "";
    // An authored range wins over the computed one. An act without stages also ends here, showing
    // its range even if that is 0, because front() and back() below need at least one stage.
    if (StageRange != eng::Vec2(0) || Stages.empty())
        return StoryActStages.GetTranslationFormatted(StageRange.x, StageRange.y);
    const CastleSettingId& castle = SettingsManager::Get<CastleSettingCollection>()->MainCastleId;
    // The numbers come from the main castle, not from places within the act: if its first stage is
    // the castle's 11th and its last the 20th, the text gets 11 and 20.
    return StoryActStages.GetTranslationFormatted(
        castle->GetStageNumber(Stages.front()), castle->GetStageNumber(Stages.back()));
}

} // namespace Corvane
