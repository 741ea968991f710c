#pragma once

#include "engine/assets/AssetRef.h"
#include "settings/SettingObject.h"

namespace Corvane {

/// Where players find help, friends and the game itself.
class GameSettings final : public SettingObject, public ILocatorSettings {
    DESCRIBED(GameSettings, SettingObject)
public:
    FIELD(eng::AssetAddress, AudioComponent); // the template with the game's sound sources
    FIELD(std::string, m_SupportMail);
    FIELD(std::string, m_DiscordLink); // the players' community
    FIELD(std::string, m_AndroidAppId);
    FIELD(std::string, m_iOSAppId);
    FIELD(std::string, m_InviteFriendsLink);
};

} // namespace Corvane
