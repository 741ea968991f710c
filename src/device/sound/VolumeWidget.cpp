/*
 * A slider drives one of two stored volumes, chosen by the kind set on the widget. Before a show
 * the slider takes over the stored level; from then on a change of the slider swaps the icons,
 * hands the level to the options at once and may play a preview. Writing the options out waits
 * until the widget hides. Initialize has to run first, since the other methods use the services it
 * fetches.
 */
#include "core/Lifecycle.h"
#include "device/ISoundService.h"
#include "device/sound/OptionsService.h"
#include "engine/tasks/Time.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

ENUMERATION(VolumeKind, Music, Sound)

/// Sets how loud the music or the sounds are. What the player has set is saved when the screen closes.
class VolumeWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(VolumeWidget, ScreenWidget)
    FIELD(VolumeKind, m_Kind) = VolumeKind::Music;
    FIELD(eng::Handle<eng::Slider>, m_Slider);
    FIELD(eng::Handle<eng::Image>, m_OnImage);
    FIELD(eng::Handle<eng::Image>, m_OffImage);
    FIELD(std::vector<AudioActionSettingsId>, m_SoundChangePreviewSoundsId); // heard by turns
    static constexpr double PreviewCooldown = 0.3; // real seconds

    OptionsService* m_Options = nullptr;
    ISoundService* m_Sounds = nullptr;
    double m_LastPreviewTime = 0;
    size_t m_NextPreviewSoundIndex = 0;
    bool m_HasChanged = false;

    void Initialize(IContext& context) override
    {
        m_Options = context.Services().Require<OptionsService>();
        m_Sounds = context.Services().Require<ISoundService>();
        m_Slider->changed.add({this, &VolumeWidget::OnChanged});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        const bool isMusic = m_Kind == VolumeKind::Music;
        const float level = isMusic ? m_Options->GetMusicState() : m_Options->GetSoundState();
        // Were the change told, opening the screen would already mark the level as changed and
        // play a preview.
        m_Slider->setSilently(level);
        ShowLevel(level);
        return eng::finished();
    }

    void ShowLevel(float level) const
    {
        // Rounding may leave a slider a hair above zero, so such a level shows the off image too.
        const bool isOn = level > 0.00001f;
        m_OnImage->object().setActive(isOn);
        m_OffImage->object().setActive(!isOn);
    }

    void OnChanged(float level)
    {
        m_HasChanged = true;
        ShowLevel(level);
        if (m_Kind == VolumeKind::Music)
            m_Options->SetMusicState(level);
        else
            m_Options->SetSoundState(level);
        PlayPreview();
    }

    void PlayPreview()
    {
        // A drag sends many changes: after a preview at 10.0 s, one at 10.2 stays silent and one
        // at 10.4 is heard. The check for an empty list also keeps the remainder below from
        // dividing by zero.
        if (m_SoundChangePreviewSoundsId.empty() || eng::sinceStart() - m_LastPreviewTime <= PreviewCooldown)
            return;
        m_LastPreviewTime = eng::sinceStart();
        m_Sounds->Play(m_SoundChangePreviewSoundsId[m_NextPreviewSoundIndex], SoundOf::Interface);
        m_NextPreviewSoundIndex = (m_NextPreviewSoundIndex + 1) % m_SoundChangePreviewSoundsId.size();
    }

    void OnBeforeHide(bool, bool) override
    {
        // Clears the mark as it reads it, so hiding again without a new change saves nothing.
        if (std::exchange(m_HasChanged, false))
            m_Options->SaveChanges();
    }
};

} // namespace Corvane
