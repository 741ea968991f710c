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
    IContext* m_Context = nullptr;
    RefineCrystalService* m_Crystals = nullptr;

    void Initialize(IContext& context) override
    {
        m_Context = &context;
        m_Crystals = context.Services().Require<RefineCrystalService>();
        m_OpenSceneryButton->SetListener({this, &JewelerNotificationWidget::OnClicked});
    }
    void OnShow(bool) override { Follow(m_Crystals->Changed, {this, &JewelerNotificationWidget::Refresh}); }

    void Refresh()
    {
        const bool isUnlocked = m_Crystals->IsUnlocked();
        m_LockedGroup->setActive(!isUnlocked);
        m_Notification->setActive(isUnlocked && m_Crystals->IsReadyToClaim());
    }

    void OnClicked()
    {
        if (m_Crystals->IsUnlocked())
            m_Context->Services().Require<ISceneryService>()->Show(m_Scenery);
        else
            m_Context->Services().Require<IFlyOverManager>()->Hint(m_LockedText.GetTranslation());
    }
};

} // namespace Corvane
