#pragma once

#include "abilities/attributes/ItemAttribute.h"
#include "abilities/bonus/BonusRollBehaviourSetting.h"
#include "abilities/loot/RollTableSettings.h"
#include "battle/run/spawning/ExtraSpawn.h"
#include "inventory/RewardInfo.h"
#include "ui/sceneries/SceneryData.h"

namespace Corvane {

struct MatchData;

/// Whoever began a run: the campaign, or an event. The run's phases, cards and screens ask it for all that
/// differs between them, so that a new kind of run implements this and changes none of them. Match making
/// puts it into the run, which it outlives. The service of this name is the campaign.
class IRunHost : public virtual Locatable {
public:
    // --- before the battle
    /// Completes what is played: the stage, its difficulty, the main weapon (none: cards bring it).
    virtual void Prepare(MatchData& match) = 0;
    virtual BasicAttributeProviderSetting GetEnemyAttributes(const MatchData& match) const = 0;
    virtual RollSession GetCards(const MatchData& match) const = 0;
    /// Who joins the enemies of the stage, say a boss.
    virtual std::vector<ExtraSpawn> GetExtraEnemies(const MatchData& match) const
    {
        static_cast<void>(match);
        return {};
    }

    // --- what happens
    virtual void BattleStarts(const MatchData& match) { static_cast<void>(match); }
    virtual void WaveStarts(const MatchData& match, int waveNumber) // from 1
    {
        static_cast<void>(match), static_cast<void>(waveNumber);
    }
    /// Seconds of battle until it is lost. They may grow with each wave. 0: there is no limit.
    virtual float GetTimeLimit(int waveNumber) const
    {
        static_cast<void>(waveNumber);
        return 0;
    }
    /// The stage is won. True: the run goes on with another one, which the match names from now on; the wall,
    /// the units and the cards stay as they are. False: that was all.
    virtual bool GoOn(MatchData& match)
    {
        static_cast<void>(match);
        return false;
    }
    /// The wall has fallen. Whether the player may buy a second chance, on the screen that this kind of run
    /// has for it.
    virtual bool OffersRevive(const MatchData& match) const
    {
        static_cast<void>(match);
        return false;
    }
    /// The run is over, and the match tells how. Records it and pays for it, all in one save. Answers what
    /// the screen after it shows: a GameFinishData, and whatever else that screen takes.
    virtual SceneryData Finish(const MatchData& match) = 0;

    // --- for screens
    virtual std::string GetTitle(const MatchData& match) const = 0; // "Stage 3"
    virtual std::string GetPlace(const MatchData& match) const = 0; // "Old Mill"
    /// What the player keeps if the battle ends with that share of its waves behind him; 1: a victory, which
    /// is nothing where the run goes on after each.
    virtual RewardPreview GetLoot(const MatchData& match, float completion) const = 0;
    /// What the pause says above that loot, where leaving costs more than the battle; mostly empty.
    virtual std::string GetPriceOfLeaving(const MatchData& match) const
    {
        static_cast<void>(match);
        return {};
    }
    virtual int GetTrophies(const MatchData& match) const // that a victory brings
    {
        static_cast<void>(match);
        return 0;
    }
    /// What of its reward can be had once more, for a price.
    virtual ItemList GetDoubled(const RewardInfo& reward) const { return reward.Rewards; }
    /// In the step that takes it.
    virtual RewardInfo ClaimDoubled(const MatchData& match, const RewardInfo& reward) = 0;
};

} // namespace Corvane
