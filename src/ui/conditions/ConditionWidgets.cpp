#include "core/ui/TextHandler.h"
#include "engine/ui/Button.h"
#include "framework/IContext.h"
#include "ui/conditions/ConditionWrapperService.h"
#include "ui/conditions/IFeatureUnlockService.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

namespace {

void SetActive(const std::vector<eng::Handle<eng::Object>>& objects, bool active)
{
    for (const eng::Handle<eng::Object>& object : objects)
        if (object)
            object->setActive(active);
}

} // namespace

/// Shows one part of a screen or another. All of these ask when the screen is shown, and not again.
class ConditionalActivationWidget : public ScreenWidget,
                                    public IInitializeWithContext,
                                    private IFeatureUnlock {
    DESCRIBED(ConditionalActivationWidget, ScreenWidget)
    FIELD(ConditionWrapperSettingId, m_Condition);
    FIELD(std::vector<eng::Handle<eng::Object>>, m_TrueGroup);
    FIELD(std::vector<eng::Handle<eng::Object>>, m_FalseGroup);

    bool m_OverrideUnlock = false;

    void Initialize(IContext&) override
    {
        if (auto* features = Context().Services().Get<IFeatureUnlockService>())
            features->RegisterFeatureUnlock(*this);
    }
    void DeInitialize() override
    {
        if (auto* features = Context().Services().Get<IFeatureUnlockService>())
            features->UnRegisterFeatureUnlock(*this);
    }
    void OnShow(bool) override { UpdateData(); }
    void SetUnlock(bool unlocked) override
    {
        m_OverrideUnlock = unlocked;
        UpdateData();
    }
    void UpdateData()
    {
        const bool isTrue = m_OverrideUnlock || Service<ConditionWrapperService>().IsTrue(m_Condition);
        SetActive(m_TrueGroup, isTrue);
        SetActive(m_FalseGroup, !isTrue);
        Showed(isTrue);
    }

protected:
    virtual void Showed(bool isTrue) { static_cast<void>(isTrue); }
};

/// Also switches a button.
class ConditionWrapperGroupSwitcher final : public ConditionalActivationWidget {
    DESCRIBED(ConditionWrapperGroupSwitcher, ConditionalActivationWidget)
    FIELD(eng::Handle<eng::Button>, m_MainButton);

    void Showed(bool isTrue) override { m_MainButton->setEnabled(isTrue); }
};

/// Writes what a condition asks for.
class ConditionWrapperTextWidget final : public ScreenWidget {
    DESCRIBED(ConditionWrapperTextWidget, ScreenWidget)
    FIELD(SettingsID<LocalizedConditionWrapperSetting>, m_ConditionWrapperSettingId);
    FIELD(eng::Handle<TextHandler>, m_ConditionText);
    FIELD(eng::Handle<TextHandler>, m_ValueText); // its first number

    void OnShow(bool) override
    {
        const LocalizedConditionWrapperSetting& wrapper = *m_ConditionWrapperSettingId;
        if (m_ConditionText)
            m_ConditionText->SetText(wrapper.Translation());
        if (m_ValueText)
            m_ValueText->SetText(
                wrapper.m_TermParams.empty() ? "" : std::to_string(wrapper.m_TermParams.front()));
    }
};

} // namespace Corvane
