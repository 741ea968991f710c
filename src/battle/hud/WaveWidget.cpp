#include "battle/hud/WaveBar.h"
#include "battle/run/GameplayService.h"
#include "battle/run/spawning/EnemySpawnService.h"
#include "core/ui/TextHandler.h"
#include "device/ISoundService.h"
#include "engine/ui/Tweens.h"
#include "framework/GameMessageChannels.h"
#include "ui/LocalizedTermId.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Which wave has come, and how far the battle has.
class WaveWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(WaveWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_WaveNumber);
    FIELD(LocalizedTermId, m_WaveText); // {0}: its number, {1}: of how many
    FIELD(AudioActionSettingsId, m_WaveSound);
    FIELD(eng::Handle<WaveBar>, m_Progress);
    FIELD(eng::Handle<eng::Object>, m_BossGroup); // where the boss's wave ends on it
    static constexpr double TextFadeSeconds = 0.7;

    EnemySpawnService* m_Waves = nullptr;
    const GameplayService* m_Battle = nullptr;
    int m_Wave = 0;

    void Initialize(IContext& context) override
    {
        m_Waves = &context.Service<EnemySpawnService>();
        m_Battle = &context.Service<GameplayService>();
        m_Waves->WaveSpawned.add({this, &WaveWidget::OnWaveSpawned});
        Messages::Subscribe(GameMessageChannels::GAMEPLAY_START, {this, &WaveWidget::OnStageStarted});
    }
    void OnWaveSpawned(int) { ISoundService::PlayNow(m_WaveSound, SoundOf::Game); }

    void OnStageStarted()
    {
        ShowBoss();
        m_WaveNumber->SetText("");
        m_Progress->SetWaves(m_Waves->GetMaxWaveNumber());
        m_Progress->SetProgress(0);
        m_Wave = 0;
    }

    void ShowBoss() const
    {
        const int wave = m_Waves->GetBossWave();
        m_BossGroup->setActive(wave > 0);
        if (wave == 0)
            return;
        const eng::Vec2 place(
            static_cast<float>(wave) / static_cast<float>(m_Waves->GetMaxWaveNumber()), 0.5f);
        eng::Rectangle::require(*m_BossGroup).setAnchors(place, place);
    }

    void OnUpdate(float, bool) override
    {
        const int waves = m_Waves->GetMaxWaveNumber();
        if (waves == 0) // before and after the battle
            return;
        if (const int wave = m_Battle->GetWaveNumber(); wave != m_Wave) {
            m_Wave = wave;
            ShowWave(waves);
        }
        if (const float progress = m_Battle->GetProgress(); progress != m_Progress->GetProgress())
            GrowTo(progress); // or back to nothing: the next stage is being prepared
    }

    void GrowTo(float progress)
    {
        constexpr float Speed = 0.4f; // of the bar, a second
        m_Progress->SetProgress(std::min(progress, m_Progress->GetProgress() + Speed * eng::frameTime()));
    }

    void ShowWave(int waves)
    {
        m_WaveNumber->SetText(m_WaveText.GetTranslationFormatted(m_Wave, waves));
        eng::Label& label = *m_WaveNumber->GetLabel();
        eng::tween::kill(label);
        label.setAlpha(0);
        eng::tween::alpha(label, 1, TextFadeSeconds);
    }
};

} // namespace Corvane
