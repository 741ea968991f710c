#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "device/BuilderData.h"
#include "device/ISoundService.h"
#include "device/sound/OptionsService.h"
#include "engine/tasks/Time.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "framework/IContext.h"
#include "ui/screens/SimpleScreen.h"
#include "userdata/ICloud.h"

namespace Corvane {

/// Volumes and the version of the game.
class OptionsMenuScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(OptionsMenuScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_AppVersion);
    FIELD(eng::Handle<eng::Slider>, m_MusicSlider);
    FIELD(eng::Handle<eng::Slider>, m_SoundSlider);
    FIELD(eng::Handle<eng::Image>, m_MusicOnImage);
    FIELD(eng::Handle<eng::Image>, m_MusicOffImage);
    FIELD(eng::Handle<eng::Image>, m_SoundOnImage);
    FIELD(eng::Handle<eng::Image>, m_SoundOffImage);
    FIELD(std::vector<AudioActionSettingsId>, m_SoundChangePreviewSoundsId);
    static constexpr double PreviewCooldown = 0.3; // real seconds

    OptionsService* m_Options = nullptr;
    ISoundService* m_Sounds = nullptr;
    const IUserDatabaseProvider* m_Cloud = nullptr;
    double m_LastPreviewTime = 0;
    size_t m_NextPreviewSoundIndex = 0;

    void Initialize(IContext& context) override
    {
        m_Options = context.Services().Require<OptionsService>();
        m_Sounds = context.Services().Require<ISoundService>();
        m_Cloud = context.Services().Require<IUserDatabaseProvider>();
        m_MusicSlider->changed.add({this, &OptionsMenuScreen::OnMusicChanged});
        m_SoundSlider->changed.add({this, &OptionsMenuScreen::OnSoundChanged});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        const std::string user = m_Cloud->IsSigned() ? m_Cloud->GetUserId() + " " : "";
        m_AppVersion->SetText(user + BuilderData::GetInstance().GetFullVersionText());
        m_MusicSlider->setSilently(m_Options->GetMusicState());
        m_SoundSlider->setSilently(m_Options->GetSoundState());
        ShowLevel(m_Options->GetMusicState(), *m_MusicOnImage, *m_MusicOffImage);
        ShowLevel(m_Options->GetSoundState(), *m_SoundOnImage, *m_SoundOffImage);
        return eng::finished();
    }

    static void ShowLevel(float level, eng::Image& on, eng::Image& off)
    {
        const bool isOn = level > 0.00001f;
        on.object().setActive(isOn);
        off.object().setActive(!isOn);
    }

    void OnMusicChanged(float level)
    {
        ShowLevel(level, *m_MusicOnImage, *m_MusicOffImage);
        m_Options->SetMusicState(level);
    }

    void OnSoundChanged(float level)
    {
        ShowLevel(level, *m_SoundOnImage, *m_SoundOffImage);
        m_Options->SetSoundState(level);
        if (m_SoundChangePreviewSoundsId.empty() || eng::sinceStart() - m_LastPreviewTime <= PreviewCooldown)
            return;
        m_LastPreviewTime = eng::sinceStart();
        m_Sounds->Play(m_SoundChangePreviewSoundsId[m_NextPreviewSoundIndex], SoundOf::Interface);
        m_NextPreviewSoundIndex = (m_NextPreviewSoundIndex + 1) % m_SoundChangePreviewSoundsId.size();
    }

    void OnBeforeHide(bool, bool) override { m_Options->SaveChanges(); }
};

} // namespace Corvane
