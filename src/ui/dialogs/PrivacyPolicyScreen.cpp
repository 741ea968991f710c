#include "core/Lifecycle.h"
#include "framework/IContext.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Tells what becomes of the player's data. Only its button closes it.
class PrivacyPolicyScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(PrivacyPolicyScreen, SimpleScreen)
    FIELD(eng::Handle<GuiButton>, m_OkButton);
    bool m_CanClose = false;

    void Initialize(IContext&) override { m_OkButton->SetListener({this, &PrivacyPolicyScreen::OnAgreed}); }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        m_CanClose = false;
        return eng::finished();
    }
    eng::Task<bool> OnCanHideScreen(bool) override { return eng::finished(m_CanClose); }

    void OnAgreed()
    {
        m_CanClose = true;
        eng::detach(Service<ISceneryService>().CloseTopScenery());
    }
};

} // namespace Corvane
