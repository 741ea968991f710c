#pragma once

#include "abilities/attributes/AttributeSettings.h"

namespace Corvane {

/// One attribute with its value.
struct ItemAttribute {
    DESCRIBED(ItemAttribute)
    FIELD(AttributeSettingId, Sid);
    FIELD(double, V) = 1;
};
using ItemAttributes = std::vector<ItemAttribute>;

/// The target attribute is the power of the source times V.
struct GenerateItemAttribute {
    DESCRIBED(GenerateItemAttribute)
    FIELD(AttributeSettingId, SSid);
    FIELD(double, V) = 1;
    FIELD(AttributeSettingId, TSid);
};

/// A resource of a combatant, and the attribute that gives its maximum.
struct ResourceSetup {
    DESCRIBED(ResourceSetup)
    FIELD(ResourceGroupId, Rgi);
    FIELD(AttributeSettingId, Attr);
};

/// Changes aimed at `Resource` go to the first in the list that still holds something: a shield before
/// health. The list names the resource itself last, or what it should take is lost.
struct ResourceTargetingOverride {
    DESCRIBED(ResourceTargetingOverride)
    FIELD(ResourceGroupId, Resource);
    FIELD(std::vector<ResourceGroupId>, OverrideOrder);
};

/// The chance that a hit empties the resource at once.
struct ResourceKillAttr {
    DESCRIBED(ResourceKillAttr)
    FIELD(ResourceGroupId, Resource);
    FIELD(AttributeSettingId, KillAttrID);
};

/// The attributes and resources with which a combatant begins.
struct AttributeAgentSetting {
    DESCRIBED(AttributeAgentSetting)
    FIELD(Corvane::AttributeGroupId, AttributeGroupId);
    FIELD(ItemAttributes, Attributes);
    FIELD(std::vector<GenerateItemAttribute>, GenerateAttributes);
    FIELD(std::vector<ResourceSetup>, Resources);
    FIELD(std::vector<ResourceTargetingOverride>, Overrides);
    FIELD(std::vector<ResourceKillAttr>, ResourceKillAttrs);
};

/// Attributes for everybody in a group: those of the castle, the character, gear, a stage.
struct BasicAttributeProviderSetting {
    DESCRIBED(BasicAttributeProviderSetting)
    FIELD(Corvane::AttributeGroupId, AttributeGroupId);
    FIELD(ItemAttributes, Attributes); // what everybody in the group gets
};

/// Changes authored values: upgrade levels of units and walls do.
class IAttributeOverride {
public:
    virtual double GetAttributeData(const AttributeSettingId& id, double baseValue) const = 0;

protected:
    ~IAttributeOverride() = default;
};

} // namespace Corvane
