/*
 * Computes how attributes modify each other in an attack, and empties the snapshot of an attack
 * for its next use. The attack's own effects act first, and their result is the base for the
 * defender's effects.
 */
#include "abilities/attributes/AttributeAttackInfo.h"

#include "engine/data/Random.h"

namespace Corvane {

void AttributeAttackInfo::Clear()
{
    m_Owner = nullptr;
    m_OwnerLife = {};
    Action = {};
    OwnerLevel = 1;
    DamageMultiplier = AimMultiplier = 1;
    // Clearing a vector keeps its memory, so a snapshot that is used again can fill it without
    // allocating.
    AttackAttributes.clear();
    PassiveBody.Clear();
    EnemyDamages.clear();
    SelfDamages.clear();
}

// Two effects that each yield 10 on a base of 100 make 120, whatever their order. Attributes with
// a power of 0 or that aren't effects add nothing.
double ApplyEffects(const AttributeList& effects, const AttributeSet& attributes, double baseValue)
{
    double result = baseValue;
    for (const AttributeSettingId& id : effects) {
        const AttributeSettings* attribute = id.GetSettings();
        const double power = attribute ? attributes.Get(*attribute) : 0;
        if (power != 0)
            if (const auto* effect = eng::as<const EffectAttributeSettings>(attribute))
                result += effect->ApplyEffect(power, baseValue);
    }
    return result;
}

double GetAnyAttributeEffect(
    const AttributeSettings& attribute, const AttributeSet& attack, const AttributeSet& defense)
{
    const double value = ApplyEffects(attribute.GetEffectAttributes(), attack, attack.Get(attribute));
    return ApplyEffects(attribute.GetDefenseAttributes(), defense, value);
}

bool RollChance(double chance)
{
    // Chances up to 0 or from 1 on are settled without drawing a random number.
    if (chance <= 0)
        return false;
    return chance >= 1 || eng::sharedRandom().range(0.f, 1.f) < static_cast<float>(chance);
}

} // namespace Corvane
