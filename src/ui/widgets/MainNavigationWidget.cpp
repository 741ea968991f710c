#include "core/Lifecycle.h"
#include "engine/motion/Tweens.h"
#include "engine/tasks/PerEngine.h"
#include "framework/IContext.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

#include <ranges>

namespace Corvane {

struct MainNavigationElement {
    DESCRIBED(MainNavigationElement)
    FIELD(eng::Handle<GuiButton>, ClickButton);
    FIELD(ScenerySettingId, SceneryId);
    FIELD(eng::Handle<eng::Object>, RectTransform); // what is larger while the tab is open
    FIELD(eng::Handle<eng::Object>, Ground); // seen while it's open

    void Init(ISceneryService& sceneryService)
    {
        m_SceneryService = &sceneryService;
        ClickButton->SetListener({this, &MainNavigationElement::OpenScenery});
    }

private:
    void OpenScenery()
    {
        if (m_SceneryService->GetTopScenery() != SceneryId)
            m_SceneryService->Show(SceneryId);
    }
    ISceneryService* m_SceneryService = nullptr;
};

/// The bar of tabs that all main screens carry. It shows which of them is open, and moves from the last one.
class MainNavigationWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(MainNavigationWidget, ScreenWidget)
    FIELD(std::vector<MainNavigationElement>, m_Elements);
    FIELD(float, m_NormalScale) = 1;
    FIELD(float, m_BigSize) = 1.2f;
    FIELD(float, m_TimeToSmall) = 0.25f;
    FIELD(float, m_TimeToBig) = 0.3f;
    static eng::PerEngine<ScenerySettingId> s_LastState; // the tab that any bar has last shown as open

    void Initialize(IContext&) override
    {
        for (MainNavigationElement& tab : m_Elements)
            tab.Init(Service<ISceneryService>());
    }

    void OnShow(bool) override
    {
        const ScenerySettingId open = OpenTab(), last = std::exchange(*s_LastState, open);
        for (const MainNavigationElement& tab : m_Elements) {
            const bool isOpen = tab.SceneryId == open, wasOpen = tab.SceneryId == last;
            tab.Ground->setActive(isOpen);
            tab.RectTransform->setLocalScale(eng::Vec3(wasOpen ? m_BigSize : m_NormalScale));
            if (isOpen != wasOpen)
                eng::tween::scale(*tab.RectTransform, isOpen ? m_BigSize : m_NormalScale,
                    isOpen ? m_TimeToBig : m_TimeToSmall)
                    .ease(eng::Ease::OutExpo)
                    .on(eng::Clock::Real);
        }
    }

    /// The last one on the way here: dialogs and pages lie above it.
    ScenerySettingId OpenTab() const
    {
        for (const ScenerySettingId& scenery :
            Service<ISceneryService>().GetSceneryStack() | std::views::reverse)
            if (std::ranges::find(m_Elements, scenery, &MainNavigationElement::SceneryId) != m_Elements.end())
                return scenery;
        return {};
    }
};

eng::PerEngine<ScenerySettingId> MainNavigationWidget::s_LastState;

} // namespace Corvane
