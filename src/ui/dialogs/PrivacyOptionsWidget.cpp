#include "core/Lifecycle.h"
#include "engine/tasks/Wait.h"
#include "framework/IContext.h"
#include "platform/IPrivacyService.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Opens the form in which players change their consent, where there is one.
class PrivacyOptionsWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(PrivacyOptionsWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Object>, m_RestartNotice);
    bool m_RequestRunning = false;

    void Initialize(IContext&) override { m_Button->AddListener({this, &PrivacyOptionsWidget::OnClicked}); }
    void OnShow(bool) override { Refresh(); }

    void Refresh()
    {
        const bool canShow = Service<IPrivacyService>().CanShowPrivacyOptions();
        const bool needsRestart = Service<IPrivacyService>().RestartRequired();
        m_Button->object().setActive(canShow || needsRestart);
        m_Button->setInteractable(canShow && !m_RequestRunning);
        m_RestartNotice->setActive(needsRestart);
    }

    void OnClicked()
    {
        if (!m_RequestRunning)
            eng::detach(ShowOptions());
    }
    eng::Task<> ShowOptions()
    {
        const eng::Handle<PrivacyOptionsWidget> widget = this;
        m_RequestRunning = true;
        Refresh();
        std::exception_ptr failure;
        try {
            co_await Service<IPrivacyService>().ShowPrivacyOptionsAsync();
        } catch (...) {
            failure = std::current_exception();
        }
        if (widget) {
            m_RequestRunning = false;
            Refresh();
        }
        if (failure)
            std::rethrow_exception(failure); // whoever reports unawaited tasks knows what is a failure
    }
};

} // namespace Corvane
