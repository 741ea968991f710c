#include "core/Lifecycle.h"
#include "engine/ui/Label.h"
#include "framework/Condition.h"
#include "ui/badges/IMiniNotificationService.h"
#include "ui/screens/ScreenWidget.h"
#include "userdata/IUser.h"

namespace Corvane {

/// Stands on a badge, or on anything else, and shows it while a condition holds:
/// `<BadgeWidget m_Condition="ConditionAwardWaits"/>`. Conditions with fields stand in it as an element. With
/// categories of Notifications/Mini Notifications it shows only while there is something new in them, and
/// tells how much.
class BadgeWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(BadgeWidget, ScreenWidget)
    FIELD(std::unique_ptr<Condition>, m_Condition); // none: always
    FIELD(std::vector<int>, m_Categories);
    FIELD(eng::Handle<eng::Label>, m_Count);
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
        const int count = m_Categories.empty() ? 1 : CountNews();
        object().setActive(count > 0 && IsTrue(m_Condition.get(), Context()));
        if (m_Count)
            m_Count->setText(std::to_string(count));
    }
    int CountNews() const
    {
        const auto* news = Context().Services().Get<IMiniNotificationService>();
        int count = 0;
        for (const int category : m_Categories)
            count += news ? news->HasMiniNotification(category) : 0;
        return count;
    }
};

} // namespace Corvane
