#pragma once

#include "settings/GuidReference.h"
#include "settings/SettingObject.h"

namespace Corvane {

/// The groups of attributes and the resources that exist, by name.
class AttributeCommonSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(AttributeCommonSetting, SettingObject)
public:
    FIELD(std::vector<GuidRefRecord>, Groups);
    FIELD(std::vector<GuidRefRecord>, Resources);
    FIELD(ResourceGroupId, HealthResourceId);
    FIELD(int, AttackInfoCacheSize) = 32;
};

} // namespace Corvane
