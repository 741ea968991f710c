#pragma once

#include "abilities/bonus/BonusAbilitySetting.h"

#include <unordered_map>
#include <unordered_set>

namespace Corvane {

/// How upgrade cards make a hero or weapon rise.
struct HeroUpgradeProgression {
    static constexpr int UpgradesPerLevel = 4;
    static constexpr int MostUpgrades = 8;

    static int GetLevel(int upgradeCount) { return upgradeCount / UpgradesPerLevel + 1; }
    /// Which elite step the next upgrade is, from 1; 0: a plain one. An interval of 0 means that there are
    /// none.
    static int GetEliteTier(int upgradeCount, int eliteInterval);
    /// Whether a card of that tier may join an offer that holds some upgrades of the same unit already.
    static bool CanOffer(int tier, bool isElite, int upgradeCount, int eliteInterval, int pendingUpgrades);
};

/// How far the units of one run have come by the cards taken, and which cards that leaves to offer.
class CardProgression {
public:
    explicit CardProgression(int eliteInterval = 0)
        : m_EliteInterval(eliteInterval)
    {
    }
    void CardTaken(const BonusAbilitySetting& card);

    int GetUnitUpgradeCount(const eng::Guid& unit) const;
    bool IsEliteUpgrade(const eng::Guid& unit) const; // the next one
    int GetUnitMaxTier(const eng::Guid& unit) const; // of the cards that it may get
    /// Whether a card may join an offer.
    bool IsEligible(const BonusAbilitySetting& card, const BonusAbilities& offer) const;
    /// Where an elite card can be offered, its unit's plain upgrades can't.
    static void RemoveNormalUpgradesForUnitsWithEligibleElites(BonusAbilities& ready);

private:
    int m_EliteInterval; // every so many upgrades an elite card comes; 0: never
    std::unordered_map<eng::Guid, int> m_UnitUpgradeCounts;
    std::unordered_set<eng::Guid> m_CardLevelUnits;
};

} // namespace Corvane
