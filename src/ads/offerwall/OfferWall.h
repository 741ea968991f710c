#pragma once

#include "ads/offerwall/IOfferWallProvider.h"
#include "framework/UsesContext.h"

namespace Corvane {

/// The provider of offers, behind the player's consent. What players earn there becomes theirs here: each
/// amount once, also when the game is closed in between.
class OfferWall final : public UsesContext {
public:
    void Connect(); // if it may and isn't yet
    void Disconnect() { m_IsConnected = false; } // the player answers anew

    bool IsReady(const std::string& placement); // else it prepares it
    eng::Task<bool> Show(std::string placement);
    void CheckRewards();
    void RefreshUserTags();

private:
    IOfferWallProvider& Provider() const { return Service<IOfferWallProvider>(); }
    bool IsAllowed() const;
    eng::Task<> RunConnect();
    eng::Task<> TakeRewards();

    bool m_IsConnected = false, m_IsConnecting = false, m_IsCheckingRewards = false;
};

} // namespace Corvane
