#pragma once

#include "inventory/IItemSettings.h"
#include "settings/SettingObject.h"
#include "ui/UiIds.h"

namespace Corvane {

struct ScreenResourcesSetup {
    DESCRIBED(ScreenResourcesSetup)
    FIELD(ScenerySettingId, Scenery);
    FIELD(std::vector<ItemSettingsID>, Items); // from the right edge on
};

/// The currencies that pages show at their top.
class PersistentPanelSettings final : public SettingObject, public ILocatorSettings {
    DESCRIBED(PersistentPanelSettings, SettingObject)
public:
    FIELD(std::vector<ItemSettingsID>, DefaultResources);
    FIELD(std::vector<ScreenResourcesSetup>, ScreenResources); // those that need others

    const std::vector<ItemSettingsID>& GetResources(const ScenerySettingId& scenery) const
    {
        const auto own = std::ranges::find(ScreenResources, scenery, &ScreenResourcesSetup::Scenery);
        return own == ScreenResources.end() ? DefaultResources : own->Items;
    }
};

} // namespace Corvane
