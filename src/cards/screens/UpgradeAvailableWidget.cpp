#include "cards/CharacterInventoryService.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Shows a badge while the player's gear can become better.
class UpgradeAvailableWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(UpgradeAvailableWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_Badge);
    const CharacterInventoryService* m_Gear = nullptr;

    void Initialize(IContext& context) override
    {
        m_Gear = context.Services().Require<CharacterInventoryService>();
    }
    void OnShow(bool) override
    {
        m_Badge->setActive(m_Gear->AnyEquipmentUpgradeAvailable() || m_Gear->CanEquipBetterGems());
    }
};

} // namespace Corvane
