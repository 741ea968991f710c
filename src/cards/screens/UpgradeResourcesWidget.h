#pragma once

#include "cards/CardIds.h"
#include "core/Lifecycle.h"
#include "ui/UiIds.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

class ElementFuseItemWidget;

/// What the player has for better cards of a unit. A tap on one of these leads to its fusion.
class UpgradeResourcesWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(UpgradeResourcesWidget, ScreenWidget)
    FIELD(std::vector<eng::Handle<ElementFuseItemWidget>>,
        m_Resources); // those of its element, then those for all
    FIELD(ScenerySettingId, m_FusionScenery);

public:
    void Show(const UnitSettingId& unit);

private:
    void Initialize(IContext& context) override;
    void OpenFusion(ElementFuseItemWidget& resource);
};

} // namespace Corvane
