#pragma once

#include "abilities/attributes/ItemAttribute.h"

namespace Corvane {

ENUMERATION(AttrOverrideBehaviour, Override, Additive, Multiply, MultiplyCalculated, AddPerLevel)

/// How one attribute grows with the level of its unit.
struct AttributeUpgrade {
    DESCRIBED(AttributeUpgrade)
    FIELD(bool, Visible) = true;
    FIELD(AttributeSettingId, AttrId);
    FIELD(AttrOverrideBehaviour, Behaviour) = AttrOverrideBehaviour::Override;
    FIELD(double, CalculatedValue) = 0; // of the two last behaviours: for each level above the first
    FIELD(std::vector<double>, ValuesPerLevel); // of the others: by the level itself; the last one goes on

    double Apply(int level, double baseValue) const;
};

struct AttributeUpgradeOverride {
    DESCRIBED(AttributeUpgradeOverride)
    FIELD(std::vector<AttributeUpgrade>, m_Upgrades);
};

/// A unit's attribute growth at one level. Many units of a kind share the upgrades, each with its own level.
class LeveledUpgrades final : public IAttributeOverride {
public:
    LeveledUpgrades(const AttributeUpgradeOverride& upgrades, int level)
        : m_Upgrades(upgrades)
        , m_Level(level)
    {
    }
    double GetAttributeData(const AttributeSettingId& id, double baseValue) const override;

private:
    const AttributeUpgradeOverride& m_Upgrades;
    int m_Level;
};

} // namespace Corvane
