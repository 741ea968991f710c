#pragma once

#include "ads/offerwall/IOfferWallProvider.h"
#include "framework/UsesContext.h"

namespace Corvane {

class OfferWallActionSetting;

/// The provider of offers, behind the player's consent. What players earn there becomes theirs here: each
/// amount once, also when the game is closed in between.
class OfferWall final : public UsesContext {
public:
    void Reconnect(); // the player has answered anew
    void Update(); // about once a second: keeps all offers at hand
    bool IsReady(const std::string& placement) const;
    eng::Task<bool> Show(std::string placement);
    void CheckRewards();
    void RefreshUserTags();

private:
    IOfferWallProvider& Provider() const { return Service<IOfferWallProvider>(); }
    bool IsAllowed() const;
    void Connect(); // if it may and isn't yet
    eng::Task<> RunConnect();
    eng::Task<> TakeRewards();

    struct Place {
        const OfferWallActionSetting* Offers;
        double NextRequest = 0; // real time
    };
    std::vector<Place> m_Places; // where the game leads to offers
    double m_NextTry = 0; // to connect; real time
    bool m_IsConnected = false, m_IsConnecting = false, m_IsCheckingRewards = false;
};

} // namespace Corvane
