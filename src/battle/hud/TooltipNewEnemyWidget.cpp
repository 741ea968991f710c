#include "battle/agents/enemies/BaseEnemySetting.h"
#include "battle/hud/EnemyDefences.h"
#include "battle/hud/NewEnemyIntros.h"
#include "battle/run/MatchData.h"
#include "battle/run/spawning/EnemySpawnService.h"
#include "castle/campaign/StageSetting.h"
#include "core/Lifecycle.h"
#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Tweens.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Tells who has come, the first time that the player meets that kind. A tap closes it.
class TooltipNewEnemyWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(TooltipNewEnemyWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Rectangle>, m_Panel); // comes from the left
    FIELD(eng::Handle<eng::Image>, m_Image);
    FIELD(eng::Handle<TextHandler>, m_EnemyName);
    FIELD(eng::Handle<TextHandler>, m_EnemyDescription);
    FIELD(eng::Handle<TextHandler>, m_Defences);
    FIELD(eng::Colour, m_ProtectsColour); // of what it stands better
    FIELD(eng::Colour, m_HurtsColour);
    FIELD(eng::Handle<TextHandler>, m_EnemyClass);
    FIELD(LocalizedTermId, m_EliteText);
    FIELD(LocalizedTermId, m_BossText);
    FIELD(LocalizedTermId, m_BasicText); // of all others
    FIELD(eng::Handle<GuiButton>, m_CloseButton);
    static constexpr double OpenSeconds = 0.22;

    NewEnemyIntros m_Intros;
    NewEnemyIntros::State m_ShownState = NewEnemyIntros::State::Hidden;
    eng::Vec2 m_Place{0};

    void Initialize(IContext& context) override
    {
        m_Place = m_Panel->position();
        m_CloseButton->SetListener({this, &TooltipNewEnemyWidget::OnClose});
        context.Service<EnemySpawnService>().EnemySpawned.add({this, &TooltipNewEnemyWidget::OnEnemySpawned});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const auto* match = dataDelivery.Get<MatchData>();
        const bool isNewStage = match && !match->IsReplay();
        m_Intros.Start(isNewStage ? match->StageId->NewEnemyIntros : std::vector<EnemySettingId>());
        ShowState();
        return eng::finished();
    }

    void OnEnemySpawned(const EnemySettingId& enemy) { m_Intros.EnemySpawned(enemy); }
    void OnClose() { m_Intros.Close(); }

    /// By the slower of both clocks: it stands while the battle does, and stays as long at a higher speed.
    void OnUpdate(float, bool) override
    {
        m_Intros.Update(std::min(eng::frameTime(), eng::realFrameTime()));
        ShowState();
    }

    void ShowState()
    {
        using State = NewEnemyIntros::State;
        if (m_ShownState == m_Intros.GetState())
            return;
        m_ShownState = m_Intros.GetState();
        m_Panel->object().setActive(m_ShownState != State::Hidden);
        if (m_ShownState == State::Hidden)
            return;
        const eng::Vec2 outside = m_Place - eng::Vec2(m_Panel->size().x + 80, 0);
        eng::tween::kill(m_Panel->object());
        if (m_ShownState == State::Closing) {
            eng::tween::position(*m_Panel, outside, static_cast<double>(NewEnemyIntros::CloseTime))
                .ease(eng::Ease::InQuad)
                .on(eng::Clock::Real);
            return;
        }
        ShowEnemy(*m_Intros.GetEnemy());
        m_Panel->setPosition(outside);
        eng::tween::position(*m_Panel, m_Place, OpenSeconds).ease(eng::Ease::OutBack).on(eng::Clock::Real);
    }

    void ShowEnemy(const BaseEnemySetting& enemy)
    {
        m_EnemyName->SetText(enemy.EnemyName.GetTranslation());
        m_EnemyDescription->SetText(enemy.EnemyDescription.GetTranslation());
        m_Defences->SetText(DescribeDefences(enemy, ", ", DefenceColours{m_ProtectsColour, m_HurtsColour}));
        const bool isElite = enemy.BestiaryClass == EnemyBestiaryClass::Elite;
        const bool isBoss = enemy.BestiaryClass == EnemyBestiaryClass::Boss;
        m_EnemyClass->SetText((isBoss ? m_BossText : isElite ? m_EliteText : m_BasicText).GetTranslation());
        eng::detach(LoadSprite(m_Image, enemy.MainIcon));
    }
};

} // namespace Corvane
