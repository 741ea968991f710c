#pragma once

#include "ads/IAdsProvider.h"
#include "ads/simulated/SimulatedAdWindow.h"
#include "core/Lifecycle.h"
#include "engine/assets/Asset.h"
#include "settings/SettingObject.h"

namespace Corvane {

class SimulatedAdsSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(SimulatedAdsSetting, SettingObject)
public:
    FIELD(
        eng::AssetAddress, Window); // its root has a SimulatedAdWindow; empty: everything is seen to its end
    FIELD(float, Seconds) = 5;
};

/// What can go wrong with real ones.
ENUMERATION(AdsFault, None, NeverLoads, Throws, NeverOpens, FailsToOpen, BreaksOff, NeverEnds, NeverPays,
    PaysTwice, PaysLate)

/// Stands in for a provider: nothing is advertised, and nothing leaves the device. Its window takes all taps,
/// as a real one does, whatever the game blocks below.
class SimulatedAds final : public IAdsProvider, public IStarteableWithContextAsync {
public:
    eng::Task<> OnStartAsync(IContext& context) override;

    void Start(bool mayBePersonal) override;
    void Load(AdsImpressionType type) override;
    bool IsReady(AdsImpressionType type) const override { return m_Ready[static_cast<size_t>(type)]; }
    void Show(int number, AdsImpressionType type, const std::string& placement) override;
    void Close() override;

    AdsFault Fault = AdsFault::None;
    bool IsPersonal() const { return m_IsPersonal; }

private:
    eng::Task<> Fetch(AdsImpressionType type);
    eng::Task<> Play(int number);
    eng::Task<bool> Watch() const; // whether to the end

    eng::Handle<SimulatedAdWindow> m_Window;
    float m_Seconds = 0;
    std::array<bool, 5> m_Ready{}, m_Loading{}; // by type
    bool m_IsPersonal = false;
};

} // namespace Corvane
