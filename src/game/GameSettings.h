#pragma once

#include "settings/SettingObject.h"

namespace Corvane {

/// Where players find help, friends and the game itself. What is empty isn't offered.
class GameSettings final : public SettingObject, public ILocatorSettings {
    DESCRIBED(GameSettings, SettingObject)
public:
    FIELD(std::string, m_SupportMail);
    FIELD(std::string, m_DiscordLink); // the players' community: "https://..."
    FIELD(std::string, m_AndroidAppId);
    FIELD(std::string, m_DownloadLink); // of the game for computers; without one it's the store's page
    FIELD(std::string, m_InviteFriendsLink);
};

} // namespace Corvane
