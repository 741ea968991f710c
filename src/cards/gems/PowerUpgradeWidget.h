#pragma once

#include "core/ui/TextHandler.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// The player's power. When it rises, it tells by how much.
class PowerUpgradeWidget final : public ScreenWidget {
    DESCRIBED(PowerUpgradeWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_PowerText);
    FIELD(eng::Handle<TextHandler>, m_PlusText); // "+30", for a moment

public:
    void SetPowerSilent(); // after changes that are no progress

private:
    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override;
    void OnShow(bool isOnTop) override;
    void OnBeforeHide(bool stayOnStack, bool isOnTop) override;
    void ShowPowerChange(int64_t power);
    void PlayRise(int64_t from, int64_t to);

    int64_t m_LastPower = 0; // that the player has seen
};

} // namespace Corvane
