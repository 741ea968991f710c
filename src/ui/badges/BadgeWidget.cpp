#include "core/Lifecycle.h"
#include "framework/Condition.h"
#include "ui/screens/ScreenWidget.h"
#include "userdata/IUser.h"

namespace Corvane {

/// Stands on a badge, or on anything else, and shows it while a condition holds:
/// `<BadgeWidget m_Condition="ConditionAwardWaits"/>`. Conditions with fields stand in it as an element.
class BadgeWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(BadgeWidget, ScreenWidget)
    FIELD(std::unique_ptr<Condition>, m_Condition);
    const IUserCloudSync* m_User = nullptr;
    int m_Revision = 0; // of what the player has
    float m_Age = 0; // seconds since the last answer

    static constexpr float Patience = 1; // for what comes with time, and isn't saved

    void Initialize(IContext& context) override { m_User = context.Services().Get<IUserCloudSync>(); }
    void OnShow(bool) override { Ask(); }
    void OnUpdate(float time, bool) override
    {
        m_Age += time;
        if (m_Age >= Patience || Revision() != m_Revision)
            Ask();
    }

    int Revision() const { return m_User ? m_User->SaveRevision() : 0; }
    void Ask()
    {
        m_Age = 0;
        m_Revision = Revision();
        object().setActive(IsTrue(m_Condition.get(), Context()));
    }
};

} // namespace Corvane
