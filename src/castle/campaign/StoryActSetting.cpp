#include "castle/campaign/StoryActSetting.h"

#include "settings/SettingsManager.h"

namespace Corvane {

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

std::vector<std::string> StoryActSetting::GetMistakes() const
{
    std::vector<std::string> mistakes;
    if (ActNumber == 0)
        mistakes.emplace_back("has no ActNumber");
    if (StoryActName.GetTerm().empty())
        mistakes.emplace_back("has no StoryActName");
    if (IsComingSoon)
        return mistakes;
    if (Stages.empty())
        mistakes.emplace_back("has no Stages");
    if (MapTemplate.isEmpty())
        mistakes.emplace_back("has no MapTemplate: no land on the map");
    if (ActNumber > 1 && !UnlockCondition)
        mistakes.emplace_back("has no UnlockCondition: new players begin with it");
    return mistakes;
}

} // namespace Corvane
