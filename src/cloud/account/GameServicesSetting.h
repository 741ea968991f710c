#pragma once

#include "settings/SettingObject.h"

namespace Corvane {

/// Whom the stand-in for the platform's game service signs in. A device switches it on in its services.json:
/// { "GameServices": { "m_LocalPlayer": "anna-7fk3x9q2mw84" } }. All devices that name the same player share
/// an account. The name is also its password in the cloud.
class GameServicesSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(GameServicesSetting, SettingObject)
public:
    FIELD(std::string, m_LocalPlayer); // empty: there is no game service
};

} // namespace Corvane
