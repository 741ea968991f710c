#pragma once

#include "battle/BattleIds.h"
#include "cards/CardIds.h"
#include "castle/CastleIds.h"
#include "castle/campaign/CastleSetting.h"
#include "events/EventIds.h"
#include "ui/UiIds.h"
#include "ui/sceneries/SceneryData.h"

#include <optional>

namespace Corvane {

class IRunHost;

/// One run: what is played, and what became of it.
struct MatchData final : Locatable {
    IRunHost* Host = nullptr; // whoever began it
    CastleSettingId LocationId;
    StageSettingId StageId;
    Corvane::StageDifficulty StageDifficulty = Corvane::StageDifficulty::Common;
    Corvane::GameplayBehaviourSettingId GameplayBehaviourId;
    EventeryEventSettingId EventId; // empty in the campaign
    int MainUnitUid = -1; // the card of the main weapon; -1: none yet
    bool WasAlreadyFinished = false; // the stage was won before, at the common difficulty; always in events
    ScenerySettingId CloseUntilSceneryId; // the player goes back there
    SceneryData CloseUntilData; // for it; may be empty
    ScenerySettingId ShowAfterwardsId; // and on to this one; may be empty
    SceneryData ShowAfterwardsData; // for it

    // --- how it ended
    bool Win = false;
    int64_t Health = 0, MaxHealth = 0; // of the wall
    int Wave = 0; // the last one that began, from 0
    int WaveCount = 0;
    float Progress = 0; // from 0 to 1, each wave as much as any other
    EnemySettingId Boss; // who still stood; empty for none
    float BossLeft = 0; // of his health, from 0 to 1
    EnemySettingId WorstEnemy; // that took most of the wall's health; empty while nobody has
    float Duration = 0; // seconds of battle
    std::optional<float> SecondsLeft; // until it would have been too late; none: it might have taken for ever
    std::vector<std::string> SpawnedWeaponAndHeroes; // the weapon first, then the heroes as they came
    std::vector<UnitSettingId> Heroes; // that fought, as they came
    int DicesUsed = 0; // how often the player has bought other cards
    int RevivesUsed = 0; // second chances that the player has bought

    /// Of a stage that the player has won as it is: events and hard stages stay a challenge.
    bool IsReplay() const
    {
        return WasAlreadyFinished && EventId.IsEmpty() && StageDifficulty == Corvane::StageDifficulty::Common;
    }
    bool IsOver() const { return MaxHealth > 0; } // until then that tells nothing
    float WallLeft() const
    {
        return MaxHealth > 0 ? static_cast<float>(Health) / static_cast<float>(MaxHealth) : 0;
    }
    /// It has fallen, or the player has given up one of which less than half stood. The last enemy may take
    /// it along: that is a victory.
    bool WasWallLost() const
    {
        const bool wasGivenUp = SecondsLeft.value_or(1) > 0 && WallLeft() < 0.5f;
        return !Win && (Health <= 0 || wasGivenUp);
    }
    /// Which share of its reward the run has earned: that of the waves that came before the last one.
    float Completion() const
    {
        return Win ? 1 : WaveCount > 0 ? static_cast<float>(Wave) / static_cast<float>(WaveCount) : 0;
    }
    std::string GetMainWeapon() const; // its name; empty without one
    std::string GetSpawnedHeroesJson() const; // {"h1":"Archer"} for analytics; empty without heroes
};

} // namespace Corvane
