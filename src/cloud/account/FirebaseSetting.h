#pragma once

#include "settings/SettingObject.h"
#include "ui/UiIds.h"

namespace Corvane {

/// How players have accounts in the cloud.
class FirebaseSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(FirebaseSetting, SettingObject)
public:
    FIELD(bool, EnableSignIn) = true;
    FIELD(std::string, m_Mail); // domain of the accounts' addresses; a deployment's own
    FIELD(ScenerySettingId, DeleteAccountScenery);
};

} // namespace Corvane
