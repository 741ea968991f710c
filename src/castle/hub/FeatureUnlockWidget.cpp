#include "castle/CastleIds.h"
#include "castle/hub/FeatureUnlockService.h"
#include "castle/hub/FeatureUnlockSetting.h"
#include "framework/IContext.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Keeps a button locked until its feature opens, and tells players who tap it when that will be.
class FeatureUnlockWidget final : public ScreenWidget, public IInitializeWithContext, private IFeatureUnlock {
    DESCRIBED(FeatureUnlockWidget, ScreenWidget)
    FIELD(FeatureUnlockSettingId, m_FeatureUnlockSettingId);
    FIELD(eng::Handle<eng::Control>, m_Button);
    FIELD(eng::Handle<GuiButton>, m_InfoButton); // over the button while it is locked
    FIELD(eng::Handle<eng::Object>, m_LockedGroup); // only shown while it is locked; may be none
    FIELD(eng::Handle<eng::Object>, m_HideGroup); // only shown while it is open; may be none
    bool m_OverrideUnlock = false;

    void Initialize(IContext&) override
    {
        Service<FeatureUnlockService>().RegisterFeatureUnlock(*this);
        m_InfoButton->SetListener({this, &FeatureUnlockWidget::ShowWidgetInfo});
    }
    void DeInitialize() override { Service<FeatureUnlockService>().UnRegisterFeatureUnlock(*this); }
    void OnShow(bool) override { UpdateData(); }
    void SetUnlock(bool unlocked) override
    {
        m_OverrideUnlock = unlocked;
        UpdateData();
    }

    void UpdateData()
    {
        const FeatureUnlockSetting& feature = *m_FeatureUnlockSettingId;
        const bool isOpen
            = !feature.FeatureEnabled || m_OverrideUnlock || IsTrue(feature.UnlockCondition.get(), Context());
        m_Button->setInteractable(isOpen);
        m_InfoButton->object().setActive(!isOpen);
        if (m_LockedGroup)
            m_LockedGroup->setActive(!isOpen);
        if (m_HideGroup)
            m_HideGroup->setActive(isOpen);
    }

    void ShowWidgetInfo()
    {
        Service<IFlyOverManager>().Hint(m_FeatureUnlockSettingId->m_Description.GetTranslation());
    }
};

} // namespace Corvane
