#include "cards/CardService.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Shows a badge while the player can raise any hero, weapon or trap.
class UnitUpgradeAvailableWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(UnitUpgradeAvailableWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_Notification);
    const CardService* m_CardService = nullptr;

    void Initialize(IContext& context) override { m_CardService = context.Services().Require<CardService>(); }
    void OnShow(bool) override { m_Notification->setActive(m_CardService->CanLevelUpAnyCard()); }
};

} // namespace Corvane
