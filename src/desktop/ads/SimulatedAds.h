#pragma once

#include "ads/IAdsProvider.h"
#include "core/Lifecycle.h"
#include "desktop/ads/SimulatedAdWindow.h"
#include "desktop/ads/SimulatedBanner.h"

namespace Corvane {

/// What can go wrong with real ones.
ENUMERATION(AdsFault, None, NeverStarts, RefusesToStart, NeverLoads, FailsToLoad, ThrowsWhenAsked, Throws,
    NeverOpens, FailsToOpen, BreaksOff, NeverEnds, NeverPays, PaysTwice, PaysLate)

/// Stands in for a provider: nothing is advertised, and nothing leaves the device.
class SimulatedAds final : public IAdsProvider, public IStarteableWithContextAsync {
public:
    eng::Task<> OnStartAsync(IContext& context) override;

    eng::Task<bool> Start(AdsAudience audience) override;
    void Load(AdsImpressionType type) override;
    bool IsReady(AdsImpressionType type) const override;
    void Show(int number, AdsImpressionType type, const std::string& placement) override;
    void Close() override;
    bool LeavesGame() const override { return false; }
    void ShowBanner(const std::string& placement) override;
    void HideBanner() override;
    void Track(const AdEvent& event) override;
    eng::Task<ConsentSnapshot> AskConsent() override;

    AdsFault Fault = AdsFault::None;
    AdsAudience Audience() const { return m_Audience; }

private:
    AdInfo Describe() const; // the ad, and what is simulated to go wrong
    eng::Task<> Fetch(AdsImpressionType type);
    eng::Task<> Play(int number, AdsImpressionType type, std::string placement);

    IContext* m_Context = nullptr;
    eng::Handle<SimulatedAdWindow> m_Window;
    eng::Handle<SimulatedBanner> m_Banner;
    float m_Seconds = 0;
    std::array<bool, 5> m_Ready{}; // by type
    AdsAudience m_Audience = AdsAudience::Anybody;
};

} // namespace Corvane
