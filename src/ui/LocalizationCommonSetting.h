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
    FIELD(std::string, LanguageCode); // "en", as the folder of its texts is called
    FIELD(eng::AssetAddress, MainAsset); // for all labels whose font isn't listed
    FIELD(std::vector<FontOverride>, FontOverrides);
    FIELD(bool, SetRTL) = false; // the language is read from right to left: texts and lists are mirrored
};

/// Languages that aren't named here are shown in the default fonts, or in the game's own.
class LocalizationCommonSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(LocalizationCommonSetting, SettingObject)
public:
    FIELD(bool, UseDefaultSetup) = false;
    FIELD(LocalizationOverride, Default);
    FIELD(std::vector<LocalizationOverride>, Overrides); // one for each language that differs
    FIELD(float, TypewriterCharDelay) = 0.015f; // seconds, in texts that are typed: before each character
    FIELD(float, TypewriterNewLineDelay) = 0.1f; // before the first one of a text's own lines

    const LocalizationOverride* GetLocalization(std::string_view languageCode) const
    {
        for (const LocalizationOverride& one : Overrides)
            if (one.LanguageCode == languageCode)
                return &one;
        return UseDefaultSetup ? &Default : nullptr;
    }
};

} // namespace Corvane
