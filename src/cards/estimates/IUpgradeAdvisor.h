#pragma once

#include "abilities/AbilityIds.h"
#include "cards/CardIds.h"
#include "core/Locatable.h"
#include "engine/data/Guid.h"
#include "engine/types/Described.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace Corvane {

class AttributeProvider;
struct BasicAttributeProviderSetting;

ENUMERATION(UpgradeKind, OtherWeapon, Jewels, Card, Gear, CastleSkill, WallSkill, Wall)

/// What would help most in the next battle.
struct UpgradeAdvice {
    UpgradeKind Kind = UpgradeKind::Card;
    eng::Guid Thing{}; // the settings of the card, the gear or the skill; empty for jewels and the wall
    std::string Name{}; // of the thing; of skills, what they do
    int Level = 0; // that it would reach; 0 for jewels and another weapon
    std::string Gain{}; // the line of DescribeNextLevel that changes most
    bool CanPay = true; // else the player can save for it
    double Rise = 1; // of the side's strength: 0.1 for a tenth; 1 where nobody has measured it
    int TimesPaid = 0; // how often his coins would do for the best step of all that cost some

    bool HasSavings() const { return TimesPaid >= 5; } // that he had better spend
};

/// Knows what upgrades do in battle, before they are paid for.
class IUpgradeAdvisor : public virtual Locatable {
public:
    using Fighters = std::vector<UnitSettingId>;
    /// None for who has everything. Some arenas draw the weapon: then each that the player has counts. After
    /// a battle, cards that were in it go before others as good, and what brings next to nothing is no
    /// advice.
    virtual std::optional<UpgradeAdvice> GetAdvice(
        bool bringsWeapon = true, const std::optional<Fighters>& fought = {}) const
        = 0;
    /// What the next level of a card, a piece of gear or a skill does: "Twin Cannon: 74 > 76 damage a
    /// second", "Wall: 500 > 550 health", a line for each that changes.
    virtual std::string DescribeNextLevel(const eng::Guid& thing) const = 0;
    /// What the wall's next level does to them. Empty when nothing.
    virtual std::string DescribeWallShots() const = 0;
    virtual std::string DescribeGem(int uid) const = 0; // what it does in its socket, or would do there
    virtual std::string DescribeBonus(const AttributeProvider& bonus) const = 0; // of a blessing or a leader
    /// What its first attribute really adds to other bonuses, if it is attack speed: all shorten the same
    /// pause, so each adds more than the one before. Of damage players read that it's of the base.
    virtual std::string DescribeOnTop(const BasicAttributeProviderSetting& bonus) const = 0;
    using Bonuses = std::vector<BasicAttributeProviderSetting>;
    /// A line for each of the side's figures that changes when these take the place of those.
    virtual std::string DescribeExchange(const Bonuses& gained, const Bonuses& lost, int level) const = 0;
    virtual std::string DescribeQuickUpgrade() const = 0; // of all gear at once
    /// What brings clearly more for each coin than that.
    virtual std::optional<UpgradeAdvice> GetBetterThanQuickUpgrade() const = 0;
    /// Ask what it answers after a change: a line for each figure that is better or worse than now.
    virtual std::function<std::string()> Remember() const = 0;
    virtual double GetWeaponDamage() const = 0; // of the one in hand, a second
};

} // namespace Corvane
