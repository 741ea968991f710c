#include "engine/ui/PointerHandlers.h"
#include "engine/ui/Rectangle.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/tooltips/TooltipScreenSceneryData.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Lies over the whole screen while something is explained. Any tap closes the explanation, and does what it
/// would have done without: only on the explanation, which hides what lies there, and on the explained thing
/// it does no more.
class TooltipCurtainWidget final : public ScreenWidget, public eng::PointerDownHandler {
    DESCRIBED(TooltipCurtainWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Rectangle>, m_Panel); // the explanation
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
        pointer.isPassedOn = !IsOn(m_Panel, pointer) && !IsOn(m_Anchor, pointer);
        if (!pointer.isPassedOn)
            GuiButton::Remember(object(), pointer);
    }
    static bool IsOn(const eng::Handle<eng::Rectangle>& place, const eng::PointerData& pointer)
    {
        const auto point = place ? place->toLocal(pointer.position) : std::nullopt;
        return point && place->area().contains(*point);
    }
};

} // namespace Corvane
