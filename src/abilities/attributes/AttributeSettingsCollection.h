#pragma once

#include "abilities/attributes/AttributeSettings.h"
#include "settings/SettingsCollection.h"

namespace Corvane {

class AttributeSettingsCollection final : public SettingsCollection<AttributeSettings> {
    DESCRIBED(AttributeSettingsCollection, SettingsCollection<AttributeSettings>)
};

} // namespace Corvane
