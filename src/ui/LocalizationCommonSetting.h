#pragma once

#include "engine/assets/AssetRef.h"
#include "settings/SettingObject.h"

namespace Corvane {

struct FontOverride {
    DESCRIBED(FontOverride)
    FIELD(eng::AssetAddress, OriginalAsset);
    FIELD(eng::AssetAddress, OverrideAsset);
};

/// The fonts of a language whose letters the game's own fonts lack, or draw in a foreign way.
struct LocalizationOverride {
    DESCRIBED(LocalizationOverride)
    FIELD(std::string, LanguageCode);
    FIELD(eng::AssetAddress, MainAsset); // for all labels whose font isn't listed
    FIELD(std::vector<FontOverride>, FontOverrides);
};

/// Languages that aren't named here are shown in the game's own fonts.
class LocalizationCommonSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(LocalizationCommonSetting, SettingObject)
public:
    FIELD(std::vector<LocalizationOverride>, Overrides);

    const LocalizationOverride* GetLocalization(std::string_view languageCode) const
    {
        for (const LocalizationOverride& one : Overrides)
            if (one.LanguageCode == languageCode)
                return &one;
        return nullptr;
    }
};

} // namespace Corvane
