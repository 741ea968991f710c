#include "battle/agents/AgentService.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/hud/HealthParts.h"
#include "battle/hud/OverField.h"
#include "core/Lifecycle.h"
#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Tweens.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

/// The health of the boss on the field: so many bars, one behind the other.
class BossHealthWidget final : public ScreenWidget,
                               public IInitializeWithContext,
                               private IAgentLifeWidget,
                               private IEnemyHealth {
    DESCRIBED(BossHealthWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Group>, m_Panel);
    FIELD(eng::Handle<eng::Image>, m_Face);
    FIELD(eng::Handle<eng::Label>, m_BossName);
    FIELD(eng::Handle<TextHandler>, m_MultiplierText);
    FIELD(eng::Handle<ProgressBarWidget>, m_MainBar);
    FIELD(eng::Handle<ProgressBarWidget>, m_BackgroundBar);
    FIELD(int, m_HealthParts) = 10;
    static constexpr double FadeSeconds = 0.25;

    int m_CurrentEnemyIndex = 0; // 0: no boss is shown
    eng::Handle<const EnemyBase> m_Coming; // the one who is shown, until the panel shows him

    void Initialize(IContext&) override { Service<AgentService>().Register(this); }
    void DeInitialize() override { Service<AgentService>().Register(nullptr); }

    void ShowHealth(EnemyBase& enemy) override
    {
        if (std::exchange(m_CurrentEnemyIndex, enemy.GetSpawnIndex()) == enemy.GetSpawnIndex())
            return;
        eng::detach(LoadSprite(m_Face, enemy.EnemySetting().MainIcon));
        m_BossName->setTerm(enemy.EnemySetting().EnemyName.GetTerm());
        eng::tween::kill(m_Panel->object());
        m_Panel->object().setActive(false); // it may still show somebody who has just fallen
        m_Coming = &enemy;
        enemy.RegisterHealthBar(this);
    }

    /// It lies where he walks in: players shall see his face first.
    void OnUpdate(float, bool) override
    {
        constexpr eng::Vec3 Face(0, 5, 0);
        if (m_Coming && IsSeenBelow(eng::Rectangle::require(object()), m_Coming->GetPosition() + Face))
            ShowPanel();
    }

    void ShowPanel()
    {
        if (!std::exchange(m_Coming, nullptr))
            return;
        m_Panel->object().setActive(true);
        m_Panel->setAlpha(0);
        eng::tween::alpha(*m_Panel, 1, FadeSeconds);
    }

    void HideBar(Hide how) override
    {
        m_CurrentEnemyIndex = 0;
        m_Coming = nullptr;
        eng::tween::kill(m_Panel->object());
        if (how == Hide::AtOnce)
            m_Panel->object().setActive(false);
        else
            eng::tween::alpha(*m_Panel, 0, FadeSeconds).onCompleted([this] {
                m_Panel->object().setActive(false);
            });
    }

    void SetProgress(int64_t currentHealth, int64_t maxHealth) override
    {
        const HealthParts parts = SplitHealth(currentHealth, maxHealth, m_HealthParts);
        m_MultiplierText->SetText(eng::format("×{0}", parts.Count));
        m_MainBar->SetProgress(parts.Front);
        m_BackgroundBar->SetProgress(parts.Back);
        if (currentHealth < maxHealth) // players see what a hit takes, wherever he stands
            ShowPanel();
    }
};

} // namespace Corvane
