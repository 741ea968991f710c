/*
 * Gathers attribute values for a group's provider and for a single attack. In both, values from
 * the settings pass through `GeneratePower` with the level, and an attribute that occurs twice is
 * summed.
 */
#include "abilities/attributes/AttributeProvider.h"

namespace Corvane {

void AttributeProvider::Initialize(const BasicAttributeProviderSetting& setting, int level)
{
    // Has to come first: it empties the provider and sets the group, without which
    // `RegisterAttribute` throws.
    Initialize(setting.AttributeGroupId);
    for (const ItemAttribute& attribute : setting.Attributes)
        RegisterAttribute(*attribute.Sid, attribute.V, level);
}

// Applies the level to the value, whereas `AddPower` adds a finished power as it is.
void AttributeProvider::RegisterAttribute(const AttributeSettings& attribute, double value, int level)
{
    if (!m_Group.IsValid())
        throw eng::Error(eng::ErrorKind::InvalidState, "BasicAttributeProvider was not initialized");
    m_Attributes.Add(attribute, attribute.GeneratePower(level, value));
}

void AttackItem::Initialize(const ItemAttributes& attributes, const ItemAttributes& generated,
    const IAttributeOverride* attrOverride, int itemLevel)
{
    m_Entries.clear();
    // The override replaces the value of the settings before the level is applied to it.
    const auto add = [&](const ItemAttribute& item) {
        const AttributeSettings& attribute = *item.Sid;
        const double value = attribute.GeneratePower(
            itemLevel, attrOverride ? attrOverride->GetAttributeData(item.Sid, item.V) : item.V);
        // Attributes are the same if their settings are the same object. One that is in both
        // lists, with powers of 10 and 5, becomes a single entry of 15 at the place of the first.
        for (Entry& entry : m_Entries)
            if (entry.Attribute == &attribute) {
                entry.Value += value;
                return;
            }
        m_Entries.push_back({&attribute, value});
    };
    std::for_each(attributes.begin(), attributes.end(), add);
    std::for_each(generated.begin(), generated.end(), add);
}

double AttackItem::Get(const AttributeSettings& attribute) const
{
    for (const Entry& entry : m_Entries)
        if (entry.Attribute == &attribute)
            return entry.Value;
    return 0;
}

} // namespace Corvane
