#include "battle/run/GameService.h"
#include "battle/run/GameplayService.h"
#include "battle/run/IRunCards.h"
#include "battle/run/IRunHost.h"
#include "battle/run/MatchData.h"
#include "battle/run/spawning/EnemySpawnService.h"
#include "core/Lifecycle.h"
#include "core/ui/AnimationHandler.h"
#include "core/ui/TextHandler.h"
#include "framework/GameMessageChannels.h"
#include "framework/IContext.h"
#include "ui/LocalizedTermId.h"
#include "ui/screens/ScreenView.h"

namespace Corvane {

/// What the player sees over the battlefield. Its widgets follow the run by themselves; the screen only
/// announces what comes: the stage, its bosses, and its last wave.
class GameplayScreen final : public ScreenView, public IInitializeWithContext {
    DESCRIBED(GameplayScreen, ScreenView)
    FIELD(eng::Handle<TextHandler>, m_StageNumber);
    FIELD(eng::Handle<TextHandler>, m_EventNameText);
    FIELD(eng::Handle<eng::Object>, m_HeaderDifficulty); // at the hard difficulty
    FIELD(eng::Handle<AnimationHandler>, m_EventName); // the stage at the start, later the last wave
    FIELD(LocalizedTermId, m_LastWave);
    FIELD(eng::Handle<AnimationHandler>, m_BossIncomingAnimation);

    void Initialize(IContext& context) override
    {
        m_GameplayService = &context.Service<GameplayService>();
        context.Service<EnemySpawnService>().BossAnnounced.add({this, &GameplayScreen::OnBossAnnounced});
        context.Service<EnemySpawnService>().WaveSpawned.add({this, &GameplayScreen::OnWaveSpawned});
        Messages::Subscribe(GameMessageChannels::GAMEPLAY_START, {this, &GameplayScreen::ShowStage});
    }

    /// Only the end of the run leads away.
    eng::Task<bool> OnCanHideScreen(bool) override
    {
        return eng::finished(m_GameplayService->GetMatchData() == nullptr);
    }

    void OnUpdate(float, bool) override
    {
        if (m_Next && CanAnnounce())
            (this->*std::exchange(m_Next, nullptr))();
    }
    /// Not across the enemy who falls before a choice of cards, nor behind the cards.
    bool CanAnnounce() const
    {
        auto* cards = Services().Get<IRunCards>();
        return Service<GameService>().GameRunning() && !(cards && cards->ShouldSwitchToRollState());
    }

    /// What it announces would stand still, and stay once the player is back from another page.
    void OnHide(bool, bool) override
    {
        m_EventName->ResetToStart();
        m_BossIncomingAnimation->ResetToStart();
    }

    void ShowStage()
    {
        m_Next = nullptr; // it was about the stage before
        const MatchData& match = *m_GameplayService->GetMatchData();
        m_StageNumber->SetText(match.Host->GetTitle(match));
        m_EventNameText->SetText(match.Host->GetPlace(match));
        m_HeaderDifficulty->setActive(match.StageDifficulty == StageDifficulty::Epic);
        m_EventName->PlayAnimation();
    }
    void OnWaveSpawned(int wave)
    {
        if (wave > 1 && wave == Service<EnemySpawnService>().GetMaxWaveNumber())
            m_Next = &GameplayScreen::ShowLastWave;
    }
    void OnBossAnnounced() { m_Next = &GameplayScreen::ShowBossInfo; }

    void ShowLastWave()
    {
        m_StageNumber->SetText("");
        m_EventNameText->SetText(m_LastWave.GetTranslation());
        m_EventName->PlayAnimation();
    }
    void ShowBossInfo()
    {
        m_EventName->ResetToStart(); // both are in the same place
        m_BossIncomingAnimation->PlayAnimation();
    }

    const GameplayService* m_GameplayService = nullptr;
    void (GameplayScreen::*m_Next)() = nullptr; // shows what was announced last, until it can be seen
};

} // namespace Corvane
