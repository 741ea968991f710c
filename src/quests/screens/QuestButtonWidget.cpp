#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
#include "quests/system/QuestSystemService.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Tells on the way to the quests how many rewards wait there.
class QuestButtonWidget final : public ScreenWidget {
    DESCRIBED(QuestButtonWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_NotificationGroup);
    FIELD(eng::Handle<TextHandler>, m_NotificationCount);

    void OnShow(bool) override
    {
        Follow(Service<QuestSystemService>().Changed, {this, &QuestButtonWidget::Refresh});
    }

    void Refresh()
    {
        const int count = Service<QuestSystemService>().GetClaimableCount();
        m_NotificationGroup->setActive(count > 0);
        m_NotificationCount->SetText(std::to_string(count));
    }
};

} // namespace Corvane
