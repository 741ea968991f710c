/*
 * Plays a journey through the game's settings and reads the mistakes and hints it collects. The
 * settings as they are must give neither. Then two of them are spoilt while they load, and each
 * must be told of in exact words.
 */
#include "designer/FirstJourney.h"

#include "castle/campaign/StoryActSetting.h"
#include "engine/data/DescribedJson.h"
#include "quests/system/QuestSystemSettings.h"
#include "settings/SettingsManager.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

TEST(FirstJourney, OpensAllStages)
{
    const FirstJourney journey = FirstJourney::Play();
    EXPECT_EQ(journey.Mistakes, std::vector<std::string>());
    EXPECT_EQ(journey.Hints, std::vector<std::string>());
}

// Called with one settings object at a time, it changes just the two with these paths. A path that
// held another class would make the dynamic_cast throw. The act now waits for stage 15 though only
// 10 stages come before it, and the quest asks for the Winter King, who can't be defeated before
// stage 30.
void Spoil(SettingObject& settings)
{
    if (settings.GetPath() == "Gameplay/Castles/Story Acts/Whispering Woods")
        dynamic_cast<StoryActSetting&>(settings).UnlockCondition
            = eng::makeFromJson<Condition>(eng::Json::parse(R"({"$type": "ConditionStageUnlocked",
                "m_StageSettingId": "Gameplay/Castles/Stages/15 Old Bridge"})"));
    if (settings.GetPath() == "Quests/Groups/Today/Defeat Enemies")
        dynamic_cast<QuestSettings&>(settings).Goals.front() = eng::makeFromJson<GoalSettings>(
            eng::Json::parse(R"({"$type": "CountingGoalSettings", "What": "EnemyDefeated",
                "Of": ["Enemies setting/Classes/Winter King"], "Description": "QUEST_DEFEAT"})"));
}

TEST(FirstJourney, TellsWhatWaitsForItselfOrComesTooEarly)
{
    // Has to be subscribed before Play, or the settings would load unspoilt.
    const eng::Subscription spoilt = SettingsManager::BeforeInitialize().subscribe(&Spoil);
    const FirstJourney journey = FirstJourney::Play();
    // An assertion, since the next line reads the first element.
    ASSERT_EQ(journey.Mistakes.size(), 1u);
    EXPECT_EQ(journey.Mistakes[0],
        "settings/Gameplay/Castles/Story Acts/Whispering Woods.json:1: never opens for who has won all 10 "
        "stages before: look at ConditionStageUnlocked in its UnlockCondition");
    ASSERT_EQ(journey.Hints.size(), 1u);
    EXPECT_EQ(journey.Hints[0],
        "Quests/Groups/Today/Defeat Enemies: who has won 0 stages may get it, and can do it from stage 30 "
        "on");
}

} // namespace
} // namespace Corvane
