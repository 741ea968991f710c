#pragma once

#include "abilities/attributes/AttributeSettings.h"
#include "settings/SettingsCollection.h"

namespace Corvane {

/// Attributes that lists show below a heading of their own.
struct AttributeRendering {
    DESCRIBED(AttributeRendering)
    FIELD(LocalizedTermId, GroupName);
    FIELD(eng::Colour, Color);
    FIELD(eng::AssetAddress, MainIcon); // for those without one
    FIELD(AttributeList, Attributes); // those below it
};

class AttributeSettingsCollection final : public SettingsCollection<AttributeSettings> {
    DESCRIBED(AttributeSettingsCollection, SettingsCollection<AttributeSettings>)
public:
    FIELD(std::vector<AttributeRendering>, RenderingGroups); // in the order of the lists
    FIELD(AttributeList, HiddenInActiveDetails); // switches, whose number tells nothing

    /// Its place in the groups; their number for one that is in none.
    size_t GetGroup(const AttributeSettingId& attribute) const
    {
        const auto holds
            = [&](const AttributeRendering& group) { return Holds(group.Attributes, attribute); };
        return static_cast<size_t>(std::ranges::find_if(RenderingGroups, holds) - RenderingGroups.begin());
    }
    bool IsShownInActiveDetails(const AttributeSettingId& attribute) const
    {
        return !Holds(HiddenInActiveDetails, attribute);
    }

private:
    static bool Holds(const AttributeList& list, const AttributeSettingId& attribute)
    {
        return std::ranges::find(list, attribute) != list.end();
    }
};

} // namespace Corvane
