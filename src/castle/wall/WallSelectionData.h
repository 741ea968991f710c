#pragma once

#include "core/Locatable.h"
#include "settings/SettingIds.h"

namespace Corvane {

/// The skill whose page is opened.
struct WallSkillSelectionData : Locatable {
    explicit WallSkillSelectionData(WallSkillSettingId skill)
        : Skill(std::move(skill))
    {
    }
    WallSkillSettingId Skill;
};

/// The wall whose skills are shown.
struct WallSkinSelectionData : Locatable {
    explicit WallSkinSelectionData(WallSkinSettingsId skin)
        : Skin(std::move(skin))
    {
    }
    WallSkinSettingsId Skin;
};

} // namespace Corvane
