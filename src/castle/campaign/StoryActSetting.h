#pragma once

#include "castle/campaign/CastleSetting.h"
#include "inventory/InventoryItemCreateData.h"
#include "ui/UiIds.h"

namespace Corvane {

/// A chapter of the campaign.
class StoryActSetting final : public SettingObject {
    DESCRIBED(StoryActSetting, SettingObject)
public:
    FIELD(bool, IsComingSoon) = false; // announced: only its number and name are told
    FIELD(std::unique_ptr<Condition>, AllowCollapseCondition); // none: players may always fold it
    FIELD(std::unique_ptr<Condition>, UnlockCondition); // none: open from the start
    FIELD(LocalizedTermId, ConditionText);
    FIELD(bool, HasStarsCondition) = true;
    FIELD(int, StarsToUnlock) = 0; // only shown; the condition decides
    FIELD(std::vector<StoryActSettingId>, ConditionStoryActSettingId); // whose stars count towards it
    FIELD(eng::AssetAddress, StoryImage);
    FIELD(eng::AssetAddress, WideImage); // above its story
    FIELD(int, ActNumber) = 0; // as players read it
    FIELD(eng::Vec2, StageRange) { 0 }; // what its text says; 0: the numbers of its first and last stage
    FIELD(LocalizedTermId, StoryActNumber); // {0}: ActNumber
    FIELD(LocalizedTermId, StoryActName);
    FIELD(LocalizedTermId, StoryActDescription);
    FIELD(LocalizedTermId, StoryActStages); // {0} and {1}: StageRange
    FIELD(LocalizedTermId, StoryActStars); // {0}: collected stars, {1}: all
    FIELD(ItemList, Rewards); // for all of its stars
    FIELD(ChestSettingId, RewardChest); // in which they lie
    FIELD(std::vector<StageSettingId>, Stages); // in playing order
    FIELD(eng::AssetAddress, MapTemplate); // its land on the map, a StoryMapLand
    FIELD(eng::AssetAddress, WorldTemplate); // and among all lands, a WorldLand
    FIELD(eng::AssetAddress, EnemyFlagTemplate); // on the world map, while this is the player's newest act

    std::string GetStoryActNumber() const { return StoryActNumber.GetTranslationFormatted(ActNumber); }
    std::string GetStoryActName() const { return StoryActName.GetTranslation(); }
    std::string GetTitle() const // "Act 2 · Amber Fields"
    {
        return LocalizedTermId("ACT_TITLE").GetTranslationFormatted(GetStoryActNumber(), GetStoryActName());
    }
    std::string GetActDescription() const { return IsComingSoon ? "" : StoryActDescription.GetTranslation(); }
    std::string GetConditionText() const { return IsComingSoon ? "" : ConditionText.GetTranslation(); }
    std::string GetStoryActStagesRange() const;
    std::string GetActStars(eng::Int2 stars) const
    {
        return IsComingSoon ? "" : StoryActStars.GetTranslationFormatted(stars.x, stars.y);
    }
};

/// The acts of one difficulty, in their order.
class StoryActSettingCollection final : public SettingsCollection<StoryActSetting> {
    DESCRIBED(StoryActSettingCollection, SettingsCollection<StoryActSetting>)
public:
    FIELD(StageDifficulty, Difficulty) = StageDifficulty::Common;
    // The next two of the normal acts serve those of both difficulties.
    FIELD(ScenerySettingId, m_StoryActBookScenery);
    FIELD(ScenerySettingId, m_ActUnlockedScenery);
    FIELD(LocalizedTermId, m_StageHardCondition); // {0}: the stage that must be won first

    std::string GetStageConditionText(int stageNumber) const
    {
        return m_StageHardCondition.GetTranslationFormatted(stageNumber);
    }
};

} // namespace Corvane
