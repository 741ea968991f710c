#include "engine/ui/PointerHandlers.h"
#include "platform/IAnalyticService.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

ENUMERATION(SendOnAction, CustomEvent, ClickDown, ClickUp, OnEnable)

/// Tells analytics that the player touches or sees its object.
class AnalyticsEventWidget final : public ScreenWidget,
                                   public eng::PointerDownHandler,
                                   public eng::PointerClickHandler {
    DESCRIBED(AnalyticsEventWidget, ScreenWidget)
    FIELD(std::string, m_EventName);
    FIELD(SendOnAction, m_SendOnEvent) = SendOnAction::ClickDown;
    BINDABLE(Send)

    void Send() { SendIf(SendOnAction::CustomEvent); }
    void pointerDown(eng::PointerData&) override { SendIf(SendOnAction::ClickDown); }
    void pointerClicked(eng::PointerData&) override { SendIf(SendOnAction::ClickUp); }
    void OnShow(bool) override { SendIf(SendOnAction::OnEnable); }
    void SendIf(SendOnAction action)
    {
        if (m_SendOnEvent == action)
            Service<IAnalyticService>().LogEvent(AnalyticModuleType::Game, {m_EventName});
    }
};

/// The same for clicks on a button.
class TutorialEventButtonWidget final : public ScreenWidget {
    DESCRIBED(TutorialEventButtonWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(std::string, m_EventName);

    void start() override { m_Button->AddListener({this, &TutorialEventButtonWidget::SendEvent}); }
    void SendEvent() { Service<IAnalyticService>().LogEvent(AnalyticModuleType::Game, {m_EventName}); }
};

} // namespace Corvane
