#include "castle/campaign/StoryActSetting.h"

#include "settings/CheckedClass.h"
#include "settings/SettingsManager.h"

#include <unordered_set>

namespace Corvane {

namespace {

/// Stages of the normal campaign before that act. The hard acts have the same once more.
std::unordered_set<eng::Guid> StagesBefore(const StoryActSetting& act)
{
    std::unordered_set<eng::Guid> stages;
    for (const auto* acts : SettingsManager::Locator().GetAll<StoryActSettingCollection>())
        if (acts->Difficulty == StageDifficulty::Common && acts->FindChild(act.GetGuid()))
            for (size_t i = 0; &(*acts)[i] != &act; ++i)
                for (const StageSettingId& stage : (*acts)[i].Stages)
                    stages.insert(stage.GetGuid());
    return stages;
}

const NeededMembers<StoryActSetting> Needed{"StoryActName"};
const CheckedClass<StoryActSetting> Checked([](const StoryActSetting& act) {
    Mistakes mistakes;
    if (act.ActNumber == 0)
        mistakes.emplace_back("has no ActNumber");
    if (act.MapTemplate.isEmpty())
        mistakes.emplace_back("has no MapTemplate: no land on the map");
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
    std::unordered_set<eng::Guid> known = StagesBefore(act);
    for (const StageSettingId& stage : act.Stages) {
        if (!known.empty() && stage.IsValid() && stage->IsUnlockedByDefault)
            mistakes.push_back("has a later stage that is open from the start: " + stage->GetPath());
        if (!known.insert(stage.GetGuid()).second && stage.IsValid())
            mistakes.push_back("has a stage that the campaign has already: " + stage->GetPath());
    }
    return mistakes;
});

} // namespace

std::string StoryActSetting::GetStoryActStagesRange() const
{
    if (IsComingSoon)
        return "";
    if (StageRange != eng::Vec2(0) || Stages.empty())
        return StoryActStages.GetTranslationFormatted(StageRange.x, StageRange.y);
    const CastleSettingId& castle = SettingsManager::Get<CastleSettingCollection>()->MainCastleId;
    return StoryActStages.GetTranslationFormatted(
        castle->GetStageNumber(Stages.front()), castle->GetStageNumber(Stages.back()));
}

} // namespace Corvane
