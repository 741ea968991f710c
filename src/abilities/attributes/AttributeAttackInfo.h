#pragma once

#include "abilities/attributes/AttributeAgent.h"

namespace Corvane {

/// A snapshot of one attack: who attacks, with what, and all that can modify it. Lent by the attribute
/// service; the attacker may be gone before the shot lands.
class AttributeAttackInfo {
public:
    struct Attack {
        const ResourceAttributeSettings* Attribute;
        double Value;
    };

    AttributeAgent* Owner() const { return m_OwnerLife.exists() ? m_Owner : nullptr; }
    void SetOwner(AttributeAgent& owner)
    {
        m_Owner = &owner;
        m_OwnerLife = &owner.lifeMark();
        OwnerLevel = owner.GetUserLevel();
    }
    void Clear();

    eng::Guid Action; // the settings of the attack
    int OwnerLevel = 1;
    float DamageMultiplier = 1; // scales every damage of the attack; some kinds change it for each hit
    float AimMultiplier = 1; // for what the player aims, whichever way it hits
    std::vector<Attack> AttackAttributes; // each makes one damage
    AttributeSet PassiveBody; // the attack's, the attacker's and the groups' attributes, summed

    // What the last application did; kept until the next one.
    std::vector<ResourceDamage> EnemyDamages, SelfDamages;

private:
    AttributeAgent* m_Owner = nullptr;
    eng::Handle<const eng::LifeMark> m_OwnerLife;
};

/// The base with all effects in the list that the set has. Each acts on the same base, so bonuses add up.
double ApplyEffects(const AttributeList& effects, const AttributeSet& attributes, double baseValue);
/// An attribute's value in the attacking set, modified by that set's effects and by the defending set.
double GetAnyAttributeEffect(
    const AttributeSettings& attribute, const AttributeSet& attack, const AttributeSet& defense);
bool RollChance(double chance);

} // namespace Corvane
