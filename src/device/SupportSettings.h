#pragma once

#include "settings/SettingObject.h"

namespace Corvane {

/// Where players reach the game's makers and each other. What is empty isn't offered.
class SupportSettings final : public SettingObject, public ILocatorSettings {
    DESCRIBED(SupportSettings, SettingObject)
public:
    FIELD(std::string, SupportMail);
    FIELD(std::string, CommunityLink); // "https://..."
};

} // namespace Corvane
