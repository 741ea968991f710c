#include "core/Lifecycle.h"
#include "framework/IContext.h"
#include "quests/system/QuestSystemService.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Marks the way to the quests while a reward waits there; without any quests it is hidden.
class QuestButtonWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(QuestButtonWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_ButtonGroup);
    FIELD(eng::Handle<eng::Object>, m_NotificationGroup);
    QuestSystemService* m_QuestSystemService = nullptr;

    void Initialize(IContext& context) override
    {
        m_QuestSystemService = context.Services().Require<QuestSystemService>();
        m_QuestSystemService->Changed.add({this, &QuestButtonWidget::Refresh});
    }
    void OnShow(bool) override { Refresh(); }

    void Refresh()
    {
        m_ButtonGroup->setActive(m_QuestSystemService->IsAnyVendorActive());
        m_NotificationGroup->setActive(m_QuestSystemService->IsAnythingToClaim());
    }
};

} // namespace Corvane
