#pragma once

#include "cloud/account/IPlatformGameServices.h"

namespace Corvane {

/// Whoever was signed in first on the platform: what is done in this game is told of nobody else.
class FirstPlayer {
public:
    bool IsSignedIn(const IPlatformGameServices& platform)
    {
        const std::string player = platform.GetPlayerId();
        if (m_Id.empty())
            m_Id = player;
        return !player.empty() && player == m_Id;
    }

private:
    std::string m_Id;
};

} // namespace Corvane
