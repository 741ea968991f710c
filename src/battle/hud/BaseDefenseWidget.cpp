#include "battle/agents/wall/WallDefendedBase.h"
#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "engine/motion/Tweens.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// How many hits the wall still ignores. It is there only for walls that can do that, and breaks with the
/// last one.
class BaseDefenseWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(BaseDefenseWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_Text);
    FIELD(eng::Handle<eng::Object>, m_DefaultState); // what is shown of it

    int m_Count = 0;

    void Initialize(IContext&) override
    {
        Service<WallDefendedBase>().HealthChanged.add({this, &BaseDefenseWidget::Refresh});
    }

    void OnShow(bool) override
    {
        m_Count = Service<WallDefendedBase>().GetFirstHitsDefense();
        eng::tween::kill(*m_DefaultState);
        m_DefaultState->setLocalScale(eng::Vec3(1));
        m_DefaultState->setActive(m_Count > 0);
        m_Text->SetText(std::to_string(m_Count));
    }

    void Refresh()
    {
        const int before = std::exchange(m_Count, Service<WallDefendedBase>().GetFirstHitsDefense());
        if (m_Count == before)
            return;
        if (m_Count > before) { // a new run
            OnShow(true);
            return;
        }
        m_Text->SetText(std::to_string(m_Count));
        eng::tween::complete(*m_DefaultState);
        if (m_Count > 0)
            eng::tween::punchScale(*m_DefaultState, eng::Vec3(-0.4f), 0.5);
        else
            eng::tween::scale(*m_DefaultState, 0, 0.4).ease(eng::Ease::InBack);
    }
};

} // namespace Corvane
