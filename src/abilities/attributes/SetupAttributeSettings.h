/*
 * Defines a stat purely by its authored fields: the overrides hand out how its values stack, which
 * attributes affect it or defend against it, and how a value is written.
 */
#pragma once

#include "abilities/attributes/AttributeSettings.h"

namespace Corvane {

/// A stat of a combatant.
class SetupAttributeSettings final : public AttributeSettings {
    DESCRIBED(SetupAttributeSettings, AttributeSettings)
public:
    // With Multiply, reductions from bonus cards compound instead of adding up.
    FIELD(AttributeCalculationType, m_StackingType) = AttributeCalculationType::Additive;
    FIELD(AttributeList, m_Effects);
    FIELD(AttributeList, m_Defense);
    FIELD(bool, m_SP) = false; // shown as a percentage

    const AttributeList& GetEffectAttributes() const override { return m_Effects; }
    const AttributeList& GetDefenseAttributes() const override { return m_Defense; }
    AttributeCalculationType AttributeStackingType() const override { return m_StackingType; }
    std::string FormatData(double value, int, const Format& format) const override
    {
        return FormatNumber(value, m_SP, format);
    }
};

} // namespace Corvane
