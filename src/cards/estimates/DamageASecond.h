#pragma once

#include "abilities/AbilityIds.h"
#include "battle/BattleIds.h"

#include <optional>
#include <span>
#include <vector>

namespace Corvane {

class GameAttackActionAgent;
class IContext;
class UnitInventoryItem;

/// Whom shots meet in a battle.
class Foes {
public:
    void Add(double health, int count);
    int Count() const { return m_Count; }
    const Foes* IfAny() const { return m_Count > 0 ? this : nullptr; }
    double Health() const { return m_Health; } // of all
    double AverageHealth() const { return m_Count > 0 ? m_Health / m_Count : 0; }
    /// How many of them fall for each such hit. Nobody loses more than he has.
    double KillsOf(double hit) const;
    double LossOf(double hit) const; // what it takes from one of them, on average, if all are whole
    Foes After(double left) const; // the same with that share of their health

    double Closeness = 1; // how many stand near each, as a share of those in a usual crowd; 0: nobody

private:
    struct Kind {
        double Health;
        int Count;
    };
    std::vector<Kind> m_Kinds;
    int m_Count = 0;
    double m_Health = 0;
};

/// What a figure shall count that isn't so yet.
struct ShotTrial {
    std::span<const AttackActionSettingId> SwitchedOn{}; // attacks that a card would let them set off
    const Foes* Against = nullptr; // none: a usual crowd
};
/// What a weapon or a hero does to a crowd if a battle began now, or would go on: all barrels, pulses,
/// pierced enemies, blasts, critical hits, and what shots set off. An estimate, by which players compare
/// weapons and upgrades. 0 for who doesn't attack.
double GetDamageASecond(
    IContext& context, const UnitInventoryItem& card, int levelsAbove = 0, const ShotTrial& trial = {});
/// The same for one attack of somebody who is ready for battle.
double GetDamageASecond(IContext& context, GameAttackActionAgent& agent, const AttackActionSettingId& attack,
    const AttributeSettingId& cooldown, const ShotTrial& trial = {});
/// What a bonus to that attribute still adds to each hit, of what it would add alone: all bonuses act on the
/// same base. 1 for those that don't change damage.
double GetShareOfBonus(IContext& context, const UnitInventoryItem& card, const AttributeSettingId& bonus);
double GetShareOfBonus(
    GameAttackActionAgent& agent, const AttackActionSettingId& attack, const AttributeSettingId& bonus);
/// How far a bonus can still raise the chance of critical hits, until each is one. None: it doesn't.
std::optional<double> GetCriticalsLeft(
    IContext& context, const UnitInventoryItem& card, const AttributeSettingId& bonus);
/// What such a share leaves of a bonus, as cards tell it: in percent, usually whole, and never nothing.
double GetBonusLeft(double bonus, double share, int decimals = 0);

} // namespace Corvane
