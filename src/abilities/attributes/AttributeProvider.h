#pragma once

#include "abilities/attributes/AttributeSet.h"
#include "abilities/attributes/ItemAttribute.h"

namespace Corvane {

/// Attributes that don't belong to one combatant but to everybody in a group. Its owner registers it with the
/// attribute service.
class AttributeProvider {
public:
    void Initialize(const BasicAttributeProviderSetting& setting, int level);
    void Initialize(const AttributeGroupId& group) // empty
    {
        Clear();
        m_Group = group;
    }
    void RegisterAttribute(const AttributeSettings& attribute, double value, int level);
    void AddPower(const AttributeSettings& attribute, double power) { m_Attributes.Add(attribute, power); }
    void Clear()
    {
        m_Group = {};
        m_Attributes.Clear();
    }

    const AttributeGroupId& Group() const { return m_Group; }
    const AttributeSet& Attributes() const { return m_Attributes; }

private:
    AttributeGroupId m_Group;
    AttributeSet m_Attributes;
};

/// The attributes of one attack action of one owner.
class AttackItem {
public:
    void Initialize(const ItemAttributes& attributes, const ItemAttributes& generated,
        const IAttributeOverride* attrOverride, int itemLevel);

    struct Entry {
        const AttributeSettings* Attribute;
        double Value;
    };
    const std::vector<Entry>& Entries() const { return m_Entries; }
    double Get(const AttributeSettings& attribute) const; // 0 when absent

private:
    std::vector<Entry> m_Entries; // in the order of the settings
};

} // namespace Corvane
