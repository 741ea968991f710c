#pragma once

#include "abilities/attributes/AttributeProvider.h"
#include "cards/BaseUnitSetting.h"
#include "cards/estimates/DamageASecond.h"

namespace Corvane {

class IContext;

/// What the player's side would have more of.
struct SideRise {
    UnitSettingId Card; // a level; may be none
    AttributeProvider Bonus; // for a group; may be for nobody
    int WallLevels = 0; // with the skills that they open
    ItemAttributes WallSkills{}; // of the wall itself; below 0: without them

    void Add(const ItemAttribute& attribute, int level, double times = 1)
    {
        const AttributeSettings& kind = *attribute.Sid;
        Bonus.AddPower(kind, times * kind.GeneratePower(level, attribute.V));
    }
};

/// What the player's side does in a battle that began now: an estimate, to compare upgrades by.
struct SideStrength {
    double Weapon = 0, Heroes = 0; // damage a second; of all heroes, as players add them up
    double DrawnWeapon = 0, Traps = 0; // damage of the typical one
    double Wall = 0, Shield = 0; // health, and what must be lost before it
    double WallShots = 0; // damage a second; told, but not compared: they grow with its health
    UnitSettingId InHand{}; // whose damage Weapon is

    static SideStrength Measure(IContext& context, const SideRise& rise = {});
    /// 0.1 for a tenth more than before: each of those counts by what it does in a whole battle.
    double GainOver(const SideStrength& before, bool bringsWeapon = true) const;
};

/// The same as SideStrength::WallShots, against those whom the trial names.
double GetWallShots(IContext& context, const ShotTrial& trial);
/// The same as GetShareOfBonus, for the wall's shots.
double GetWallShareOfBonus(IContext& context, const AttributeSettingId& bonus);

/// 0.1 for a tenth more. What has been nothing doesn't count.
inline double GainOf(double now, double then)
{
    return now > 0 ? then / now - 1 : 0;
}

} // namespace Corvane
