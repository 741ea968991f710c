#pragma once

#include "engine/assets/AssetRef.h"
#include "settings/SettingObject.h"
#include "ui/LocalizedTermId.h"

namespace Corvane {

/// A word that texts link to: they write its tag as "[Burn]".
struct KeywordTooltipSetup {
    DESCRIBED(KeywordTooltipSetup)
    FIELD(std::string, Tag);
    FIELD(LocalizedTermId, DisplayName); // stands in place of the tag, as its sentences need it
    FIELD(LocalizedTermId, TooltipTitle);
    FIELD(LocalizedTermId, TooltipText);
    FIELD(eng::AssetAddress, Icon); // may be none
    FIELD(bool, OverrideColor) = false;
    FIELD(eng::Colour, Color);
};

/// The words that players can ask about wherever they read them.
class KeywordTooltipsSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(KeywordTooltipsSetting, SettingObject)
public:
    FIELD(eng::Colour, DefaultColor) { 1, 0.92156863f, 0.015686275f, 1 };
    FIELD(eng::Colour, DefaultDarkColor) = eng::rgb(0xC2341F); // in dark texts
    FIELD(std::vector<KeywordTooltipSetup>, Keywords); // of equal tags the last one counts
};

} // namespace Corvane
