#include "engine/ui/PointerHandlers.h"
#include "engine/ui/Rectangle.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/tooltips/TooltipScreenSceneryData.h"

namespace Corvane {

/// Lies over the whole screen while something is explained. Any tap closes the explanation, and does what it
/// would have done without: only on the explained thing itself it does no more.
class TooltipCurtainWidget final : public ScreenWidget, public eng::PointerDownHandler {
    DESCRIBED(TooltipCurtainWidget, ScreenWidget)
    eng::Handle<eng::Rectangle> m_Anchor;

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_Anchor = dataDelivery.Require<TooltipScreenSceneryData>()->Anchor;
        return eng::finished();
    }

    void pointerDown(eng::PointerData& pointer) override
    {
        eng::detach(
            Service<ISceneryService>().Close(Settings<GameScenerySettingCollection>().TooltipScenery));
        const auto point = m_Anchor ? m_Anchor->toLocal(pointer.position) : std::nullopt;
        pointer.isPassedOn = !point || !m_Anchor->area().contains(*point);
    }
};

} // namespace Corvane
