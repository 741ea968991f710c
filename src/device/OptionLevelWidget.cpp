#include "core/Lifecycle.h"
#include "device/IFeelAction.h"
#include "device/ISoundService.h"
#include "device/OptionsService.h"
#include "engine/tasks/Time.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// One slider among the options. What the player has set is saved when the screen closes.
class OptionLevelWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(OptionLevelWidget, ScreenWidget)
    FIELD(OptionLevel, m_Option) = OptionLevel::Music;
    FIELD(eng::Handle<eng::Slider>, m_Slider);
    FIELD(eng::Handle<eng::Image>, m_OnImage);
    FIELD(eng::Handle<eng::Image>, m_OffImage);
    FIELD(std::vector<AudioActionSettingsId>, m_SoundChangePreviewSoundsId); // heard by turns
    FIELD(FeelActionSettingsId, m_ChangePreviewFeelAction);
    static constexpr double PreviewCooldown = 0.3; // real seconds

    double m_LastPreviewTime = 0;
    size_t m_NextPreviewSoundIndex = 0;
    bool m_HasChanged = false;

    void Initialize(IContext&) override { m_Slider->changed.add({this, &OptionLevelWidget::OnChanged}); }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        const float level = Service<OptionsService>().GetLevel(m_Option);
        m_Slider->setSilently(level);
        ShowLevel(level);
        return eng::finished();
    }

    void ShowLevel(float level) const
    {
        const bool isOn = level > 0.00001f;
        m_OnImage->object().setActive(isOn);
        m_OffImage->object().setActive(!isOn);
    }

    void OnChanged(float level)
    {
        m_HasChanged = true;
        ShowLevel(level);
        Service<OptionsService>().SetLevel(m_Option, level);
        PlayPreview();
    }

    void PlayPreview()
    {
        if (eng::sinceStart() - m_LastPreviewTime <= PreviewCooldown)
            return;
        m_LastPreviewTime = eng::sinceStart();
        Service<IFeelAction>().Start(m_ChangePreviewFeelAction);
        if (m_SoundChangePreviewSoundsId.empty())
            return;
        Service<ISoundService>().Play(
            m_SoundChangePreviewSoundsId[m_NextPreviewSoundIndex], SoundOf::Interface);
        m_NextPreviewSoundIndex = (m_NextPreviewSoundIndex + 1) % m_SoundChangePreviewSoundsId.size();
    }

    void OnBeforeHide(bool, bool) override
    {
        if (std::exchange(m_HasChanged, false))
            Service<OptionsService>().SaveChanges();
    }
};

} // namespace Corvane
