#pragma once

#include "ads/offerwall/IOfferWallProvider.h"
#include "core/Lifecycle.h"
#include "desktop/ads/SimulatedAdWindow.h"

namespace Corvane {

ENUMERATION(OfferWallFault, None, NeverConnects, RefusesToConnect, NeverCloses, HidesBalance, RefusesToPay,
    NeverTellsOfPayment)

/// Stands in for a provider of offers: whoever sees its window to the end has done one. Its accounts lie on
/// this device.
class SimulatedOfferWall final : public IOfferWallProvider, public IStarteableWithContextAsync {
public:
    eng::Task<> OnStartAsync(IContext& context) override;

    eng::Task<bool> Connect(std::string userId) override;
    void SetUserTags(const std::vector<std::string>& tags) override { Tags = tags; }
    void Prepare(const std::string&) override { m_IsReady = true; }
    bool IsReady(const std::string&) const override { return m_IsReady; }
    eng::Task<bool> Show(std::string placement) override;
    eng::Task<int> GetBalance() override;
    eng::Task<bool> Spend(int amount) override;

    OfferWallFault Fault = OfferWallFault::None;
    std::vector<std::string> Tags;

private:
    eng::Task<> StayAwayIf(OfferWallFault fault) const;

    eng::Handle<SimulatedAdWindow> m_Window;
    float m_Seconds = 0;
    int m_Reward = 0;
    bool m_IsReady = false;
};

} // namespace Corvane
