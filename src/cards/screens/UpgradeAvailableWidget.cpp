#include "cards/CharacterInventoryService.h"
#include "castle/wall/WallSkinService.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Shows a badge while the player can raise any gear or the wall.
class UpgradeAvailableWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(UpgradeAvailableWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_Badge);
    const CharacterInventoryService* m_Gear = nullptr;
    WallSkinService* m_Wall = nullptr;

    void Initialize(IContext& context) override
    {
        m_Gear = context.Services().Require<CharacterInventoryService>();
        m_Wall = context.Services().Require<WallSkinService>();
    }
    void OnShow(bool) override
    {
        m_Badge->setActive(m_Gear->AnyEquipmentUpgradeAvailable() || m_Wall->CanUpgradeWall());
    }
};

} // namespace Corvane
