#include "battle/agents/wall/WallDefendedBase.h"
#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "engine/motion/Tweens.h"
#include "engine/text/PlayerFormat.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

/// The wall's health, and the shield that is spent before it. What a hit took stays light for a moment; the
/// colour tells how bad it is.
class HealthBarWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(HealthBarWidget, ScreenWidget)
    FIELD(eng::Handle<ProgressBarWidget>, m_ProgressBarWidget);
    FIELD(eng::Handle<eng::Block>, m_Fill);
    FIELD(eng::Handle<eng::Block>, m_Lost); // behind the fill
    FIELD(eng::Handle<TextHandler>, m_Text);
    FIELD(eng::Handle<eng::Object>, m_Heart); // beats when the wall is hit
    FIELD(eng::Handle<eng::Object>, m_ShieldGroup); // while there is one
    FIELD(eng::Handle<TextHandler>, m_ShieldText);

    float m_Shown = 1;
    int64_t m_ShownShield = 0;

    void Initialize(IContext&) override
    {
        Service<WallDefendedBase>().HealthChanged.add({this, &HealthBarWidget::Refresh});
    }
    void OnShow(bool) override { Refresh(); }

    void Refresh()
    {
        auto& wall = Service<WallDefendedBase>();
        const float share = wall.GetHealthPercentage();
        m_Text->SetText(eng::countForPlayer(wall.GetCurrentHealth()));
        m_ProgressBarWidget->SetProgress(share);
        m_Fill->setHue(share > 0.5f ? "leaf" : share > 0.25f ? "gold" : "coral");
        if (share < m_Shown)
            ShowHit(share);
        else
            m_Lost->setFillAmount(share);
        m_Shown = share;
        ShowShield(wall.GetCurrentDefense());
    }

    void ShowShield(int64_t shield)
    {
        if (std::exchange(m_ShownShield, shield) == shield)
            return;
        m_ShieldGroup->setActive(shield > 0);
        m_ShieldText->SetText(eng::countForPlayer(static_cast<double>(shield)));
        Punch(*m_ShieldGroup);
    }

    static void Punch(eng::Object& object)
    {
        eng::tween::complete(object);
        eng::tween::punchScale(object, eng::Vec3(0.16f), 0.2);
    }

    void ShowHit(float share)
    {
        eng::tween::kill(*m_Lost);
        eng::tween::property<&eng::Block::fillAmount, &eng::Block::setFillAmount>(*m_Lost, share, 0.35)
            .delay(0.25);
        Punch(*m_Heart);
    }
};

} // namespace Corvane
