#include "cards/RefineCrystalService.h"
#include "framework/IContext.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// The way to the jeweller. Until he is there it tells when he comes; later a badge tells that his crystal is
/// ready.
class JewelerNotificationWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(JewelerNotificationWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_OpenSceneryButton);
    FIELD(ScenerySettingId, m_Scenery);
    FIELD(eng::Handle<eng::Object>, m_LockedGroup);
    FIELD(LocalizedTermId, m_LockedText);
    FIELD(eng::Handle<eng::Object>, m_Notification);

    void Initialize(IContext&) override
    {
        m_OpenSceneryButton->SetListener({this, &JewelerNotificationWidget::OnClicked});
    }
    void OnShow(bool) override
    {
        Follow(Service<RefineCrystalService>().Changed, {this, &JewelerNotificationWidget::Refresh});
    }

    void Refresh()
    {
        const bool isUnlocked = Service<RefineCrystalService>().IsUnlocked();
        m_LockedGroup->setActive(!isUnlocked);
        m_Notification->setActive(isUnlocked && Service<RefineCrystalService>().IsReadyToClaim());
    }

    void OnClicked()
    {
        if (Service<RefineCrystalService>().IsUnlocked())
            Service<ISceneryService>().Show(m_Scenery);
        else
            Service<IFlyOverManager>().Hint(m_LockedText.GetTranslation());
    }
};

} // namespace Corvane
