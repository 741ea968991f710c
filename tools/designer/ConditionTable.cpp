#include "designer/ConditionTable.h"

#include "engine/data/DescribedJson.h"
#include "framework/Condition.h"
#include "settings/WrittenTimes.h"

#include <map>

namespace Corvane {

namespace {

const std::map<std::string_view, const char*>& Questions()
{
    static const std::map<std::string_view, const char*> questions{
        {"ANDCondition", "do all of these hold?"},
        {"ORCondition", "does one of these hold?"},
        {"ConditionIsConditionWrapper", "does a condition of ConditionWrapper/Conditions hold?"},
        // --- time
        {"ConditionTimeNow", "always; its window begins at the moment of asking"},
        {"ConditionTimeTodayStartOfDay", "has less than this passed since midnight?"},
        {"ConditionTimeDayOfWeek", "has less than this passed since that weekday began?"},
        {"ConditionTimeDayOfWeekInMonth",
            "the same, but only in that week of a month: its first one begins with its first Monday"},
        {"ConditionTimeDayOfWeekInYear", "the same, but only in every n-th week of a year"},
        {"ConditionTimeAnnualDate", "has less than this passed since that day of the year?"},
        {"ConditionTimeEndOfEvent", "runs the event, or did it end less than this ago?"},
        {"ConditionDayOfYear", "is it every n-th day of the year?"},
        {"ConditionInGameTime", "how long has the player played?"},
        {"ConditionTimeInGameplay", "how long has he been in battles?"},
        {"ConditionFirstAppStart", "when did he start the game for the first time?"},
        {"ConditionTimeSinceAppStart", "how long does the game run, this time?"},
        // --- the player
        {"ConditionPlayerPower", "how strong is he?"},
        {"ConditionUserLevel", "which level has he?"},
        {"ConditionOwnsUnitWithRarity", "has he a card of that rarity?"},
        {"ConditionOwnsCastleSkin", "has he that castle?"},
        {"ConditionOwnsCharacter", "has he that commander?"},
        {"ConditionHeroCardLevel", "has that card the level?"},
        {"ConditionGemEquipped", "does his gear have a gem?"},
        {"ConditionHasUnequippedGem", "has he a gem that his gear doesn't?"},
        {"ConditionAnyVIPActive", "has he any pass? false: none at all"},
        {"ConditionIsGoldVipActive", "has he the gold pass?"},
        {"ConditionSessionCount", "how often has he started the game?"},
        {"ConditionMatchCount", "how many battles were there?"},
        {"ConditionMatchCountInSession", "how many since he started the game?"},
        {"ConditionMatchState", "was the last one won?"},
        {"ConditionCharacterSet", "has he seen the screen that sets up his character?"},
        {"ConditionIsCannonControlEnabled", "does he aim by himself?"},
        // --- stages
        {"ConditionStageUnlocked", "is the stage open?"},
        {"ConditionStageCleared", "is it won, at that difficulty?"},
        {"StageClearedCondition", "is it won, or won with all stars?"},
        {"ConditionGameplayCurrentStage", "is it the one that is played, or was the last time?"},
        {"ConditionGameplayCurrentStageStatus", "how many stars has that one?"},
        // --- the battle
        {"ConditionCastleHealth", "how much of the wall is left?"},
        {"ConditionHasWallWeapon", "has the wall a weapon of its own?"},
        {"ConditionHeroSlotNotReserved", "is there a place for one more hero than were offered?"},
        {"ConditionIsHeroSpawnSlotAvailable", "is there a place for a hero?"},
        {"ConditionIsWeaponSpawnSlotAvailable", "is the weapon's place empty?"},
        {"ConditionIsEliteUpgradeLevel", "is the unit's next card an elite one?"},
        {"ConditionTakeAllPossible", "is there a place for all heroes that are offered?"},
    };
    return questions;
}

} // namespace

std::string DescribeConditions()
{
    std::string text;
    for (const eng::Type* type : eng::Type::heirsOf(eng::typeOf<Condition>())) {
        const auto question = Questions().find(type->name);
        eng::JsonOptions options;
        options.namesClass = true;
        options.enumerations = eng::EnumerationForm::Name;
        options.converters = {&WrittenTimes()};
        text += type->name + (question == Questions().end() ? "" : std::string(": ") + question->second)
            + "\n    " + eng::toJson(*eng::make<Condition>(type->name), options).toText() + "\n";
    }
    return text;
}

} // namespace Corvane
